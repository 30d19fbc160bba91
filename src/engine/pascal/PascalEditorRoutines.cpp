#include "engine/pascal/PascalEditor.h"

// Commands on whole routines: their declaration and their implementation.

TPascalModuleEditor::TRoutinePair TPascalModuleEditor::GetDeclarationAndImplementation(TProcItem& routine) {
    if (IsInterfaceProc(&routine)) return {&routine, routine.ImplRef};
    if (IsImplementationOnlyProc(&routine)) return {routine.DeclRef, &routine};
    return {};
}

bool TPascalModuleEditor::AddProcedure(TCodeItem*, TDelegateItem*) { NotImplemented(); }
bool TPascalModuleEditor::AddProcedureAtCursor() {
    Synchronizer().EnsureModuleCurrent();
    return AddProcedure(nullptr);
}
void TPascalModuleEditor::EditEntity(TCodeItem& item) { TModuleEditor::EditEntity(item); }
void TPascalModuleEditor::DeleteItem(TCodeItem& item) { TModuleEditor::DeleteItem(item); }
void TPascalModuleEditor::ChangeMemberVisibility(TCodeItem*, const TItemList&, TVisibility) { NotImplemented(); }
void TPascalModuleEditor::SyncDeclarationImplementation() { NotImplemented(); }
