#include "dialogs/commands/LocalVarForm.h"
#include "dialogs/TypeSuggestions.h"
#include "refactoring/templates/CreationalTemplates.h"
#include "rtl/settings/EnumTables.h"
#include "rtl/text/Format.h"
#include "sourcemodel/languages/Languages.h"
#include "sourcemodel/services/TypeHistories.h"

static const wchar_t* TitleOf(TLocalVarMode mode) {
    static constexpr const wchar_t* titles[] = {L"Add local variable", L"Edit local variable",
                                                L"Add Explaining variable"};
    static_assert(HasEach<TLocalVarMode>(titles));
    return titles[mode];
}

static TLines KnownNames(TSourceLanguageKind language) {
    TStringList names;
    names.SetCaseSensitive(LanguageOfKind(language).CaseSensitive);
    names.SetSorted(true);
    const TStringList known(VarLookupHistory(language));
    for (int i = 0; i < known.Count(); i++)
        names.Add(std::wstring(known.Name(i)));
    return names;
}

TLWLocalVarEditorForm::TLWLocalVarEditorForm(const TLocalVarData& data)
    : TDialog(TitleOf(data.Mode)), Language(data.Language) {
    Name = L"TLWLocalVarEditorForm";
    NameEdit.Chars = TypeEdit.Chars = 40;
    Layout = Column(NameEdit, TypeEdit, Row(InitializerBox, InitializerEdit));

    NameEdit.Items = KnownNames(Language);
    NameEdit.Text = data.Name;
    TypeEdit.SetLanguage(Language);
    TypeEdit.Text = data.TypeName;
    InitializerBox.Enabled = data.CanInitialize;

    NameEdit.OnChange = [this] {
        if (TakeColon(NameEdit)) TypeEdit.RunWizard();
    };
    TypeEdit.Suggest = [this] { return SuggestedType(Trim(*NameEdit.Text), Language); };
    InitializerBox.OnClick = [this] {
        const auto code = GetConstructionCode(Language, Trim(*NameEdit.Text), Trim(*TypeEdit.Text));
        InitializerEdit.Text = InitializerBox.Checked ? code : std::wstring();
    };
    if (data.HasName && !data.Name.empty()) TypeEdit.SetFocus();
}

void TLWLocalVarEditorForm::Update() {
    InitializerEdit.Enabled = InitializerBox.Checked;
    TDialog::Update();
}

void TLWLocalVarEditorForm::Accept() {
    for (TTextControl* field : std::initializer_list<TTextControl*>{&NameEdit, &TypeEdit, &InitializerEdit})
        field->Text = Trim(*field->Text);
    for (TTextControl* field : std::initializer_list<TTextControl*>{&NameEdit, &TypeEdit})
        if (field->Text->empty()) field->Refuse(L"Identifier name and type name must be defined");
    if (InitializerBox.Checked && InitializerEdit.Text->empty()) InitializerEdit.Refuse(L"Initializer cannot be empty");
    CheckNames();
}

void TLWLocalVarEditorForm::CheckNames() {
    TLines names;
    auto& validator = LanguageOfKind(Language).Validator();
    const bool isList = validator.SplitNameList(NameEdit.Text, names);
    if (isList && std::ranges::all_of(names, [&](auto& name) { return validator.IsValidName(ckVar, name); })) return;
    NameEdit.SetFocus();
    const auto question = Format(L"Variable name list does not seem to be valid:\r\n%s\r\nAccept anyway?",
                                 *NameEdit.Text);
    if (Prompts().Ask({question, {TAnswer::Ok, TAnswer::Cancel}}) != TAnswer::Ok) throw EAbort();
}

void TLWLocalVarEditorForm::Store(TLocalVarData& data) const {
    data.Name = NameEdit.Text;
    data.TypeName = TypeEdit.Text;
    data.InitText = InitializerEdit.Text;
    TypeEdit.AddToHistory();
    RememberVarType(data.Name, data.TypeName, Language);
}

bool EditLocalVar(TLocalVarData& data) {
    TLWLocalVarEditorForm form(data);
    if (form.ShowModal() != mrOk) return false;
    form.Store(data);
    return true;
}
