#pragma once
#include <string_view>

// C#. While somebody types the beginning of a comment or string, the end of the next one seems to be its end.

// Of a comment: another one begins in it, at the start of a line, and below other text.
bool HoldsOpener(std::wstring_view comment);

// Of a string of several lines: behind its end, another string is left open in that line.
bool LeavesStringOpen(const wchar_t* behind);   // a zero ends the text
