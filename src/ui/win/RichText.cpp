#include "ui/win/RichText.h"
#include "ui/win/Window.h"
#include <algorithm>
#include <richedit.h>

int PlaceInRichEdit(std::wstring_view text, int place) {
    return place - int(std::ranges::count(text.substr(0, size_t(place)), L'\n'));
}

int PlaceInText(std::wstring_view text, int placeInRichEdit) {
    size_t at = 0;
    for (int left = placeInRichEdit; at < text.size() && left > 0; at++)
        if (text[at] != L'\n') left--;
    return int(at < text.size() && text[at] == L'\n' ? at + 1 : at);
}

static int WaveHeight() { return Desktop->Scaled(2); }

static bool Holds(const std::vector<RECT>& all, const RECT& one) {
    return std::ranges::any_of(all, [&](auto& other) { return EqualRect(&one, &other); });
}

int TMistakeLines::PlaceAt(POINT point) const {
    POINTL at{point.x, point.y};
    return int(SendMessageW(Edit, EM_CHARFROMPOS, 0, LPARAM(&at)));
}

POINT TMistakeLines::PointOf(int place) const {
    POINTL at{};
    SendMessageW(Edit, EM_POSFROMCHAR, WPARAM(&at), place);
    return {at.x, at.y};
}

// A word that is longer than its line goes on in the next one: the rest of the first is underlined.
RECT TMistakeLines::Below(int start, int end, int textHeight) const {
    const POINT left = PointOf(start);
    POINT right = PointOf(end);
    if (right.y != left.y) {
        RECT inside;
        GetClientRect(Edit, &inside);
        right.x = inside.right;
    }
    const LONG bottom = left.y + textHeight;
    return {left.x, bottom - WaveHeight(), right.x, bottom};
}

std::vector<TTextControl::TSelection> TMistakeLines::Seen() const {
    RECT inside;
    GetClientRect(Edit, &inside);
    const auto firstLine = SendMessageW(Edit, EM_GETFIRSTVISIBLELINE, 0, 0);
    const int first = int(SendMessageW(Edit, EM_LINEINDEX, WPARAM(firstLine), 0));
    const int last = PlaceAt({inside.right, inside.bottom});
    const std::wstring_view text = *Memo.Text;

    auto mistakes = Memo.Mistakes(PlaceInText(text, first), PlaceInText(text, last) + 1);
    int place = 0,
        at = 0;   // the same one in the edit and in the text: who counts each time from the start counts long
    for (auto& mistake : mistakes)
        for (int* end : {&mistake.Start, &mistake.End}) {
            place += PlaceInRichEdit(text.substr(size_t(at)), *end - at);
            at = std::exchange(*end, place);
        }
    return mistakes;
}

static int TextHeight(HDC dc) {
    TEXTMETRICW metric;
    GetTextMetricsW(dc, &metric);
    return int(metric.tmHeight);
}

static void DrawWave(HDC dc, const RECT& r) {
    std::vector<POINT> points;
    const LONG step = WaveHeight();
    for (LONG x = r.left; x < r.right; x += step)
        points.push_back({x, points.size() % 2 ? r.top : r.bottom - 1});
    Polyline(dc, points.data(), int(points.size()));
}

void TMistakeLines::Paint() {
    const auto mistakes = Seen();
    if (mistakes.empty() && Drawn.empty()) return;
    HideCaret(Edit);
    HDC dc = GetDC(Edit);
    HGDIOBJ font = SelectObject(dc, HGDIOBJ(SendMessageW(Edit, WM_GETFONT, 0, 0)));
    HGDIOBJ pen = SelectObject(dc, CreatePen(PS_SOLID, 1, RGB(255, 0, 0)));

    const int height = TextHeight(dc);
    const auto former = std::exchange(Drawn, {});
    for (auto [start, end] : mistakes) {
        Drawn.push_back(Below(start, end, height));
        DrawWave(dc, Drawn.back());
    }
    for (auto& line : former)
        if (!Holds(Drawn, line)) InvalidateRect(Edit, &line, true);

    DeleteObject(SelectObject(dc, pen));
    SelectObject(dc, font);
    ReleaseDC(Edit, dc);
    ShowCaret(Edit);
}

void TMistakeLines::Changed() {
    const RECT corner{0, 0, 1, 1};
    InvalidateRect(Edit, &corner, false);
}

void TMistakeLines::SetCaret(POINT mouse) {
    DWORD start = 0, end = 0;
    SendMessageW(Edit, EM_GETSEL, WPARAM(&start), LPARAM(&end));
    const auto place = DWORD(PlaceAt(mouse));
    SetFocus(Edit);
    if (place < start || place > end) SendMessageW(Edit, EM_SETSEL, place, place);
}
