#include "engine/pascal/PascalEditor.h"

// Uses clauses.

TUsesClause* TPascalModuleEditor::FindUsesClause(bool interfaceSide) const {
    for (auto& child : GetModule().Children)
        if (child->Kind == ckUses && child->IsPublic() == interfaceSide) return static_cast<TUsesClause*>(child.get());
    return nullptr;
}

int TPascalModuleEditor::FindUsesInsertLine(bool) const { NotImplemented(); }
void TPascalModuleEditor::RemoveUnitsFromImplementationUses(const TLines&) {}
void TPascalModuleEditor::CompleteUsesClause(const TLines&, bool) {}
void TPascalModuleEditor::CompleteUsesForItem(const TCodeItem&, bool) {}
TLines TPascalModuleEditor::CollectReferencedTypeNames(const TCodeItem&) { return {}; }
int TPascalModuleEditor::AddUnitsToUses(bool, const std::wstring&, bool) { NotImplemented(); }
void TPascalModuleEditor::NormalizeUsesAtCursor(bool) { NotImplemented(); }
void TPascalModuleEditor::NormalizeUsesClause(const TItemList&, bool) { NotImplemented(); }
void TPascalModuleEditor::UseUnit() { NotImplemented(); }
void TPascalModuleEditor::MoveUp() { TModuleEditor::MoveUp(); }
void TPascalModuleEditor::MoveDown() { TModuleEditor::MoveDown(); }
