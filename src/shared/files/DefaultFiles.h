#pragma once
#include "rtl/text/Strings.h"
#include <functional>

// Every file in a folder "defaults" of src is built into the program. Its text, by the file's name:
std::wstring DefaultFile(std::wstring_view name);

// The lines name=value of a section in a file that the user edits. One that he doesn't have, or has emptied, gets those of
// the default file of the same name first.
using TNameSpelling = std::function<std::wstring(std::wstring_view name)>;
TLines ReadUserSection(const std::wstring& path, const std::wstring& section, const TNameSpelling& rename = nullptr);
