#include "engine/text/MemoEditor.h"
#include "rtl/system/Services.h"
#include "rtl/text/Words.h"
#include <climits>

TTextPos TMemoEditorInterface::PlaceOf(int offset) const {
    auto before = std::wstring_view(Memo.Text).substr(0, size_t(offset));
    size_t start = before.rfind(L'\n') + 1;   // npos + 1 is 0
    return {int(std::count(before.begin(), before.end(), L'\n')), int(before.size() - start)};
}

int TMemoEditorInterface::OffsetOf(TTextPos pos) const {
    std::wstring_view text = Memo.Text;
    size_t start = 0;
    for (int line = 0; line < pos.Line; line++) {
        size_t end = text.find(L'\n', start);
        if (end == text.npos) return int(text.size());
        start = end + 1;
    }
    size_t length = std::min(text.size() - start, text.substr(start).find_first_of(L"\r\n"));
    return int(start + std::clamp<size_t>(size_t(std::max(pos.Column, 0)), 0, length));
}

std::wstring TMemoEditorInterface::GetCodeLines(int first, int last) {
    auto lines = SplitLines(Memo.Text);
    return TStringsEditorInterface(lines).GetCodeLines(first, last);
}

void TMemoEditorInterface::SetCursorPos(TTextPos pos) {
    int offset = OffsetOf(pos);
    Memo.Selection = {offset, offset};
}

std::optional<TTextRange> TMemoEditorInterface::GetSelRect() {
    auto [start, end] = *Memo.Selection;
    if (start == end) return {};
    return TTextRange{PlaceOf(std::min(start, end)), PlaceOf(std::max(start, end))};
}

bool TMemoEditorInterface::SetSelRect(TTextRange range) {
    if (range.End < range.Start) std::swap(range.Start, range.End);
    Memo.Selection = {OffsetOf(range.Start), OffsetOf(range.End)};
    return true;
}

std::wstring TMemoEditorInterface::GetSelText() {
    if (HasSelection()) return Memo.SelectedText();
    auto caret = PlaceOf(Memo.Selection->Start);
    auto line = GetCodeLines(caret.Line, caret.Line);
    return std::wstring(WordAt(line, size_t(caret.Column)).Word);
}

void TMemoEditorInterface::SelectLines(int first, int last) {
    SetSelRect({{first, 0}, {std::max(first, last), INT_MAX}});
}

void TMemoEditorInterface::CopySelection() {
    if (HasSelection()) Clipboard().SetText(Memo.SelectedText());
}

void TMemoEditorInterface::CutSelection() {
    if (!HasSelection()) return;
    CopySelection();
    Memo.Insert(L"");
}

void TMemoEditorInterface::PasteSelection() {
    if (auto text = Clipboard().Text()) Memo.Insert(Memo.Pasted(*text));
}

void TMemoEditorInterface::FocusEditor() { Memo.SetFocus(); }
bool TMemoEditorInterface::IsEditorFocused() { return Memo.IsFocused(); }
