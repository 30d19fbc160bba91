#include "engine/pascal/PascalEditor.h"

// Cutting, copying, pasting and rearranging.

void TPascalModuleEditor::PasteTypes(TLines, bool) { NotImplemented(); }
void TPascalModuleEditor::PasteMethodsAsProcedures(TModuleItem&, TLines) { NotImplemented(); }
void TPascalModuleEditor::PasteLocalProcedures(TCodeItem&, TProcItem&, TLines) { NotImplemented(); }
void TPascalModuleEditor::PasteEntities(TCodeItem*, TCodeItem*, TLines, const TPasteSettings&) { NotImplemented(); }
void TPascalModuleEditor::RearrangeMembers(TCodeItem*, const TOrderCallback&) { NotImplemented(); }
void TPascalModuleEditor::ValidateDeleteMembers(TItemList& items) { TModuleEditor::ValidateDeleteMembers(items); }
void TPascalModuleEditor::ValidateCut(TEntityCopy& copy) { TModuleEditor::ValidateCut(copy); }
TLines TPascalModuleEditor::WriteCopyText(const TEntityCopy&) { NotImplemented(); }
void TPascalModuleEditor::DeleteCutEntities(const TEntityCopy&) { NotImplemented(); }
TLines TPascalModuleEditor::GetRefTypeAsCode(const std::wstring&, const std::wstring&, TCodeItems) { NotImplemented(); }
bool ImplementationsInDeclarationOrder(TCodeItem&, TItemList&, TItemList&, TSet<TRearrangePart>&) { return false; }
