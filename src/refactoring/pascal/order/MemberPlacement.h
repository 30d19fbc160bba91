#pragma once
#include "refactoring/pascal/OrvelEditor.h"

// A neighbour for a new item in a run of items that are sorted
struct TNeighbour {
    const TCodeItem* Item = nullptr;   // null: there is no such run
    bool IsBefore = false;             // it comes before the new one
};
TNeighbour FindNeighbour(const TItemList&, const std::function<bool(const TCodeItem&)>& fits,
                         const std::function<int(const TCodeItem&)>& compare,
                         bool append);                            // the new one with another
int CompareMethodOrder(const TMethodItem&, const TMethodItem&);   // constructors come first

// Where a member goes in its type: by its kind, its visibility and its name. What would share its line gets one of its own,
// and a missing section is written.
class TMemberPlacement {
public:
    TMemberPlacement(TOrvelEditor& editor, TClassItem& type) : Editor(editor), Type(type) {}
    int LineOf(const TCodeItem& member);
    int LineBelowAccessors(TPropertyItem&, int line);   // the same line, when all that it names is declared above
    TVisibility VisibilityAt(int line) const;

private:
    int LineByKind(const TCodeItem& member);
    int LineOfField(const TFieldItem&);
    int LineOfMethod(const TMethodItem&);
    int LineOfProperty(const TCodeItem&);   // or event
    int LineOfResClause(TVisibility);
    int LineAt(const TNeighbour&);
    TNeighbour NeighbourOf(const TMethodItem&) const;           // null: it needs a new section
    bool StandsBelow(int typeLine, const TMethodItem&) const;   // in its usual place
    int LineBelowType(int typeLine, TVisibility);

    // Those that add a section give the line below it
    int SectionStart(const TItemList& members, TVisibility);
    int AddSection(int line, TVisibility, const TCodeItem& indentedLike);
    int AddVisibilitySection(TVisibility);               // where it belongs; -1: the type can't have one
    const TCodeItem* SectionBehind(TVisibility) const;   // which is added above it
    int AddCodeSection(int line, TVisibility, TCodeSectionKind);
    void RefuseVariantPart(TVisibility section) const;   // which ends a record

    TOrvelEditor& Editor;
    TClassItem& Type;
};
