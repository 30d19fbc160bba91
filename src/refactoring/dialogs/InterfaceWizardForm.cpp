#include "refactoring/dialogs/InterfaceWizardForm.h"
#include "rtl/text/Format.h"

static std::wstring ActionText(TMemberAction action, TSourceLanguageKind language) {
    switch (action) {
    case maNone: return L"Leave unchanged";
    case maThroughAccessors: return L"Property is implemented through access methods";
    case maCorrect: return L"Correct signature";
    case maConflict: return L"Conflicting member: Unable to implement member";
    case maImplement: return L"Implement implicitly mapped";
    case maImplementExplicitly:
        return language == lanCSharp ? L"Implement explicitly mapped" : L"Implement using method resolution clause";
    }
    return {};
}

static std::wstring MemberText(const TMemberItem* member) {
    if (!member) return L"not mapped";
    if (auto* method = dynamic_cast<const TMethodItem*>(member))
        return Format(L"%s(%s)", member->Name, method->Parameters);
    auto* property = dynamic_cast<const TPropertyItem*>(member);
    return property && property->HasDirective(prArray) ? Format(L"%s[%s]", member->Name, property->ArrayStr)
                                                       : member->Name;
}

static TPicture PictureOf(const TMemberMapItem& item) {
    if (!item.ClassMember) return TPicture::Add;
    return item.Action == maNone ? TPicture::Check : TPicture::Edit;
}

TLWQInterfaceWizardForm::TLWQInterfaceWizardForm(TLWQInterfaceWizard& wizard)
    : TDialog(L"LWQ :: Interface Wizard"), Title(*this, Format(L"&Implement %s members", wizard.GetInterfaceName())),
      Wizard(wizard) {
    Name = L"TLWQInterfaceWizardForm";
    auto& options = wizard.Options();
    auto& language = LanguageOfKind(options.Language);
    Visibility.SetLanguage(language);
    const bool isCSharp = options.Language == lanCSharp;   // whose implicit implementations are public
    Visibility.SetEnabledVisibilities(isCSharp ? scPublic : language.GetClassifier(clClass).Visibilities);
    Visibility.SetVisibility(options.ImplementInterfaceVisibility);
    Mode.ItemIndex = options.ExplicitlyImplementInterfaces;
    Mode.Enabled = isCSharp;
    Mode.OnChange = [this] {
        Wizard.Options().ExplicitlyImplementInterfaces = Mode.ItemIndex == 1;
        Wizard.BuildMaps();
        Fill();
    };
    ShowDialog.Items = {L"Always", L"When modifying existing members", L"Never"};
    ShowDialog.ItemIndex = options.InterfaceWizardStyle;
    Options.Layout = Row(Mode, ModeHint, Column(Row(Visibility, VisibilityHint), Row(ShowDialog, ShowDialogHint)));
    Layout = Column(Title, Members, Options);
    Fill();
}

void TLWQInterfaceWizardForm::Fill() {
    std::vector<TListView::TRow> rows;
    for (auto& item : Wizard.Map()) {
        if (item.Action == maThroughAccessors) continue;
        rows.push_back({MemberText(item.InterfaceMember), MemberText(item.ClassMember),
                        ActionText(item.Action, Wizard.Options().Language)});
        rows.back().Picture = PictureOf(item);
    }
    Members.Rows = rows;
}

void TLWQInterfaceWizardForm::StoreOptions() {
    auto& options = Wizard.Options();
    options.ImplementInterfaceVisibility = Visibility.GetVisibility();
    options.InterfaceWizardStyle = TInterfaceWizardDialogStyle(*ShowDialog.ItemIndex);
}

bool EditInterfaceWizardOptions(TEditable& object) {
    TLWQInterfaceWizardForm form(static_cast<TLWQInterfaceWizardOptions&>(object).Wizard);
    const bool confirmed = form.ShowModal() == mrOk;
    form.StoreOptions();   // also those of a user who implements nothing now
    return confirmed;
}
