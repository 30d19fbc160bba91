#pragma once
#include "ui/controls/Texts.h"
#include <windows.h>

// A rich edit counts the end of a line as one character, the text has two.
int PlaceInRichEdit(std::wstring_view text, int place);
int PlaceInText(std::wstring_view text, int placeInRichEdit);

// The waves below the mistakes in a memo. A rich edit of plain text has none of its own: they are drawn over it.
class TMistakeLines {
public:
    TMistakeLines(const TMemo& memo, HWND edit) : Memo(memo), Edit(edit) {}
    void Paint();           // after each time that the edit has painted itself
    void Changed();         // what was typed may have been drawn without that
    void SetCaret(POINT);   // of the mouse, unless something is selected there

private:
    std::vector<TTextControl::TSelection> Seen() const;   // places in the edit
    RECT Below(int start, int end, int textHeight) const;
    int PlaceAt(POINT) const;
    POINT PointOf(int place) const;

    const TMemo& Memo;
    const HWND Edit;
    std::vector<RECT> Drawn;
};
