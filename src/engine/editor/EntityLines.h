#pragma once
#include "engine/editor/ItemLists.h"
#include "engine/text/Conditionals.h"

// Which lines an entity takes along and where other code may go, so that no conditional directive loses its partner.

// The comments above an entity, itself, and all of each conditional that would be cut. Refuses when that has other code.
TTextRange OwnLines(const TCodeItem&, const TConditionals&);

// Which conditionals hold nothing but these entities. They go with them wherever these go.
class TSharedConditions {
public:
    TSharedConditions(const TItemList&, const TConditionals&);
    const TConditionals& Conditionals;

    using TBranches = std::vector<TConditionals::TBranch>;
    TBranches Of(const TCodeItem&) const;                                          // around it, the outermost first
    bool Loses(const TCodeItem&, const std::wstring& directive) const;             // it stands in one that stays behind
    void CheckKeeps(const TCodeItem& body, const std::wstring& directive) const;   // which its declaration keeps

    // All together, as they stand
    TTextRange LinesOf(const TCodeItem&) const;   // its own, and all of the outermost of these
    bool GoesAlong(const TCodeItem&) const;       // with one that comes before it in the list

    // Each alone: the directives for the lines above and below it
    struct TDirectives {
        TLines Above, Below;
        TLines Around(const TLines&) const;
    };
    TDirectives Around(const TCodeItem&, const TLines& source) const;

    // Refuses when two of the entities stand in different branches, and would stand side by side elsewhere.
    void CheckBranches() const;

private:
    bool IsShared(const TConditionals::TConditional&) const;
    const TItemList Items;
    std::vector<int> OtherCode;   // lines of it, before each line
};

// From a line upwards or downwards: the first one that stands in no conditional of its section. Code of this container
// can be inserted there.
enum TDirection : uint8_t { drUp, drDown };
int LineOutside(int line, TDirection, const TCodeItem& container, const TConditionals&);

// To which line an entity can move that is to stand before or behind another one. Refuses to take it out of its branch.
int LineForMove(const TCodeItem&, const TCodeItem& target, TDirection, const TConditionals&);

// Code has moved within a line: the places of an item and of all in it follow. Ends count from another column than starts:
// what ends where the moved code begins stays.
void MoveColumns(TCodeItem&, TTextPos from, int endsFrom, TTextPos to);
