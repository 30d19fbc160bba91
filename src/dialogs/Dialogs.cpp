#include "dialogs/Dialogs.h"
#include "dialogs/commands/LocalVarForm.h"
#include "dialogs/commands/RenameLocalForm.h"
#include "dialogs/commands/UseUnitsForm.h"
#include "dialogs/creational/CreationalWizardForm.h"
#include "dialogs/members/CSMethodForm.h"
#include "dialogs/members/CSPropertyForm.h"
#include "dialogs/members/EventForm.h"
#include "dialogs/members/FieldForm.h"
#include "dialogs/members/IndexerForm.h"
#include "dialogs/members/MethodForm.h"
#include "dialogs/members/ModifiersForm.h"
#include "dialogs/members/ProcedureForm.h"
#include "dialogs/members/PropertyForm.h"
#include "dialogs/members/ResClauseForm.h"
#include "dialogs/parameters/ParamWizardForm.h"
#include "dialogs/types/ClassForm.h"
#include "dialogs/types/DelegateForm.h"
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
    factory.RegisterEditor(ekCSharpModifiers, EditModifiers);
    factory.RegisterEditor(ekCreationalWizard, EditCreationalCode);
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
