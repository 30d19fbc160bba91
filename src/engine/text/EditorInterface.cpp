#include "engine/text/EditorInterface.h"

void TEditorInterface::ScrollToCursor() {
    constexpr int linesAbove = 3;
    if (auto caret = GetCursorPos()) SetScrollPos(std::max(caret->Line - linesAbove, 0), *caret);
}

std::wstring TStringsEditorInterface::GetCodeLines(int first, int last) {
    first = std::max(first, 0);
    last = std::min(last + 1, int(Lines.size()));
    return first < last ? JoinLines({Lines.begin() + first, Lines.begin() + last}) : L"";
}
