// What commands are known to do wrong: the operations, and what the compiler says then, both by regular expressions. Take a line
// out as soon as it holds.
#include "Operations.h"

const std::vector<TAllowed> KnownPascalFaults = {};
const std::vector<TAllowed> KnownCSharpFaults = {};
