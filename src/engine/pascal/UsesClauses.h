#pragma once
#include "engine/pascal/PascalEditor.h"

// Takes units out of a uses clause, with one of the commas around them, and the clause itself when it is empty then.
class TUsesClauseMover : public TModuleEditorTool {
public:
    explicit TUsesClauseMover(TPascalModuleEditor& editor) : TModuleEditorTool(editor) {}
    void MoveUnitAtCursor(TUsesClause&);   // to the unit's other clause
    void RemoveUnit(TUsesClause&, const std::wstring& unit);
};

// Lays uses clauses out anew: a unit on each line, or wrapped. "invert" does it the other way than the options say.
class TUsesClauseFormatter : public TModuleEditorTool {
public:
    TUsesClauseFormatter(TPascalModuleEditor& editor, bool invert) : TModuleEditorTool(editor), Invert(invert) {}
    void Format(TItemList clauses);

private:
    const bool Invert;
};

// A unit as a uses clause may name it: "A.B", "A in 'a.pas'", "A as X".
bool IsUnitReference(const std::wstring& text);
