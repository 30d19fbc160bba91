#pragma once
#include <string>
#include <string_view>
#include <vector>

// The identifier around a place in a line, counted from 0; else the nearest one before it, else the next one behind it.
struct TWordAt {
    size_t Start = 0;
    std::wstring_view Word;   // empty: the line has none
};
TWordAt WordAt(std::wstring_view line, size_t column);

// What stands between the separators; no word is empty.
std::vector<std::wstring_view> SplitWords(std::wstring_view text, std::wstring_view separators = L" ");

// Texts of several lines on one line: "\L" is a line feed, "\N" a carriage return, "\\" a backslash.
std::wstring EncodeLineBreaks(std::wstring_view text);
std::wstring DecodeLineBreaks(std::wstring_view text);

std::wstring EscapeCStyle(std::wstring_view text);   // as it stands between the quotes of a C# string
