#include "refactoring/MemberSorters.h"
#include "refactoring/pascal/order/PascalSorter.h"
#include "refactoring/pascal/OrvelEditor.h"

TLines TMemberSorters::SortClass(TModuleEditor& editor, TClassItem& type, const TItemList& members, bool reformat) {
    auto* pascal = dynamic_cast<TOrvelEditor*>(&editor);
    if (!pascal) return {};
    pascal->EnsureClassBlock(type);
    pascal->GiveSectionsOwnLines(type);
    return SortPascalClass(*pascal, type, members, reformat);
}
