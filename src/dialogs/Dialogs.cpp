#include "dialogs/Dialogs.h"
#include "dialogs/LocalVarForm.h"
#include "dialogs/ParamWizardForm.h"
#include "dialogs/ProcedureForm.h"
#include "dialogs/RenameLocalForm.h"
#include "dialogs/UseUnitsForm.h"
#include "refactoring/templates/TypeNames.h"
#include "shared/EditorFactory.h"

void RegisterDialogs() {
    EditorFactory().RegisterEditor(ekProcedure, EditInForm<TLWProcedureEditorForm, TProcData>);
    EditorFactory().RegisterEditor(ekParameterWizard, RunParamWizard);
}

bool TEntityDialogs::EditLocalVarData(TLocalVarData& data) { return EditLocalVar(data); }
bool TEntityDialogs::RenameLocal(TLWQRenameLocalData& data) { return EditRenameLocal(data); }
bool TUsesDialog::AskUnits(std::wstring& units, bool& interfaceSide) {
    return ExecuteUseUnitsDialog(units, interfaceSide);
}

const TLines& TKnownTypeNames::GetTypeNames(TSourceLanguageKind language) {
    auto known = Names.find(language);
    if (known == Names.end()) known = Names.emplace(language, ::GetTypeNames(language)).first;
    return known->second;
}
