#pragma once
#include "refactoring/pascal/OrvelEditor.h"

// Lays out the local variables of routines as the sorting options want them: each with a line of its own or all of a type
// together, sorted, in columns.
class TLocalVarNormalizer {
public:
    explicit TLocalVarNormalizer(TOrvelEditor& editor) : Editor(editor) {}
    static bool IsActive();
    void NormalizeRoutines(const TItemList&);
    // Where a new variable goes among those of a section that ends above a line
    int FindLocalVarInsertLine(TProcItem&, const std::wstring& name, const std::wstring& typeName, int line) const;

private:
    void NormalizeRoutine(TProcItem&);
    void GiveEachItsLine(TProcItem&);
    void NormalizeSection(const TCodeItem& section, const std::vector<const TFieldItem*>& fields);

    TOrvelEditor& Editor;
};
