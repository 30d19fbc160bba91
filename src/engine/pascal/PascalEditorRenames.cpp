#include "engine/pascal/PascalEditor.h"

// Renaming.

void TPascalModuleEditor::RenameRoutine(TProcItem&, const std::wstring&, const std::wstring&) { NotImplemented(); }
void TPascalModuleEditor::RenamePropagation(const TCodeItem&, const std::wstring&, const std::wstring&) {}
void TPascalModuleEditor::RenameInScope(TCodeItem*, const std::wstring&) { NotImplemented(); }
void TPascalModuleEditor::RenameParameterAt(TProcItem&, int, const TRename&) { NotImplemented(); }
void TPascalModuleEditor::RenameInProlog(TCodeItem&, const TDictionary&) {}
void TPascalModuleEditor::RenameInPrologChain(TCodeItem&, const TRename&) {}
void TPascalModuleEditor::RenameInMethodsOfClass(const TClassItem&, const TRename&) {}
bool TPascalModuleEditor::IdentifierOccurs(const std::wstring&) const { return false; }
void TPascalModuleEditor::RenameEntity(TCodeItem&, const std::wstring&, const std::wstring&) { NotImplemented(); }
void TPascalModuleEditor::RenameLocal() { NotImplemented(); }

void TPascalModuleEditor::RenameInRoutineBody(TProcItem& routine, const TRename& rename) {
    ReplaceIdentifiersInLines(routine.GetBeginLine(), routine.GetEndLine() + 1, rename);
}
