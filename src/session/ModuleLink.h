#pragma once
#include "engine/csharp/CSharpEditor.h"
#include "engine/pascal/PascalEditor.h"
#include "session/TextDesigner.h"
#include "sourcemodel/cache/ModuleCache.h"

enum TModuleEvent : uint8_t {
    meDetaching,     // the module is about to be left, and is still there
    meRefreshed,     // it has been attached, or has a new model
    meStateChange,   // of the module cache
    meAttached,
    meLanguageChange,
    meOpened,   // the host has opened it at our request
    meEditBegun,
    meEditEnded,
    meEditCancelled,
    meFavoritesChanging,   // which of its entities are marked as the user's favourites
    meFavoritesChanged
};

// The editors of a module's text, one for each language. These are the engine's own; the product brings complete ones.
struct TModuleEditors {
    std::unique_ptr<TModuleEditor> Pascal = std::make_unique<TPascalModuleEditor>(nullptr, nullptr);
    std::unique_ptr<TModuleEditor> CSharp = std::make_unique<TCustomCSModuleEditor>(nullptr, nullptr);
};

// The way to the module in the host's front editor: its model, its buffer, and the editor of its language, which commands
// go through. There is always something: without a module the model is empty.
class TLWQModuleLink : public TSubject<TModuleEvent> {
public:
    TLWQModuleLink(std::unique_ptr<TEditorInterface>, std::unique_ptr<TEditSynchronizer>, TModuleEditors = {});
    virtual ~TLWQModuleLink();

    TModuleItem& GetModuleItem() const;
    std::wstring GetFileName() const { return Module ? Module->FileName : L""; }
    const TSourceLanguage& GetLanguage() const { return GetModuleItem().GetLanguage(); }
    TModuleState State() const { return Module ? Module->State() : msNoText; }
    const TMessagesItem& GetParseMessages() const;
    // Of a form in two files: Form1.Designer.cs beside Form1.cs, and the other way round. Null: there is none
    TModuleItem* GetOtherHalf() const;
    TModuleDesignInfo* DesignInfo() const;   // what the designer has written, here or there
    const TMessagesItem& GetMetricsMessages() const;

    TEditorInterface& EditorInterface() const { return *Buffer; }
    TEditSynchronizer& Synchronizer() const { return *Writer; }
    TDesignerInterface& Designer() const { return *FormDesigner; }
    TModuleEditor& GetModuleEditor();
    IClassModuleEditor& GetClassEditor() { return ClassEditorOf(&GetModuleEditor()); }
    IRefactoringModuleEditor& GetRefactoringEditor() { return RefactoringEditorOf(&GetModuleEditor()); }
    IEntityInsightEditor& GetEntityInsightEditor() { return EntityInsightEditorOf(&GetModuleEditor()); }
    IPascalModuleEditor& GetPascalEditor() { return PascalEditorOf(&GetModuleEditor()); }
    ICSharpModuleEditor& GetCSharpEditor() { return CSharpEditorOf(&GetModuleEditor()); }

    // Another file waits until the command that is editing this one has ended.
    void AttachToFile(const std::wstring& fileName);
    void Detach() { AttachTo(nullptr); }
    bool IsAttaching() const { return Attaching; }
    void ModuleOpened(const std::wstring& fileName);   // by the host, at our request

    bool HasCurrentModule() const { return Module && Module->IsCurrent(); }
    bool IsModuleOutOfDate() const { return Module && !Module->IsCurrent(); }
    bool IsParsedFrom(std::wstring_view text) const { return !Module || Module->IsParsedFrom(text); }
    virtual bool EnsureModuleCurrent();   // after it was parsed, when it can be
    void MarkModified();                  // its model is of no use any more
    void RefreshModule();

    void GoToEditedPlace();   // where the last command wants the caret
    // To where the code of a line begins. The "TODO" of a new body is selected, so that what the user types replaces it.
    void GoToCode(int top, int line);

    // The synchroniser reports its sessions.
    void EditBegun();
    void EditEnded();
    void EditCancelled();

private:
    void AttachTo(TModulePtr);
    void ModuleStateChanged(TModuleInfo&);
    void Refreshed();
    void FindOtherHalf();
    void SessionIsOver(TModuleEvent);

    const std::unique_ptr<TEditorInterface> Buffer;
    const std::unique_ptr<TEditSynchronizer> Writer;
    const std::unique_ptr<TDesignerInterface> FormDesigner = std::make_unique<TTextDesigner>(
        [this] { return DesignInfo(); });
    const TModuleEditors Editors;

    TModulePtr Module;
    TModulePtr OtherHalf;
    mutable const TModuleItem* KnownOther = nullptr;   // its model when somebody asked last; only to compare
    const TModuleItem* Known = nullptr;                // the model that observers have heard of; only to compare
    mutable TModuleItem Nothing;   // stands for the model without a module, in the language of the last one
    TSourceLanguageKind LastLanguage = lanUndefined;
    bool Attaching = false;
    std::optional<std::wstring> NextFile;   // waits for the end of a command

    TSubject<TModuleInfo&>::TObserver StateObserver{ModuleCache().OnModuleStateChange,
                                                    [this](TModuleInfo& module) { ModuleStateChanged(module); }};
};
