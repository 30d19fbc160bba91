#pragma once
#include "engine/text/CodeReader.h"

// How the code of a C# body leaves a part of it, which can't be done from a method of its own.
struct TCSharpJumps {
    std::wstring LostWord;   // of one that leads to code behind the part: "break", "return", ...; empty: there is none
    bool ReturnsValue =
        false;   // the part ends with a result of the function around it; its own "return" are right then
    bool IsInFunction = false;   // that function is one within the body
};

// "body" is the place of its "{".
TCSharpJumps CSharpJumpsOutOf(const TLines& source, TTextPos body, TTextRange part);
