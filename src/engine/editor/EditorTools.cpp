#include "engine/editor/EditorTools.h"

static std::vector<TWizardClass>& WizardClasses() {
    static std::vector<TWizardClass> classes;
    return classes;
}

void RegisterModuleEditorWizard(TWizardClass wizard) {
    if (!FindWizardClass(wizard.Name)) WizardClasses().push_back(std::move(wizard));
}

const TWizardClass* FindWizardClass(std::wstring_view name) {
    for (auto& wizard : WizardClasses())
        if (SameText(wizard.Name, name)) return &wizard;
    return nullptr;
}

TLines PrologLines(const TCodeItem& item, const TLines& source) {
    if (!item.HasProlog() || item.LineNr > int(source.size())) return {};
    return {source.begin() + item.PrologLine, source.begin() + item.LineNr};
}
