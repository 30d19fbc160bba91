#pragma once
#include "dialogs/parameters/ParamWizard.h"

// The parameters of a routine in its dialog: a text and, while the user wants it, the wizard below, which then writes
// that text. The dialog puts the controls into its layout, and asks for the rules and checks in its own.
class TParametersField {
public:
    TParametersField(TForm& form, std::wstring label, std::wstring historyKey);

    void SetLanguage(TSourceLanguageKind);
    void Load(const std::wstring& parameters, bool renameAllowed);
    void SetText(const std::wstring&);   // a rule of the dialog has made others
    void Update();
    void Check();   // only what the user has changed
    bool IsChanged() const { return *ParametersEdit.Text != LoadedLine; }
    std::wstring GetParameters() const;
    TDictionary Renames() const;
    void SaveHistories();

    bool Allowed = true;   // the routine can have parameters
    THistoryCombo ParametersEdit;
    TAction ToggleAction;
    TToolBar ToggleBar;
    TLWParamWizardFrame ParamWizard;
    TBox Row() const { return ::Row(ParametersEdit, ToggleBar); }

private:
    bool IsWizardShown() const { return ToggleAction.Checked && IsReadable; }
    bool InWizard() const { return WizardText == *ParametersEdit.Text; }
    void CheckWizard();
    void ToggleWizard();
    void FillWizard();   // or tells why it can't show them

    TSourceLanguageKind Language = lanPascal;
    std::wstring Loaded, LoadedLine;          // as written, and on one line
    std::optional<std::wstring> WizardText;   // that the wizard shows
    bool IsReadable = true;                   // by the wizard
};
