#include "engine/text/EditSynchronizer.h"
#include <algorithm>

void TEditSynchronizer::UndoLast() { throw EAbort(); }

void DeleteLinesOf(TLines& lines, int line, int count) {
    int size = int(lines.size());
    int first = std::clamp(line, 0, size);
    lines.erase(lines.begin() + first, lines.begin() + std::clamp(line + count, first, size));
}

void InsertLinesInto(TLines& lines, int line, const TLines& source) {
    lines.insert(lines.begin() + std::clamp(line, 0, int(lines.size())), source.begin(), source.end());
}

void InsertTextInto(TLines& lines, int line, int column, const std::wstring& text) {
    if (line < 0) return;
    if (line >= int(lines.size()))
        lines.push_back(text);
    else
        lines[line].insert(std::clamp<size_t>(column, 0, lines[line].size()), text);
}

TStringsSynchronizer::~TStringsSynchronizer() {
    try {
        CancelUpdate();
    } catch (...) {   // whoever listens must not end the program
    }
}

const TLines& TStringsSynchronizer::BeginUpdate(TEditMode) {
    if (UpdateCount == 0) {
        if (OnChange) OnChange();
        Former = Lines;
    }
    UpdateCount++;
    return Lines;
}

void TStringsSynchronizer::EndUpdate() {
    if (UpdateCount == 1)
        CancelUpdate();
    else if (UpdateCount)
        UpdateCount--;
}

void TStringsSynchronizer::CancelUpdate() {
    if (!UpdateCount) return;
    UpdateCount = 0;
    Former.clear();
    if (OnChange) OnChange();
}

void TStringsSynchronizer::DeleteLines(int line, int count) { DeleteLinesOf(Lines, line, count); }
void TStringsSynchronizer::InsertLines(int line, const TLines& source) { InsertLinesInto(Lines, line, source); }
void TStringsSynchronizer::InsertText(int line, int column, const std::wstring& text) {
    InsertTextInto(Lines, line, column, text);
}
