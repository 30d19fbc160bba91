#pragma once
#include <algorithm>
#include <compare>

// A place in a module's text. Lines and columns count from 0, and a column counts characters, not what a tab spans.
struct TTextPos {
    int Line = 0;
    int Column = 0;
    auto operator<=>(const TTextPos&) const = default;
};

// What lies between two places; the character at End is not part of it.
struct TTextRange {
    TTextPos Start, End;
    bool operator==(const TTextRange&) const = default;

    bool IsEmpty() const { return Start == End; }
    // The lines that a command on whole lines means: a selection that stops at the start of a line leaves that line out.
    int LastLine() const { return End.Column == 0 && End.Line > Start.Line ? End.Line - 1 : End.Line; }
    int LineCount() const { return LastLine() - Start.Line + 1; }
};
