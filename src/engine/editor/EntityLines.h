#pragma once
#include "engine/editor/ItemLists.h"
#include "engine/text/Conditionals.h"

// Which lines an entity takes along and where other code may go, so that no conditional directive loses its partner.

// The comments above an entity, itself, and all of each conditional that would be cut. Refuses when that has other code.
TTextRange OwnLines(const TCodeItem&, const TConditionals&);

// From a line upwards or downwards: the first one that stands in no conditional of its section. Code of this container
// can be inserted there.
enum TDirection : uint8_t { drUp, drDown };
int LineOutside(int line, TDirection, const TCodeItem& container, const TConditionals&);

// To which line an entity can move that is to stand before or behind another one. Refuses to take it out of its branch.
int LineForMove(const TCodeItem&, const TCodeItem& target, TDirection, const TConditionals&);

// Code has moved within a line: the places of an item and of all in it follow. Ends count from another column than starts:
// what ends where the moved code begins stays.
void MoveColumns(TCodeItem&, TTextPos from, int endsFrom, TTextPos to);
