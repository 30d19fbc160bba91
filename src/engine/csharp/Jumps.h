#pragma once
#include "engine/text/CodeReader.h"

// How the code of a C# body leaves a part of it, which can't be done from a method of its own.
struct TCSharpJumps {
    std::wstring
        Impossible;   // a word that leads to code around the part: "break", or "return" with a value; empty: none
    bool LosesReturn = false;   // "return;" would no longer end what is around it
    bool ReturnsValue =
        false;   // the part ends with a result of the function around it; its own "return" are right then
    bool IsInFunction = false;   // that function is one within the body
};

// "body" is the place of its "{".
TCSharpJumps CSharpJumpsOutOf(const TLines& source, TTextPos body, TTextRange part);
