#pragma once
#include "engine/Capabilities.h"
#include "engine/editor/CopyBuffer.h"
#include "engine/editor/EditResult.h"
#include "engine/EngineServices.h"
#include "engine/text/EditSynchronizer.h"
#include <list>
#include <set>

class TConditionals;
class TLineMarker;
class TPreferences;

inline constexpr wchar_t WrongClassifier[] = L"Operation not allowed on this classifier type";

// Whether lines that are written get their indentation as the options want it, with tabs or blanks.
enum TRetab : uint8_t { rtKeep, rtConvert };

// Identifiers and what they become, all in one pass, so that two can change places.
struct TRename {
    TRename() = default;
    TRename(const std::wstring& oldName, const std::wstring& newName, bool plainText = false,
            bool includeProlog = false)
        : Names{{oldName, newName}}, PlainText(plainText), IncludeProlog(includeProlog) {}
    TDictionary Names;            // old name and new name
    bool PlainText = false;       // in comments and strings too
    bool AskForStrings = false;   // once for each command, before the first one changes
    bool IncludeProlog = false;   // in the comments above the entity too
    bool OfClass = false;         // "inherited Create" names another one
    std::wstring DeclaredIn;      // in the methods of this class "inherited Run" names another one
    std::wstring OwnerName;       // "List.Count" names another one, unless this stands before the "."
    bool OfLocal = false;         // "List.Count" names another one: a variable or parameter stands behind no "."
    std::wstring ParameterOf;     // the C# method whose calls name it: Add(count: 1)
    std::set<TTextPos> Others;    // places where the name is that of something else
    std::set<TTextPos> Doubts;    // where it may be, below "with": it changes there, and the user gets to know
};

// Into which kinds an editor can convert members.
struct TConversionKinds {
    TCodeItems FromKinds, ToKinds;
    bool SeveralAtOnce = false;
};

using TPasteSettings = TPastePrototypeSettings;

// Changes a module's text against its code model.
//
// A command opens a bracket (TEditBracket), computes new lines from the model and writes them with the primitives below.
// Each of these moves the line numbers of the model, of all line markers and of the edit result, so a command can make
// many edits against one parse. After the outermost bracket the module is parsed again and its items are gone.
//
// Commands that all languages share are functions of their own: EntityCommands.h, ClipboardCommands.h, TemplateCommands.h,
// TextCommands.h.
//
// Lines count from 0. What a language does in its own way is virtual; here it is refused as not implemented.
class TModuleEditor {
public:
    TModuleEditor(TModuleItem* module, TEditSynchronizer* synchronizer, TSourceLanguageKind language = lanUndefined);
    TModuleEditor(const TModuleEditor&) = delete;
    virtual ~TModuleEditor();

    // What it works on. Its owner sets these; none is ever null.
    TModuleItem& GetModule() const;              // raises EAbort when there is none
    std::function<TModuleItem*()> OnGetModule;   // instead of the module given at first: each parse makes a new one
    TEditSynchronizer& Synchronizer() const { return *Writer; }
    void SetSynchronizer(TEditSynchronizer&);
    TEditorInterface* EditorInterface;
    TDesignerInterface* Designer;
    TModuleEditorOptions& Options;
    TPreferences& GetPreferences() const;
    const TSourceLanguage& Language() const;
    TSourceLanguageKind LanguageId() const { return LanguageKind; }
    TEditResult EditResult{[this] { return &GetModule(); }};

    bool IsEditing() const { return Writer->IsUpdating(); }
    void CancelEdit() { Writer->CancelUpdate(); }
    void UndoLast() { Writer->UndoLast(); }

    // Reading lines
    const TLines& Lines() const { return Writer->GetLines(); }
    int LineCount() const { return int(Lines().size()); }
    std::wstring GetSourceLine(int line) const;   // empty outside the text
    bool IsBlankLine(int line) const;             // it exists and shows nothing
    TLines CopyLines(int first, int end) const;   // those that exist
    const TConditionals& Conditionals() const;    // of the text as it is now
    std::wstring TextIn(const TTextRange&) const;
    virtual int LineIndent(int line) const;   // in columns
    virtual int EntityIndent(const TCodeItem&) const;
    void UpdateItemIndention(TCodeItem&) const;   // as its line is indented

