#include "wizards/strings/ResStrScopeForm.h"
#include "rtl/text/Format.h"
#include "shared/files/FileUtil.h"
#include "sourcemodel/languages/Languages.h"
#include "ui/FileDialogs.h"
#include "wizards/strings/StringDeclarations.h"

TIdentifierScope PickAllowedScope(TIdentifierScope scope, TSet<TIdentifierScope> allowed) {
    if (allowed.Has(scope)) return scope;
    for (auto other : {risModuleInterface, risModuleImplementation, risLocal, risFile})
        if (allowed.Has(other)) return other;
    return scope;
}

static const wchar_t* CaptionOf(TTokenKind kind) {
    if (kind == tkString) return L"&String";
    return kind == tkNumber ? L"&Number" : L"E&xpression";
}

TLWResStrScopeForm::TLWResStrScopeForm(TResStrScopeData& data)
    : TDialog(data.SectionType == stConst ? L"Convert to const" : L"Convert to resourcestring"),
      TokenEdit(*this, CaptionOf(data.Token.Kind)), Data(data) {
    Name = L"TLWResStrScopeForm";
    TokenEdit.ReadOnly = true;
    TokenEdit.Text = OneLine(data.Token.Text, lanPascal);
    IdentifierEdit.Text = data.Identifier;
    IdentifierEdit.SelectAll();

    const wchar_t* hints[] = {L"Place in current module", L"Place in current module", L"Place as local resourcestring",
                              L"Place in other file"};
    for (size_t i = 0; i < ScopeGroup.Buttons.size(); i++) {
        ScopeGroup.Buttons[i]->Hint = hints[i];
        ScopeGroup.Buttons[i]->Enabled = data.AllowedScopes.Has(TIdentifierScope(i));
    }
    ScopeGroup.ItemIndex = PickAllowedScope(data.Scope, data.AllowedScopes);
    ScopeGroup.Layout = Column(ScopeGroup.Layout, Row(FileCombo, BrowseButton));
    FileCombo.LoadHistory();
    FileCombo.Text = data.FileName;
    BrowseButton.Hint = L"Browse...";
    BrowseButton.OnClick = [this] { Browse(); };
    Layout = Column(TokenEdit, IdentifierEdit, ScopeGroup);
    IdentifierEdit.SetFocus();
}

void TLWResStrScopeForm::Update() {
    FileCombo.Enabled = ScopeGroup.ItemIndex == risFile;
    BrowseButton.Enabled = Data.AllowedScopes.Has(risFile);
    TDialog::Update();
}

void TLWResStrScopeForm::Browse() {
    const auto file = FileDialogs().Open({.Title = L"External File",
                                          .FileName = FileCombo.Text,
                                          .Extension = L"pas",
                                          .Filter = {L"Source Files", L"*.pas", L"All Files", L"*.*"},
                                          .Folder = ExtractFilePath(FileCombo.Text)});
    if (!file) return;
    ScopeGroup.ItemIndex = risFile;
    FileCombo.Text = *file;
}

void TLWResStrScopeForm::Accept() {
    const auto name = Trim(IdentifierEdit.Text), file = Trim(FileCombo.Text);
    const auto scope = TIdentifierScope(*ScopeGroup.ItemIndex);
    IdentifierEdit.SetFocus();
    LanguageOfKind(lanPascal).Validator().ValidateName(ckVar, name);
    auto used = Data.UsedNames;
    if (scope == risFile) {
        if (!FileExists(file)) FileCombo.Refuse(Format(L"File \"%s\" not found", file));
        TStringUnit(file, Data.SectionType).AddNamesTo(used);
    }
    if (used.IsTaken(name, Data.Token.Text)) IdentifierEdit.Refuse(Format(L"Duplicate Identifier \"%s\"", name));
    Data.Identifier = name;
    Data.Scope = scope;
    Data.FileName = file;
    if (scope == risFile) FileCombo.AddTextToHistory();
}

bool EditResStrScope(TResStrScopeData& data) { return TLWResStrScopeForm(data).ShowModal() == mrOk; }
