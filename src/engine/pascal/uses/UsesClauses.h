#pragma once
#include "engine/pascal/PascalEditorTool.h"

// A unit as a uses clause names it: "A.B", "A in 'a.pas'", "A as X".
struct TUsedUnit : TUsesClause::TUnit {
    std::wstring Text;
};

// Units as somebody has typed them, in a dialog or a file; each once. Commas or blanks part them, quotes keep them together.
// Raises EZERavuvException for everything that is no unit: it would become source.
std::vector<TUsedUnit> ParseUnitList(const std::wstring& text);

enum TUsesPartKind : uint8_t { upWord, upUnit, upComma, upComment, upOther, upEnd };

struct TUsesPart {
    TUsesPartKind Kind;
    TTextRange Range;
    TUsedUnit Unit;   // has the text of other parts, too
};

// A uses clause as it stands in the source, from its first word to its ";". One without an end has no upEnd.
std::vector<TUsesPart> ReadUsesClause(const TLines& source, const TUsesClause&);
void UpdateUsesClause(TUsesClause&, const TLines& source);   // the model says what the source says now

// A unit that only some branches of a conditional in the clause name gets into the others.
void UseInAllBranches(TPascalModuleEditor&, TUsesClause&, const std::wstring& unit);

// Takes units out of a uses clause, with one of the commas around them, and the clause itself when it is empty then.
class TUsesClauseMover : public TPascalEditorTool {
public:
    using TPascalEditorTool::TPascalEditorTool;
    void MoveUnitAtCursor(TUsesClause&);   // to the unit's other clause
    void RemoveUnit(TUsesClause&, const std::wstring& unit);

private:
    using TParts = std::vector<TUsesPart>;
    void TakeOut(TUsesClause&, const TParts&, size_t unit);
    void DeleteParts(TTextRange, bool withBlanksBehind);
    void DeleteClause(TUsesClause&, TTextRange);
};

// Lays uses clauses out anew: a unit on each line, or wrapped. "invert" does it the other way than the options say.
class TUsesClauseFormatter : public TPascalEditorTool {
public:
    TUsesClauseFormatter(TPascalModuleEditor& editor, bool invert) : TPascalEditorTool(editor), Invert(invert) {}
    void Format(TItemList clauses);   // tells the user which ones it left alone

private:
    std::wstring FormatClause(TUsesClause&);   // empty: done
    TLines Layout(const TLines& units) const;
    const bool Invert;
};
