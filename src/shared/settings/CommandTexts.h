#pragma once

// What a command is called wherever it appears, by its number, which is also that of its picture.
struct TCommandText {
    int Number;
    const wchar_t* Caption;
    const wchar_t* Hint;   // "@Title|Body", with "\N\L" for line breaks
};
const TCommandText* FindCommandText(int number);   // nullptr: the command has its texts from elsewhere