    // Changing lines. The numbers of "except" stay as they are: the caller sets them.
    void ReplaceLines(int line, int count, TLines lines, TRetab = rtConvert, const TCodeItem* except = nullptr);
    void InsertLines(int line, TLines lines, TRetab retab = rtConvert, const TCodeItem* except = nullptr) {
        ReplaceLines(line, 0, std::move(lines), retab, except);
    }
    void ReplaceLine(int line, std::wstring text, TRetab retab = rtKeep) {
        ReplaceLines(line, 1, {std::move(text)}, retab);
    }
    void DeleteSourceLines(int line, int count, const TCodeItem* except = nullptr);
    static const TCodeItem* NoModelShift();   // as "except": no number of the model moves

    enum TTail : uint8_t { tlJoin, tlOwnLine };
    void ReplaceTextRange(const TTextRange&, const std::wstring& text, TTail tail = tlJoin,
                          const TCodeItem* except = nullptr);
    void DeleteTextRange(const TTextRange&, TRetab = rtKeep,
                         const TCodeItem* except = nullptr);   // and a line that is blank then

    // Changing entities
    TTextRange EntityLines(const TCodeItem&) const;   // its own lines and one blank line that follows
    // Deleted items have no line any more. Those that contain each other are deleted once.
    void DeleteEntityLines(TCodeItem& item) { DeleteEntityList({&item}, dlAll); }
    enum TDeletion : uint8_t { dlWithoutStructure, dlAll, dlWithConditionals /* that held nothing else */ };
    void DeleteEntityList(TItemList, TDeletion = dlWithoutStructure);
    static void CheckOwnLines(const TItemList&);   // refuses entities that share a line with others
    void ReplaceProlog(TCodeItem&, const TLines& prolog);
    bool ReplaceIdentifiers(const TTextRange&, const TRename&);                           // false: found none
    bool ReplaceIdentifiersInLines(int firstLine, int endLine, const TRename& rename) {   // endLine is not part of it
        return ReplaceIdentifiers({{firstLine, 0}, {endLine, 0}}, rename);
    }
    TLines GetDeclarationLines(const TCodeItem&) const;   // wrapped and indented

    // Finding entities
    virtual TCodeItem* EntityAtCursor(bool implementationToDeclaration);   // null at the level of the module
    TEntityAt GetCursorItems();
    TClassItem& ClassAtCursor(TCodeItems kinds = ClassKinds);
    TClassItem& ClassAtCursorFor(TCodeItemKind memberKind);
    static TCodeItem* FindFirstChild(const TCodeItem& container, TCodeItems kinds, TVisibilities);   // by their lines
    static TCodeItem* FindLastChild(const TCodeItem& container, TCodeItems kinds, TVisibilities);
    TCodeItem& RenameScopeContainer(TCodeItem&) const;   // the nearest one that DefaultRenameScope names
    // In another module: one that this module uses, if any of them has it
    bool FindType(const std::wstring& name, TCodeItems kinds, std::wstring& moduleName) const;
    // Of the routine at the caret, inside its body
    virtual std::optional<TTextRange> GetMethodBodyRange() { return {}; }
    std::wstring GetSelectedWord() const;                 // or all that is selected
    TLines CollectIdentifiers(const TTextRange&) const;   // without reserved words; sorted, each once
    TDictionary GetClassNameMacros(const TCodeItem& member) const;

    int DropMode = 0;                 // of the paste that is running
    std::wstring InterfaceName;       // of the interface that it implements, as the class will name it
    TLines LeftOut;                   // the names of what its target doesn't take
    bool InsertingTemplate = false;   // a class template is being pasted
    std::function<void()> OnFavoritesChanged, OnBeforeFavoritesChange;

