#include "dialogs/parameters/ParametersField.h"
#include "sourcemodel/tokens/CodeText.h"

TParametersField::TParametersField(TForm& form, std::wstring label, std::wstring historyKey)
    : ParametersEdit(form, std::move(label), std::move(historyKey)),
      ToggleAction(
          form, {}, kCtrl | 'P', [this] { ToggleWizard(); }, TPicture::ParameterWizard),
      ToggleBar(form, {ToggleAction}), ParamWizard(form) {
    ToggleAction.Name = L"ParamWizard";   // the user's choice is kept
    ToggleAction.Checked = true;
    ToggleBar.TakesAll = false;
    ParamWizard.OnChange = [this] {
        ParametersEdit.Text = ParamWizard.ParamsText();
        WizardText = *ParametersEdit.Text;
    };
    form.OnShow = [this] { FillWizard(); };   // only now it is known whether the user wants it
}

void TParametersField::SetLanguage(TSourceLanguageKind language) {
    Language = language;
    ParamWizard.SetLanguage(language);
}

void TParametersField::Load(const std::wstring& parameters, bool renameAllowed) {
    Loaded = parameters;
    LoadedLine = OneLine(parameters, Language);
    ParamWizard.RenameAllowed = renameAllowed;
    ParametersEdit.LoadHistory();
    ParametersEdit.Text = LoadedLine;
}

void TParametersField::SetText(const std::wstring& parameters) {
    ParametersEdit.Text = parameters;
    FillWizard();
}

void TParametersField::FillWizard() {
    if (!ToggleAction.Checked || InWizard()) return;
    if (*ParametersEdit.Text != LoadedLine)
        ParamWizard.RenameAllowed = false;   // nobody knows any more which was which
    try {
        ParamWizard.LoadParams(ParametersEdit.Text);
        WizardText = *ParametersEdit.Text;
        IsReadable = true;
    } catch (const EError& error) {
        IsReadable = false;
        Prompts().ShowError(L"Error loading parameters in parameter wizard\r\n" + error.Message() +
                            L"\r\nParameter Wizard collapsed to allow modifying parameters.");
    }
}

void TParametersField::ToggleWizard() {
    if (!IsWizardShown()) Check();
    ToggleAction.Checked = !IsWizardShown();
    FillWizard();
}

void TParametersField::Update() {
    ParamWizard.Visible = IsWizardShown();
    ParamWizard.Enabled = Allowed;
    ParametersEdit.Enabled = Allowed && !IsWizardShown();
    ToggleAction.Enabled = Allowed;
    ToggleAction.Hint = IsWizardShown() ? L"@Hide|Hide Parameter Wizard" : L"@Show|Show Parameter Wizard";
}

void TParametersField::CheckWizard() try { ParamWizard.Validate(); } catch (const EError& error) {
    if (IsWizardShown()) throw;
    ParametersEdit.Refuse(error.Message());   // its fields can't be seen
}

void TParametersField::Check() {
    if (InWizard()) return CheckWizard();
    if (IsChanged()) {
        ParametersEdit.SetFocus();
        std::wstring text = ParametersEdit.Text;
        CheckParamListText(text, Language);
        ParametersEdit.Text = text;
        CheckNewParams(ParametersEdit, Language);
    }
    CheckTypesAreKnown(ParametersEdit, Language);
}

std::wstring TParametersField::GetParameters() const { return IsChanged() ? Trim(*ParametersEdit.Text) : Loaded; }

TDictionary TParametersField::Renames() const { return InWizard() ? ParamWizard.Renames() : TDictionary(); }

void TParametersField::SaveHistories() {
    ParametersEdit.AddTextToHistory();
    if (IsWizardShown()) ParamWizard.SaveHistories();
}
