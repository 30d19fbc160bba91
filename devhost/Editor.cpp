#include "Editor.h"
#include "rtl/text/Strings.h"
#include "rtl/text/Words.h"
#include <algorithm>

std::wstring WindowText(HWND window) {
    std::wstring text(GetWindowTextLengthW(window), 0);
    GetWindowTextW(window, text.data(), int(text.size()) + 1);
    return text;
}

static std::wstring WithLineEnds(std::wstring_view text, std::wstring_view end) {
    std::wstring result;
    for (size_t i = 0; i < text.size(); i++) {
        if (text[i] == L'\r' && text.substr(i + 1, 1) == L"\n") continue;
        if (text[i] == L'\n')
            result += end;
        else
            result += text[i];
    }
    return result;
}

// An edit window under the name by which the product knows the host's editor.
static const wchar_t* EditorClass() {
    static const wchar_t* name = [] {
        WNDCLASSW c;
        GetClassInfoW(nullptr, L"EDIT", &c);
        c.hInstance = GetModuleHandleW(nullptr);
        c.lpszClassName = L"VsTextEditPane";
        RegisterClassW(&c);
        return c.lpszClassName;
    }();
    return name;
}

TEditor::TEditor(HWND parent, const TPath& file)
    : File(file), Window(CreateWindowW(EditorClass(), L"",
                                       WS_CHILD | WS_VSCROLL | WS_HSCROLL | ES_MULTILINE | ES_NOHIDESEL |
                                           ES_AUTOHSCROLL | ES_AUTOVSCROLL,
                                       0, 0, 0, 0, parent, nullptr, nullptr, nullptr)) {
    static const HFONT font = CreateFontW(-13, 0, 0, 0, 0, 0, 0, 0, DEFAULT_CHARSET, 0, 0, CLEARTYPE_QUALITY,
                                          FIXED_PITCH | FF_MODERN, L"Consolas");
    Last.Text = WithLineEnds(TTextFile::Load(file).Text, L"\r\n");   // an edit window knows no others
    const int tabs = TabSize * 4;                                    // in quarters of a letter
    Send(EM_SETLIMITTEXT);
    Send(WM_SETFONT, WPARAM(font));
    Send(EM_SETTABSTOPS, 1, LPARAM(&tabs));
    Send(EM_SETMARGINS, EC_LEFTMARGIN, 8);
    SetWindowTextW(Window, Last.Text.c_str());
    SetReadOnly(GetFileAttributesW(file.c_str()) & FILE_ATTRIBUTE_READONLY);
}

int TEditor::OffsetOf(TTextPos pos) const {
    LRESULT start = Send(EM_LINEINDEX, pos.Line);
    return start < 0 ? GetWindowTextLengthW(Window) : int(start) + pos.Column;
}

TTextPos TEditor::PosAt(int offset) const {
    int line = int(Send(EM_LINEFROMCHAR, offset));
    return {line, offset - int(Send(EM_LINEINDEX, line))};
}

std::wstring TEditor::Line(int line) const {
    std::wstring text(std::max<size_t>(1, Send(EM_LINELENGTH, OffsetOf({line, 0}))), 0);
    text[0] = wchar_t(text.size());   // how much room there is
    text.resize(Send(EM_GETLINE, line, LPARAM(text.data())));
    return text;
}

std::wstring TEditor::Lines(int first, int last) const {
    std::wstring text;
    for (int line = first; line <= last && line < Send(EM_GETLINECOUNT); line++)
        text += Line(line) + L"\r\n";
    return text;
}

TTextRange TEditor::Selection() const {
    DWORD from = 0, to = 0;
    Send(EM_GETSEL, WPARAM(&from), LPARAM(&to));
    return {PosAt(int(from)), PosAt(int(to))};
}

void TEditor::Select(TTextRange range) {
    Send(EM_SETSEL, OffsetOf(range.Start), OffsetOf(range.End));
    Send(EM_SCROLLCARET);
}

