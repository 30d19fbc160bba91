#pragma once
#include "controls/ParamSpecCombo.h"
#include "controls/TypeNameEdit.h"
#include "dialogs/parameters/ParamDropDownEdit.h"
#include "shared/text/Dictionary.h"
#include "ui/Forms.h"

// A variable that extracted code gets as a parameter can have a type that only the user can tell: "var order".
void CheckTypesAreKnown(TTextControl& parameters, TSourceLanguageKind);
void CheckTypeIsKnown(TTextControl& type, const std::wstring& name);   // of what extracted code hands back

void CheckNewParams(TTextControl& parameters, TSourceLanguageKind);   // what the language has no parameters for

// Edits parameters one by one: a row for each of them, and fields for the current one.
class TLWParamWizardFrame : public TPanel {
public:
    explicit TLWParamWizardFrame(TForm& form);

    void SetLanguage(TSourceLanguageKind);
    void LoadParams(const std::wstring& text);   // raises an error for what rows can't show
    std::wstring ParamsText() const;             // what the user has not changed stays as it was written
    bool RenameAllowed = false;                  // the loaded parameters are known elsewhere by their names
    TDictionary Renames() const;                 // old and new names; raises an error when they go round in a circle
    void Validate();                             // refuses what is wrong
    void SaveHistories() const;

    // What the user does, and commands for him
    void AddParam(const std::wstring& name, const std::wstring& typeName);
    void SelectAndRename(const std::wstring& name);

    TAction AddAction, InsertAction, RenameAction, DuplicateAction, DeleteAction, MoveUpAction, MoveDownAction,
        FocusListAction, SuggestAction, CutAction, CopyAction, PasteAction;
    TToolBar ToolBar{*this, {AddAction, DuplicateAction, Line, DeleteAction, Line, MoveUpAction, MoveDownAction}};

    class TRows : public TListView {
    public:
        explicit TRows(TLWParamWizardFrame& frame) : TListView(frame, {{L"", 32}}), Frame(frame) {}
        bool Key(TKey) override;

    private:
        TLWParamWizardFrame& Frame;
    } ListView{*this};

    TGroupBox ParamGroup{*this, L"Parameter"};
    TParamSpecCombo ParamSpecCombo{ParamGroup, L"&Modifier"};
    TParamDropDownEdit NameEdit{ParamGroup, L"Name"};
    TTypeNameEdit TypeEdit{ParamGroup, L"Type", lanPascal,
                           L"@type name wizard|Suggests parameter type based on\r\nHistory and Hungarian prefix."};
    TEdit DefaultEdit{ParamGroup, L"Default"};
    TCheckBox RenameBox{*this, L"Propagate renamed parameters", true};

    void Update() override;

private:
    struct TRow {
        TParam Param;
        int Loaded = -1;   // its place in the loaded list; -1: a new one
        int Group = -1;    // loaded parameters of one group are written together: "a, b: Integer"
        std::wstring Text(TSourceLanguageKind) const;
    };
    TParamList ListOf(const std::vector<int>& rows) const;
    TParamList AllParams() const;
    std::wstring UniqueName(const std::wstring& wanted) const;
    std::wstring WrittenText() const;
    void ShowRows(int current);
    void ShowFields();
    template <class F> void Change(F change);
    void ChangeName();
    void TakeParam(const TParam&);
    TParam NewParam(const std::wstring& name, const std::wstring& typeName) const;
    void Insert(int row, TParam);   // a copied one may have no type
    void Delete();
    void MoveTo(int row);
    void Paste();
    void CheckParams();
    [[noreturn]] void Refuse(int row, TTextControl& field, const std::wstring& why);

    TSourceLanguageKind Language = lanPascal;
    std::vector<TRow> Params;
    std::vector<std::wstring> LoadedNames;
    std::wstring LoadedText, LoadedAs;   // as it was written, and as it would be written now
};
