#pragma once
#include "shared/EngineDefs.h"
#include <string>
#include <vector>

// Where the parser's model of a source that compiles can't be right.
std::vector<std::string> ReadingFaults(const std::wstring& text, TSourceLanguageKind);
