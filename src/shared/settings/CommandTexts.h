#pragma once
#include <string_view>

// Of the commands that have no picture.
enum : int { ctOrderImplementations = -2, ctFormatUsesAlternate = -3 };

// What a command is called wherever it appears, by its number, which is also that of its picture.
struct TCommandText {
    int Number;   // -1: none
    const wchar_t* Caption;
    const wchar_t* Hint;   // "@Title|Body", with "\N\L" for line breaks
};
const TCommandText* FindCommandText(int number);   // nullptr: the command has its texts from elsewhere
const TCommandText* FindCommandText(std::wstring_view caption);
