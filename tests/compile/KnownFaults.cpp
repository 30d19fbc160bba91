// What commands are known to do wrong: the operations, and what the compiler says then. Take a line out as soon as it holds.
#include "Operations.h"

static constexpr char Anything[] = "";

const std::vector<TAllowed> KnownPascalFaults = {
    {"Add(Function|Event|Param)|SetStaticField", Anything},   // words of Chrome in units
    {"Make(Private|Protected)", Anything},                    // sections behind nested types and variant parts
};

const std::vector<TAllowed> KnownCSharpFaults = {};
