#include "refactoring/MemberSorters.h"
#include "refactoring/pascal/OrvelEditor.h"
#include "refactoring/pascal/PascalSorter.h"

TLines TMemberSorters::SortClass(TModuleEditor& editor, TClassItem& type, const TItemList& members, bool reformat) {
    if (editor.LanguageId() == lanCSharp) return {};
    if (auto* pascal = dynamic_cast<TOrvelEditor*>(&editor)) {
        pascal->EnsureClassBlock(type);
        pascal->GiveSectionsOwnLines(type);
    }
    return SortPascalClass(editor, type, members, reformat);
}
