#pragma once
#include "engine/text/CodeReader.h"

// The C# statement around a place in a body, before which another one can stand. "body" is the place of its "{".
TTextPos CSharpStatementAt(const TLines& source, TTextPos body, TTextPos pos);