    // Guards and questions
    [[noreturn]] void NotImplemented(const std::wstring& what = {}) const;
    void CheckIsSource() const;   // refuses a file of which only the text is known
    virtual void CheckCanDelete(const TCodeItem*) const;
    virtual void ValidateMove(const TCodeItem* item, const TCodeItem* neighbour) const;
    // "members": as they will stand
    virtual void ValidateOrder(const TCodeItem& /*container*/, const TItemList& /*members*/) const {}
    virtual void PrepareMove(const TCodeItem& /*neighbour*/) {}   // before they change places
    virtual TCodeItems FixedItemKinds() const;                    // structure that never moves
    static void CheckNotBadFormat(const TCodeItem&);
    [[noreturn]] static void RaiseBadFormat(const TCodeItem*);
    enum TDesignerGuard : uint8_t { dgEventHandlers, dgComponents, dgWiredHandlers, dgAskForWiredHandlers };
    void FilterDesignerItems(TItemList&, TDesignerGuard);   // removes what belongs to the designer, or refuses
    void CheckNotDesigned(const TCodeItem*) const;          // refuses code that the designer writes
    void AddAccessMembers(TItemList&, bool onlyWhenDeleting) const;
    void AskForNewName(const TProcItem& routine, const std::wstring& name);   // which the routine may use already
    void AskForHiddenMember(TProcItem& routine, const std::wstring& name);    // the same for the name of a member alone
    static void AskForEarlyValue(const std::wstring& guard);                  // of code behind "and", say
    static void AskForOtherOrder();                                           // of what stands to the left
    static void AskForLostJump(const std::wstring& word);       // "Exit" in code that will stand elsewhere
    static void AskForLostValue(const std::wstring& counter);   // of a loop in such code
    static void AskForLostVariables(const TLines& names);       // that such code declares for others
    bool ConfirmPropertyCompletion(const std::wstring& propertyName);
    bool ConfirmParamRename(const TDictionary& renames);
    std::optional<TFieldToPropertyOptions> AskFieldToPropertyOptions(TClassKind);   // none: the user changed his mind
    // A new item whose name a number made unique
    static bool HasDefaultName(const TCodeItem& container, const TCodeItem&);

    // What languages do in their own way
    virtual void AddMemberToClass(TClassItem&, TCodeItemKind, const std::wstring& /*name*/) { NotImplemented(); }
    virtual void AddOperators(TClassItem&) { NotImplemented(); }
    virtual void AddLocalVariable() {}
    virtual void AddExplainingVariable() {}
    virtual void AddParameter() { NotImplemented(); }
    virtual void BreakupProperty(TPropertyItem&) { NotImplemented(); }
    virtual void UseUnit() {}
    virtual void EditEntity(TCodeItem&) { NotImplemented(L"Editing this type"); }
    virtual void DeleteItem(TCodeItem&) { NotImplemented(L"Deleting this type"); }
    virtual bool ConfirmDelete(TCodeItem&);
    virtual void ValidateDeleteMembers(TItemList&);
    virtual void CommentMembers(const TItemList&) { NotImplemented(); }
    virtual void CommentSelection();
    virtual void ChangeMemberVisibility(TCodeItem* /*container*/, const TItemList&, TVisibility) { NotImplemented(); }
    virtual TConversionKinds GetConversionKinds() const { return {}; }

    virtual bool CanRenameInPlace(const TCodeItem&) const { return true; }
    virtual bool IsRenameOnly(const TCodeItem&) const;
    virtual void RenameEntity(TCodeItem&, const std::wstring& /*oldName*/, const std::wstring& /*newName*/) {
        NotImplemented(L"Renaming this type");
    }
    virtual void RenameLocal() { NotImplemented(); }

    virtual void MoveUp();
    virtual void MoveDown();
    virtual void NavigateEntity(bool /*down*/) {}
    virtual void SortClassAtCursor() { NotImplemented(); }
    virtual void SortAllClasses(bool /*andModule*/) { NotImplemented(); }
    virtual void SortClasses(const TItemList&) { NotImplemented(); }
    virtual void SortSelectedMembers(const TItemList&) { NotImplemented(); }
    virtual void UnwrapDeclarations(const TItemList&) { NotImplemented(L"TModuleEditor.UnwrapDeclarations"); }

