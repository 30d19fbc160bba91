#pragma once
#include "engine/pascal/PascalEditor.h"

// Where pasted types go because others name them: the compiler reads a unit from its top.
struct TTypePlace {
    int Line = -1;          // -1: nobody names them, any place will do
    int ForwardLine = -1;   // where the compiler has to hear of some before
    TItemList Forward;
};
TTypePlace PlaceAmongUsers(const TPascalModuleEditor&, const TItemList& pasted, const TLines& text);

// From a line on, below the types that the text of a new one names. Beside others it follows them within their section only,
// as nobody looks for it elsewhere.
int LineBelowNeeded(const TPascalModuleEditor&, int line, bool besideOthers, const TCodeItem& type, const TLines& text);

// From a line on upwards, above the variables, constants and routines of their part that name them
int LineAboveOtherUsers(const TPascalModuleEditor&, int line, const TItemList& pasted);

// The types and constants in some lines: "Name = ..." or "Name<T> = ..."
TLines NamesDeclaredIn(const TLines& source, int first, int end);
int LineOfLastDeclared(const TLines& names, const TLines& source, int first, int end);   // -1: none of the names is
// Also types that the model doesn't know: PNode = ^TNode
bool DeclaresInImplementation(const TPascalModuleEditor&, const TLines& names);
