#pragma once
#include "engine/EditData.h"
#include "engine/editor/EditResult.h"
#include "engine/text/EditorInterface.h"
#include "rtl/system/Services.h"
#include <functional>
#include <optional>

// What the engine asks of others who stand above it. Each service does nothing until they bring their own.

class TModuleEditor;

enum TSurroundTemplateStyle : uint8_t {
    stsDefault,      // lines above and below
    stsSingleLine,   // before and after, in the line
    stsMultiLine     // around each line
};

struct TSurroundTemplateData {
    std::wstring Prefix, Postfix;   // where ">|<" stands in them, the caret goes
    int Indent = 0;   // steps by which the surrounded lines move right; below 0, prefix and postfix move left
    TSurroundTemplateStyle Style = stsDefault;
    bool WordSelect = false;     // without a selection: the token at the caret
    bool SelectEntity = false;   // without a selection: the body of the routine
    bool CaretInBody = false;
    bool CorrectQuotes = false;   // the lines become part of a string
};

enum TTemplateStore : uint8_t { tsSurround, tsDocumentation, tsAttributes };
struct TTemplateRequest {
    TTemplateStore Store = tsSurround;
    TSourceLanguageKind Language = lanUndefined;
    TDictionary Macros;
    std::optional<TScreenPoint> Point = {};   // where the popup opens; none: at the mouse
    // Asked for what the macros above leave open. None: the user is asked, unless the store knows the name.
    std::function<std::optional<std::wstring>(const std::wstring& name)> OnGetMacroValue = {};
};

struct TTemplates : TService<TTemplates> {
    virtual ~TTemplates() = default;
    // Replaces <!Name!>; unknown macros stay.
    virtual std::wstring ExpandMacros(const std::wstring& text, const TDictionary& macros);
    virtual std::wstring GetSnippetCode(TSourceLanguageKind, const std::wstring& category, const std::wstring& name);
    virtual TLines ExpandClassTemplate(const std::wstring& /*name*/, const TDictionary& /*macros*/) { return {}; }
    // False: nothing was chosen.
    virtual bool SelectTemplate(const TTemplateRequest&, TSurroundTemplateData&) { return false; }
    // The same for a template that its full name chooses: "system.Default_Template".
    virtual bool ApplyTemplate(const std::wstring& /*fullName*/, const TTemplateRequest&, TSurroundTemplateData&) {
        return false;
    }
    // As the user wrote it, with the macros still in its texts; none: there is no such template.
    virtual std::optional<TSurroundTemplateData> FindTemplate(TTemplateStore, const std::wstring& /*fullName*/,
                                                              TSourceLanguageKind) {
        return {};
    }
    virtual bool EditTemplateStore(TTemplateStore) { return false; }   // false: the user changed his mind
    virtual bool EditMultiLineTemplate(TSurroundTemplateData&) { return false; }
};
inline TTemplates& Templates() { return TTemplates::Get(); }

struct TCodeWizards : TService<TCodeWizards> {
    virtual ~TCodeWizards() = default;
    virtual void RunParenthesesWizard(TModuleEditor&) {}
    virtual void FillTryFinally(TModuleEditor&, const TTextRange&, TSurroundTemplateData&) {}
    // The whole body of a class with its members in this order; "reformat" writes declarations anew.
    virtual TLines SortClass(TModuleEditor&, TClassItem&, const TItemList& /*members*/, bool /*reformat*/) {
        return {};
    }
};
inline TCodeWizards& CodeWizards() { return TCodeWizards::Get(); }

// Dialogs that the editor factory does not know. False: the user changed his mind.
struct TEngineDialogs : TService<TEngineDialogs> {
    virtual ~TEngineDialogs() = default;
    virtual bool EditLocalVarData(TLocalVarData&) { return false; }
    virtual bool RenameLocal(TLWQRenameLocalData&) { return false; }
    virtual bool FieldToProperty(TFieldToPropertyOptions&) { return true; }
};
inline TEngineDialogs& EngineDialogs() { return TEngineDialogs::Get(); }

// Reads the documentation of an entity from the comment lines above it, and writes it back.
class TDocParser {
public:
    virtual ~TDocParser() = default;
    virtual void Read(TCodeItem&, const TLines& /*prolog*/, int /*indentWidth*/) {}   // the item gets what was found
    virtual void Write(TCodeItem&, TLines& /*prolog*/, int /*indent*/, int /*indentWidth*/) {}
    virtual bool IsModified() const { return false; }
};

struct TExplorerServices : TService<TExplorerServices> {
    virtual ~TExplorerServices() = default;
    virtual std::unique_ptr<TDocParser> CreateDocParser() { return std::make_unique<TDocParser>(); }
};
inline TExplorerServices& ExplorerServices() { return TExplorerServices::Get(); }

struct TRestorePoints : TService<TRestorePoints> {
    virtual ~TRestorePoints() = default;
    virtual std::unique_ptr<TRestorePoint> Create(TCodeItem&) { return nullptr; }   // null: it is no entity
};
inline TRestorePoints& RestorePoints() { return TRestorePoints::Get(); }

enum TSearchDirection : uint8_t { sdPrevious, sdNext };
struct TIdentifierSearch : TService<TIdentifierSearch> {
    virtual ~TIdentifierSearch() = default;
    virtual void Search(TEditorInterface&, TSourceLanguageKind, TSearchDirection, bool /*askFirst*/) {}
};
inline TIdentifierSearch& IdentifierSearch() { return TIdentifierSearch::Get(); }
