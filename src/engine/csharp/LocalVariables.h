#pragma once
#include "engine/text/CodeReader.h"

class TProcItem;

struct TLocalVariable {
    std::wstring Type, Name;      // "var" when the type can't be read there
    bool MayLackValue = true;     // nothing has been assigned to it yet
    bool HasFirstValue = false;   // where it is declared
    bool IsFixed = false;         // nobody can assign to it: of "foreach", "using", a query or a constant
    bool IsOfStatement = false;   // it ends with the statement that it heads
    TTextPos Declared;
};

// What the code of a C# body can use at a place, beside the parameters of its member: variables, those of loops and other
// headings, and the parameters of functions around the place. "body" is the place of its "{".
std::vector<TLocalVariable> CSharpLocalsAt(const TLines& source, TTextPos body, TTextPos pos);

// The names of the parameters and variables that hide members there
TLines CSharpNamesAt(const TLines& source, const TProcItem& method, TTextPos pos);