    virtual void CopyEntity() { NotImplemented(); }
    virtual void CutEntity() { NotImplemented(); }
    virtual void PasteEntity();
    virtual void PastePrototype() { NotImplemented(L"Paste prototype"); }
    virtual void ValidateCut(TEntityCopy&);
    virtual TLines WriteCopyText(const TEntityCopy&) { NotImplemented(); }   // with its header
    virtual void DeleteCutEntities(const TEntityCopy&) { NotImplemented(); }
    virtual void PasteEntities(TCodeItem* /*target*/, TCodeItem* /*container*/, TLines, const TPasteSettings&) {
        NotImplemented();
    }
    virtual void PasteMembersIntoClass(TClassItem*, TLines, const TPasteSettings&) { NotImplemented(); }
    // A type of another module as lines that can be pasted.
    virtual TLines GetRefTypeAsCode(const std::wstring& /*moduleName*/, const std::wstring& /*typeName*/, TCodeItems) {
        NotImplemented(L"GetRefTypeAsCode");
    }

    virtual void ApplyParamChange(TParamWizardData&, TProcItem&) {}
    virtual void GuessNewParamType(TParamWizardData&) {}
    virtual void GenerateCreationalCode(TCreationalWizardData&) { NotImplemented(); }
    virtual void RunParenthesesWizard() {}   // when nothing is selected
    // Fills "data" for the named wizard; false: it is a template's name.
    virtual bool RunLanguageBlockWizard(const std::wstring& name, const TDictionary& macros, TSurroundTemplateData&,
                                        const TTextRange&);

protected:
    TLines AgreedHandlers;                                                   // that the user wants to lose
    virtual void EntitiesDeleted(int /*line*/) {}                            // those that stood before this line
    virtual void PrepareEdit();                                              // an outermost bracket begins
    virtual void ShowNotImplemented(const std::wstring& /*what*/) const {}   // instead of the error's message

private:
    friend class TEditBracket;
    friend class TLineMarker;
    void BeginEdit(TEditMode);
    void MoveLines(int line, int count, const TCodeItem* except);   // count: added, or removed when below 0
    void CheckChange() const;                                       // that an outermost bracket has made
    void TellOfRenaming();
    void AskForNewNames(const TRename&, const std::vector<TTextRange>& places);
    void AskForStrings(std::wstring_view name);
    void FollowConditionals(int line, int removed, const TLines& added);

    TModuleItem* FindModule() const { return OnGetModule ? OnGetModule() : Module; }

    const TSourceLanguageKind LanguageKind;
    TModuleItem* Module;
    TEditSynchronizer* Writer;
    std::vector<TLineMarker*> LineMarkers;
    TEditMode Mode = emChange;                                  // of the outermost bracket
    bool WereMatched = false;                                   // the text's directives, when it began
    std::set<std::wstring> ChangedInStrings;                    // names, since it began
    bool StringsAreAgreed = false;                              // the user wants them to change, too
    std::list<TLineMarker> ChangedInDoubt;                      // since it began
    TLines AgreedNames;                                         // that routines use already, and the user wants
    TLines FormerLines;                                         // when it began, of a module with a designer
    mutable std::unique_ptr<TConditionals> KnownConditionals;   // until the text changes
};

// Keeps the text open for changes while it lives. Brackets nest. When an exception ends a command, the text, the caret and
// the selection are again as they were when the outermost bracket began.
class [[nodiscard]] TEditBracket {
public:
    explicit TEditBracket(TModuleEditor&, TEditMode = emChange);
    TEditBracket(const TEditBracket&) = delete;
    ~TEditBracket() noexcept(false);

private:
    void Revert();

    TModuleEditor& Editor;
    const bool IsOutermost;
    const int Exceptions;   // that were under way before
};

// A line that moves with all edits before it.
class TLineMarker {
public:
    TLineMarker(TModuleEditor& editor, int line) : Line(line), Editor(editor) { editor.LineMarkers.push_back(this); }
    TLineMarker(const TLineMarker&) = delete;
    ~TLineMarker() { std::erase(Editor.LineMarkers, this); }
    int Line;

private:
    TModuleEditor& Editor;
};
