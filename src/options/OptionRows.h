#pragma once
#include <span>
#include <string>

class TOptionsForm;

// A value that an option can have, as settings keep it, and what the user reads in its place.
struct TChoice {
    const wchar_t *Value, *Caption;
};

// What the option of a row can be.
struct TRange {
    constexpr TRange() = default;
    constexpr TRange(int min, int max, int step = 1) : Min(min), Max(max), Step(step) {}
    constexpr TRange(std::span<const TChoice> choices) : Choices(choices) {}
    template <size_t N> constexpr TRange(const TChoice (&choices)[N]) : Choices(choices) {}
    constexpr TRange(const wchar_t* element) : Element(element) {}

    int Min = 0, Max = 0, Step = 1;
    std::span<const TChoice> Choices;
    const wchar_t* Element = L"";   // of a set, which has a check box for each
};

// A page is a table of these: the control, its caption, the option that it edits, what that can be, and a hint that says
// what changes for the user. What makes a control is a function, so a page can have some of its own.
struct TOptionRow {
    void (*Control)(TOptionsForm&, const TOptionRow&);
    const wchar_t* Caption = L"";
    const wchar_t* Option = L"";
    TRange Range = {};
    const wchar_t* Hint = L"";

    // By which a page knows its control: the option, and its element "Option.Element"
    std::wstring Key() const { return *Range.Element ? std::wstring(Option) + L"." + Range.Element : Option; }
};

namespace option_rows {
// Where the next ones stand
void NextColumn(TOptionsForm&, const TOptionRow&);
void Group(TOptionsForm&, const TOptionRow&);

void Check(TOptionsForm&, const TOptionRow&);     // true, or in the set, when it is checked
void Uncheck(TOptionsForm&, const TOptionRow&);   // the other way round
void Number(TOptionsForm&, const TOptionRow&);    // from Min to Max. Without a caption it ends the sentence before it
void Delay(TOptionsForm&, const TOptionRow&);     // the same in milliseconds, on a bar
void Text(TOptionsForm&, const TOptionRow&);      // in one line
void Suggest(TOptionsForm&, const TOptionRow&);   // the same, with choices that need not be taken
void List(TOptionsForm&,
          const TOptionRow&);   // one of the choices. Without any they are added later, and mean what they say
void TextBelow(TOptionsForm&, const TOptionRow&);   // these two with a long caption above them
void ListBelow(TOptionsForm&, const TOptionRow&);
void Radio(TOptionsForm&, const TOptionRow&);     // a button for each choice
void Note(TOptionsForm&, const TOptionRow&);      // a text that edits nothing
void Explain(TOptionsForm&, const TOptionRow&);   // a long one on a ground of its own
}
