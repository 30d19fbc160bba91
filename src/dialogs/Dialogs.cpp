#include "dialogs/Dialogs.h"
#include "dialogs/ClassForm.h"
#include "dialogs/CSMethodForm.h"
#include "dialogs/CSPropertyForm.h"
#include "dialogs/DelegateForm.h"
#include "dialogs/EventForm.h"
#include "dialogs/FieldForm.h"
#include "dialogs/IndexerForm.h"
#include "dialogs/LocalVarForm.h"
#include "dialogs/MethodForm.h"
#include "dialogs/ParamWizardForm.h"
#include "dialogs/ProcedureForm.h"
#include "dialogs/PropertyForm.h"
#include "dialogs/RenameLocalForm.h"
#include "dialogs/ResClauseForm.h"
#include "dialogs/UseUnitsForm.h"
#include "refactoring/templates/TypeNames.h"
#include "shared/EditorFactory.h"

void RegisterDialogs() {
    auto& factory = EditorFactory();
    factory.RegisterEditor(ekProcedure, EditInForm<TLWProcedureEditorForm, TProcData>);
    factory.RegisterEditor(ekParameterWizard, RunParamWizard);
    factory.RegisterEditor(ekMethod, EditInForm<TLWMethodEditorForm, TMethodInfoItem>);
    factory.RegisterEditor(ekField, EditInForm<TLWFieldEditorForm, TFieldItem>);
    factory.RegisterEditor(ekProperty, EditInForm<TLWPropertyEditorForm, TPropertyItem>);
    factory.RegisterEditor(ekCSharpMethod, EditInForm<TLWCSMethodEditorForm, TMethodInfoItem>);
    factory.RegisterEditor(ekCSharpProperty, EditInForm<TLWCSPropertyEditorForm, TPropertyItem>);
    for (auto kind : {ekEvent, ekCSharpEvent})
        factory.RegisterEditor(kind, EditInForm<TLWEventEditorForm, TEventInfoItem>);
    factory.RegisterEditor(ekIndexerTemplate, EditInForm<TLWQIndexerForm, TIndexerTemplateInfo>);
    factory.RegisterEditor(ekResClause, EditInForm<TLWResClauseEditorForm, TResClauseItem>);
    for (auto kind : {ekPascalClass, ekCSharpClass})
        factory.RegisterEditor(kind, EditInForm<TLWClassEditorForm, TClassItem>);
    for (auto kind : {ekDelegate, ekCSharpDelegate})
        factory.RegisterEditor(kind, EditInForm<TLWDelegateEditorForm, TDelegateItem>);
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
