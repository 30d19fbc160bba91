#include "refactoring/dialogs/FieldToPropertyForm.h"
#include "rtl/settings/Values.h"
#include "rtl/text/Format.h"
#include "rtl/text/StrUtils.h"
#include "shared/settings/FormStates.h"
#include "sourcemodel/services/DataTypes.h"

static constexpr wchar_t RippleRenameKey[] = L"RippleRenameField";

static std::wstring VisibilityHint(TSourceLanguageKind language) {
    return Format(L"@Field visibility|The default field visibility is taken from\r\n"
                  L"\"state field visibility\" as defined on\r\nLWQ | Properties | %s | New Entities",
                  language == lanCSharp ? L"C#" : L"Pascal");
}

static void Offer(TVisibilityCombo& combo, const TFieldToPropertyOptions& options, TVisibility visibility) {
    auto& language = LanguageOfKind(options.Language);
    combo.SetLanguage(language);
    combo.SetEnabledVisibilities(language.GetClassifier(options.ClassKind).Visibilities);
    combo.SetVisibility(visibility);
}

TFieldToPropertyOptionsForm::TFieldToPropertyOptionsForm(TFieldToPropertyOptions& options)
    : TDialog(L"Convert Field(s) to Property"), FieldVisibilityHint(VisibilityGroup, VisibilityHint(options.Language)),
      RippleRenameHint(
          OptionsGroup,
          L"@Ripple Rename renamed Field(s)|If enabled and the field is renamed, RippleRename in method\r\n"
          L"implementations will be invoked. As a result, existing code will\r\n"
          L"still refer to the field rather than to the new property."),
      MakeDefaultHint(OptionsGroup, L"@Make default|If enabled, the current selected option will be made\r\n"
                                    L"the default next time this command is invoked."),
      Options(options) {
    Name = L"TFieldToPropertyOptionsForm";
    Offer(PropertyVisibility, options, options.PropertyVisibility);
    Offer(FieldVisibility, options, options.FieldVisibility);

    const bool isCSharp = options.Language == lanCSharp;
    const auto& kept = FormStateStore().CustomState(Name);
    auto choose = [&](TRadioGroup& group, const wchar_t* access) {
        TRWAccessEx chosen = isCSharp ? rwMethod : rwField;
        if (const auto text = kept.Value(KeyOf(access)); !text.empty()) FromText(text, chosen);
        group.ItemIndex = chosen == rwCustom ? rwNone : chosen;
        group.Buttons[rwField]->Enabled = !isCSharp;
    };
    choose(ReadAccess, L"read");
    choose(WriteAccess, L"write");
    ReadAccess.Buttons[rwNone]->Enabled = false;
    RippleRename.Checked = kept.ValueAsBoolDef(RippleRenameKey, false);
    VisibilityGroup.Layout = Row(PropertyVisibility, FieldVisibility, FieldVisibilityHint);
    OptionsGroup.Layout = Column(Row(RippleRename, RippleRenameHint, Space), Row(MakeDefault, MakeDefaultHint, Space));
    Layout = Column(VisibilityGroup, Row(ReadAccess, WriteAccess), OptionsGroup);
}

std::wstring TFieldToPropertyOptionsForm::KeyOf(const wchar_t* access) const {
    return (Options.Language == lanCSharp ? L"csharp-" : L"pascal-") + std::wstring(access);
}

void TFieldToPropertyOptionsForm::Accept() {
    Options.ReadAccess = TRWAccessEx(*ReadAccess.ItemIndex);
    Options.WriteAccess = TRWAccessEx(*WriteAccess.ItemIndex);
    Options.RippleRenameField = RippleRename.Checked;
    Options.PropertyVisibility = PropertyVisibility.GetVisibility();
    Options.FieldVisibility = FieldVisibility.GetVisibility();
    if (!MakeDefault.Checked) return;
    auto& kept = FormStateStore().CustomState(Name);
    kept.SetValue(KeyOf(L"read"), ToText(Options.ReadAccess));
    kept.SetValue(KeyOf(L"write"), ToText(Options.WriteAccess));
    kept.SetValue(RippleRenameKey, BoolToText(RippleRename.Checked));
}

bool AskFieldToProperty(TFieldToPropertyOptions& options) {
    TFieldToPropertyOptionsForm form(options);
    return form.ShowModal() == mrOk;
}