void TEditor::SelectNameAt(TTextPos pos) {
    const auto line = Line(pos.Line);
    const auto [start, name] = WordAt(line, size_t(pos.Column));
    const int from = int(start), to = from + int(name.size());
    if (from <= pos.Column && pos.Column <= to) Select({{pos.Line, from}, {pos.Line, to}});
}

// The caret and the selection stay with the text that they stand in.
void TEditor::Replace(TTextRange range, const std::wstring& text) {
    int from = OffsetOf(range.Start), to = OffsetOf(range.End);
    auto moved = [&](TTextPos pos) {
        int at = OffsetOf(pos);
        if (at < from) return at;
        if (at < to) return from;
        return at - to + from + int(text.size());
    };
    auto [start, end] = Selection();
    int selected[] = {moved(start), moved(end)};
    const auto top = Send(EM_GETFIRSTVISIBLELINE);
    Send(EM_SETSEL, from, to);
    Send(EM_REPLACESEL, TRUE, LPARAM(text.c_str()));
    Send(EM_SETSEL, selected[0], selected[1]);
    Send(EM_LINESCROLL, 0, top - Send(EM_GETFIRSTVISIBLELINE));
}

// An edit window takes seconds for a long text, so what stays the same is left alone.
void TEditor::ReplaceAll(const std::wstring& text) {
    const auto former = Text();
    const auto most = std::min(former.size(), text.size());
    size_t head = 0, tail = 0;
    while (head < most && former[head] == text[head])
        head++;
    if (head && former[head - 1] == L'\r') head--;   // no place is within the end of a line
    while (tail < most - head && former[former.size() - tail - 1] == text[text.size() - tail - 1])
        tail++;
    if (tail && former[former.size() - tail] == L'\n') tail--;
    const TTextRange changed{PosAt(int(head)), PosAt(int(former.size() - tail))};
    Replace(changed, text.substr(head, text.size() - head - tail));
}

void TEditor::Changed() {
    auto text = Text();
    if (text == Last.Text) return;
    MoveBookmarks(Last.Text, text);
    auto before = std::exchange(Last, {text, Selection()});
    if (std::exchange(IsNewStep, false)) Former.push_back(std::move(before));
}

void TEditor::BeginStep() {
    Last.Selection = Selection();
    IsNewStep = true;
}

void TEditor::Undo() {
    if (Former.empty()) return;
    IsNewStep = false;   // this change is none to undo
    const auto state = std::move(Former.back());
    Former.pop_back();
    ReplaceAll(state.Text);
    Select(state.Selection);
}

void TEditor::Save() {
    auto file = TTextFile::Load(File);
    file.Text = WithLineEnds(Text(), file.LineEnd);
    file.Save(File);
}

// Those below the first changed line move by as many lines as the text has grown.
void TEditor::MoveBookmarks(const std::wstring& before, const std::wstring& after) {
    auto same = std::ranges::mismatch(before, after).in1;
    auto first = std::count(before.begin(), same, L'\n');
    auto grown = std::ranges::count(after, L'\n') - std::ranges::count(before, L'\n');
    for (auto& [number, line] : Bookmarks)
        if (line > first || (line == first && (same == before.begin() || same[-1] == L'\n')))
            line = std::max(int(first), int(line + grown));
}

TTextPos TEditor::ToVirtual(TTextPos pos) const {
    auto line = Line(pos.Line);
    int column = 0;
    for (int i = 0; i < pos.Column; i++)
        column += i < int(line.size()) && line[i] == L'\t' ? TabSize - column % TabSize : 1;
    return {pos.Line, column};
}

TTextPos TEditor::FromVirtual(TTextPos pos) const {
    TTextPos real{pos.Line, 0};
    while (ToVirtual({real.Line, real.Column + 1}).Column <= pos.Column)
        real.Column++;
    return real;
}
