#include "engine/pascal/PascalEditor.h"

// Local variables.

TPascalModuleEditor::TLocalSection TPascalModuleEditor::FindLocalSectionInsertLine(TProcItem& routine, TCodeSectionKind) const {
    return {routine.GetBeginLine(), true};
}

TPascalModuleEditor::TLocalSection TPascalModuleEditor::DeclareLocalVariable(TProcItem&, const std::wstring&,
                                                                             const std::wstring&) {
    NotImplemented();
}

void TPascalModuleEditor::InsertLocalDeclaration(TProcItem&, TCodeSectionKind, const TLines&) { NotImplemented(); }
TProcItem* TPascalModuleEditor::CursorInRoutineBody() { return nullptr; }
void TPascalModuleEditor::GuessRoutineSignature(TProcData&) {}
void TPascalModuleEditor::GuessNewParamType(TParamWizardData&) {}
void TPascalModuleEditor::NormalizeLocalVarsAtCursor() { NotImplemented(); }
void TPascalModuleEditor::AddLocalVariable() { NotImplemented(); }
void TPascalModuleEditor::AddExplainingVariable() { NotImplemented(); }
