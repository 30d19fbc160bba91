// What commands are known to do wrong: the operations, and what the compiler says then. Take a line out as soon as it holds.
#include "Operations.h"

static constexpr char Anything[] = "";

const std::vector<TAllowed> KnownPascalFaults = {
    {"Make(Private|Protected)", Anything},   // sections behind nested types and variant parts
};

const std::vector<TAllowed> KnownCSharpFaults = {};
