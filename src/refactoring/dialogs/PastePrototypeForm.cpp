#include "refactoring/dialogs/PastePrototypeForm.h"

TLWQPastePrototypeForm::TLWQPastePrototypeForm(TPastePrototypeSettings& settings)
    : TDialog(L"Paste Prototype"), Settings(settings) {
    Name = L"TLWQPastePrototypeForm";
    auto& language = LanguageOfKind(settings.Language);
    Visibility.SetLanguage(language);
    Visibility.SetEnabledVisibilities(language.GetVisibilities());
    Visibility.ItemIndex = 0;
    InheritedCall.OnClick = [this] {
        if (InheritedCall.Checked) ClearImplementation.Checked = true;
    };
    ClearImplementation.OnClick = [this] {
        if (!ClearImplementation.Checked) InheritedCall.Checked = false;
    };
    Layout = Column(Visibility, ClearImplementation, InheritedCall, OverrideMethods, OverrideProperties);
}

void TLWQPastePrototypeForm::Accept() {
    Settings.Visibility = Visibility.ItemIndex > 0 ? Visibility.GetVisibility() : scDefault;
    Settings.Options = {};
    Settings.Options.Set(paVisibility, Visibility.ItemIndex > 0);
    Settings.Options.Set(paClearImplementations, ClearImplementation.Checked);
    Settings.Options.Set(paInheritedCall, InheritedCall.Checked);
    Settings.Options.Set(paOverrideMethods, OverrideMethods.Checked);
    Settings.Options.Set(paOverrideProperties, OverrideProperties.Checked);
}

bool EditPastePrototype(TEditable& object) {
    TLWQPastePrototypeForm form(static_cast<TPastePrototypeSettings&>(object));
    return form.ShowModal() == mrOk;
}
