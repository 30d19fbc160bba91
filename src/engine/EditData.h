#pragma once
#include "engine/CreationalData.h"
#include "engine/EditorOptions.h"
#include "shared/text/Dictionary.h"
#include "shared/text/TextPlaces.h"

// What commands and dialogs tell each other: plain objects that a command fills, a dialog edits and a command reads again.

enum TParamWizardMode : uint8_t { pwAdd = 1, pwRename };

class TParamWizardData : public TEditable {
public:
    TParamWizardData(std::wstring paramText, TSourceLanguageKind language)
        : LanguageKind(language), ParamText(std::move(paramText)) {}
    TEditorKind EditorKind() const override { return ekParameterWizard; }
    std::vector<TPublished> Published() override { return {}; }

    TSourceLanguageKind LanguageKind;
    TParamWizardMode Mode = pwAdd;
    std::wstring ParamText;   // the routine's parameters; the dialog's answer
    std::wstring ParamName;   // the new one, or the one to rename
    std::wstring ParamType;   // proposed for a new one
    bool HasName = false;     // a name for the new one was found at the caret
    bool AllowRenames = true;
    TDictionary Renames;   // the dialog's: old name and new name
};

class TRenameScopeData : public TEditable {
public:
    TEditorKind EditorKind() const override { return ekRenameScope; }
    std::vector<TPublished> Published() override;

    TCodeItemKind MemberKind = ckNone;
    TPascalMemberRenameScope RenameScope = mrsNone;
    std::wstring BaseClass, FormerName, NewName;
    bool PlainText = false, IncludeProlog = false;
};

enum TPasteOption : uint8_t {
    paVisibility,             // the pasted members get one
    paClearImplementations,   // their bodies are not pasted
    paInheritedCall,
    paOverrideMethods,
    paOverrideProperties
};

// How members are pasted as prototypes of new ones.
class TPastePrototypeSettings : public TEditable {
public:
    explicit TPastePrototypeSettings(TSourceLanguageKind language = lanPascal) : Language(language) {}
    TEditorKind EditorKind() const override { return ekPastePrototype; }
    std::vector<TPublished> Published() override { return {}; }

    TSourceLanguageKind Language;
    TSet<TPasteOption> Options;
    TVisibility Visibility = scDefault;
    virtual bool GetOverrideVisibility() const { return Options.Has(paVisibility); }
    virtual TVisibility GetVisibility() const { return Visibility; }
};
const TPastePrototypeSettings& DefaultPasteSettings();

// The code behind an indexer.
class TIndexerImplementation : public TPersistent {
public:
    std::wstring CtorCode, Description, DtorCode, FileName, GetterCode, SetterCode;
    std::vector<TPublished> Published() override;
};

struct TFieldToPropertyOptions {
    TSourceLanguageKind Language = lanPascal;
    TRWAccessEx ReadAccess = rwField, WriteAccess = rwNone;
    bool RippleRenameField = false;
    TClassKind ClassKind = clClass;
    TVisibility FieldVisibility = scStrictPrivate, PropertyVisibility = scPublic;
};

enum TLocalVarMode : uint8_t { lvAdd, lvEdit, lvExplaining };
struct TLocalVarData {
    std::wstring Name, TypeName;
    TSourceLanguageKind Language = lanPascal;
    TLocalVarMode Mode = lvAdd;
    bool HasName = false;         // one is proposed; the dialog begins with the type
    bool CanInitialize = false;   // the dialog offers it
    std::wstring InitText;        // the statement, when the user wants one
};

// The identifiers of a selection, as a scope for renaming.
class TSelectionScopeItem : public TCustomCodeItem {
public:
    TTextRange Range;
    TLines Words;
};

struct TLWQRenameLocalData {
    TCodeItem* Item = nullptr;   // where the list of scopes begins
    TCodeItem* DefaultScope = nullptr;
    std::wstring Text;   // the identifier
    bool CanIncludeProlog = true, IncludeProlog = false, PlainText = false;
    std::unique_ptr<TSelectionScopeItem> SelectionScope;   // none: no selection to rename in
    std::wstring NewName;                                  // the dialog's answers
    TCodeItem* Scope = nullptr;
};

// Descriptions of new or changed entities: items outside any module, with what else a dialog asks.

class TEventInfoItem : public TEventItem {
public:
    TEditorKind EditorKind() const override { return IsCSharp() ? ekCSharpEvent : ekEvent; }
    bool CreateDispatch = false;   // a method that fires the event
    std::wstring DispatchName;
    TVisibility DispatchVisibility = scProtected;
    TBindingKind DispatchBinding = bkStatic;
};

enum TInsertionMode : uint8_t { imSorted, imAppend, imAfter, imBefore };
enum TMethodDialogMode : uint8_t { mdAdd, mdEdit, mdExtract };

class TMethodInfoItem : public TMethodItem {
public:
    explicit TMethodInfoItem(TInsertionMode insertion, TMethodDialogMode dialog = mdAdd)
        : DialogMode(dialog), InsertionMode(insertion) {}
    TMethodDialogMode DialogMode;
    TInsertionMode InsertionMode;
    TCodeItem* CurrentMethod = nullptr;   // the one at the caret; in C# any member
    std::wstring ImplementationSnippet;
    bool AddToDoItem = false, MarkOverload = false;
    TExtractMethodMode ExtractMode = exmLeave;
    TDictionary ParamRenames;   // old name and new name
};

class TProcedureInfoItem : public TProcData {
public:
    TDictionary ParamRenames;
};

class TFieldEditInfo : public TFieldItem {
public:
    TFieldEditInfo(TCodeItem* owner, TDesignerInterface& designer);
    TCreationalWizardData Creational;
};

class TPropertyEditInfo : public TPropertyItem {
public:
    TPropertyEditInfo(TCodeItem* owner, TDesignerInterface& designer);
    TCreationalWizardData Creational;
};

class TIndexerTemplateInfo : public TPropertyEditInfo {
public:
    using TPropertyEditInfo::TPropertyEditInfo;
    TEditorKind EditorKind() const override { return ekIndexerTemplate; }
    TIndexerImplementation Implementation;
};
