#include "dialogs/parameters/ParamWizardForm.h"

TLWParamWizardForm::TLWParamWizardForm(const TParamWizardData& data) : TDialog(L"Parameter Wizard") {
    Name = L"TLWParamWizardForm";
    Layout = Column(Wizard);
    Wizard.RenameBox.Text = L"Propagate &Renamed parameters";
    Wizard.RenameAllowed = data.AllowRenames;
    Wizard.SetLanguage(data.LanguageKind);
    Wizard.LoadParams(data.ParamText);
    if (data.Mode == pwAdd) Wizard.AddParam(data.ParamName, data.ParamType);
    if (data.Mode == pwRename) Wizard.SelectAndRename(data.ParamName);
}

void TLWParamWizardForm::Store(TParamWizardData& data) const {
    data.ParamText = Wizard.ParamsText();
    data.Renames = Wizard.Renames();
    Wizard.SaveHistories();
}

bool RunParamWizard(TEditable& object) {
    auto& data = dynamic_cast<TParamWizardData&>(object);
    std::unique_ptr<TLWParamWizardForm> form;
    try {
        form = std::make_unique<TLWParamWizardForm>(data);
    } catch (const EParamListError&) {
        Prompts().ShowError(L"Cannot run wizard: Unsupported syntax in parameter list.\r\n" + data.ParamText);
        return false;
    }
    if (form->ShowModal() != mrOk) return false;
    form->Store(data);
    return true;
}
