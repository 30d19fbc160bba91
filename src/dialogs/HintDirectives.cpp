#include "dialogs/HintDirectives.h"
#include "rtl/text/Format.h"
#include "sourcemodel/languages/Languages.h"

static constexpr THintDirectives AllHints{hdDeprecated, hdPlatform, hdLibrary, hdExperimental};

static std::wstring ListOf(THintDirectives hints) { return L"[" + HintDirectivesToText(hints, L", ") + L"]"; }

THintDirsButton::THintDirsButton(TControl& owner) : TButton(owner, L"Hint Directives...") { SetHintDirectives({}); }

void THintDirsButton::SetHintDirectives(THintDirectives hints) {
    Chosen = hints;
    Hint = Format(L"Current: %s\r\nAvailable: %s", ListOf(hints), ListOf(AllHints));
}

void THintDirsButton::Click() {
    TLWHintDirsForm form(Chosen);
    if (form.ShowModalBelow(*this) != mrOk) return;
    SetHintDirectives(form.HintDirectives());
    TButton::Click();
}

TLWHintDirsForm::TLWHintDirsForm(THintDirectives hints) : TDialog(L"Hint Directives") {
    DeprecatedBox.Checked = hints.Has(hdDeprecated);
    PlatformBox.Checked = hints.Has(hdPlatform);
    LibraryBox.Checked = hints.Has(hdLibrary);
    ExperimentalBox.Checked = hints.Has(hdExperimental);
    for (auto* box : {&DeprecatedBox, &PlatformBox, &LibraryBox, &ExperimentalBox})
        box->Font = TFont{.Bold = true};
    Layout = Column(Explained, DeprecatedBox, PlatformBox, LibraryBox, ExperimentalBox);
    Ok.SetFocus();
}

THintDirectives TLWHintDirsForm::HintDirectives() const {
    THintDirectives hints;
    hints.Set(hdDeprecated, DeprecatedBox.Checked);
    hints.Set(hdPlatform, PlatformBox.Checked);
    hints.Set(hdLibrary, LibraryBox.Checked);
    hints.Set(hdExperimental, ExperimentalBox.Checked);
    return hints;
}
