#pragma once
#include "engine/pascal/PascalEditor.h"

// Where pasted types go because others name them: the compiler reads a unit from its top.
struct TTypePlace {
    int Line = -1;          // -1: nobody names them, any place will do
    int ForwardLine = -1;   // where the compiler has to hear of some before
    TItemList Forward;
};
TTypePlace PlaceAmongUsers(const TPascalModuleEditor&, const TItemList& pasted, const TLines& text);

// The types and constants in some lines: "Name = ..." or "Name<T> = ..."
TLines NamesDeclaredIn(const TLines& source, int first, int end);
// Also types that the model doesn't know: PNode = ^TNode
bool DeclaresInImplementation(const TPascalModuleEditor&, const TLines& names);
