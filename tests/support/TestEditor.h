/*
 * Keeps a text in memory as an editor would, with caret, selection, clipboard, bookmarks and one
 * level of undo. Rows holds the text, and Lines is the engine's copy during a session.
 * DeleteLines, InsertLines, InsertText and ReplaceCode change both, and EndUpdate compares them,
 * so a copy that has drifted from the text is noticed. EnsureModuleCurrent has to come before
 * BeginUpdate, which refuses a text that has changed since the last parse. Marks in a text set
 * caret and selection, and MarkedText writes them back for comparison.
 */
#pragma once
#include "engine/text/EditorInterface.h"
#include "engine/text/EditSynchronizer.h"
#include "rtl/text/TextFile.h"
#include <stdexcept>

// The host's editor with one open module, in memory: what the engine does to it, the host's buffer would show.
// In marked texts "¦" is the caret and "«…»" a selection.
class TTestEditor : public TEditorInterface, public TEditSynchronizer {
public:
    explicit TTestEditor(std::wstring markedText = {}, std::wstring fileName = L"Test.pas");

    // What a test sees and does.
    std::wstring Text() const;
    std::wstring MarkedText() const;
    void UserSets(std::wstring markedText);   // as if typed: the model is out of date, and there is nothing to undo
    std::function<void()> OnParse;            // the model of the text is wanted
    std::function<void(const char* call)>
        OnCall;           // before each call that reaches the host; what it throws, the host failed with
    bool InStep = true;   // no: the host refuses to edit
    int TabWidth = 4;
    std::optional<TEditorInterfaceOptions> Options;
    std::optional<TTextPos> Caret = TTextPos{};
    std::optional<TTextRange> Selection;
    int TopLine = 0;
    std::wstring Clipboard;
    std::vector<std::pair<int, TTextPos>> Bookmarks;
    int Parses = 0;

    std::wstring GetModuleFileName() override { return FileName; }
    std::wstring GetModuleCode() override { return Text(); }
    std::wstring GetCodeLines(int first, int last) override;
    bool GetEditorOptions(TSourceLanguageKind, TEditorInterfaceOptions&) override;
    std::optional<TTextPos> GetCursorPos() override;
    std::optional<TTextPos> GetVirtualCursorPos() override;
    void SetCursorPos(TTextPos) override;
    void SetVirtualCursorPos(TTextPos pos) override { SetCursorPos(FromVirtual(pos)); }
    std::optional<TTextRange> GetSelRect() override;
    std::optional<TTextRange> GetVirtualSelRect() override;
    bool SetSelRect(TTextRange) override;
    bool SetVirtualSelRect(TTextRange range) override {
        return SetSelRect({FromVirtual(range.Start), FromVirtual(range.End)});
    }
    std::wstring GetSelText() override;
    void SelectLines(int first, int last) override;
    void SetScrollPos(int topLine, TTextPos caret) override;
    void CopySelection() override;
    void CutSelection() override;
    void PasteSelection() override;
    void DropBookmark(TTextPos pos, int id) override { Bookmarks.emplace_back(id, pos); }

    bool EnsureModuleCurrent() override;
    const TLines& BeginUpdate(TEditMode) override;
    void EndUpdate() override;
    void CancelUpdate() override;
    void RevertUpdate() override;
    bool IsUpdating() const override { return Nesting > 0; }
    const TLines& GetLines() const override { return Lines; }
    void DeleteLines(int line, int count) override;
    void InsertLines(int line, const TLines& source) override;
    void InsertText(int line, int column, const std::wstring& text) override;
    void ReplaceCode(const std::wstring& text) override;
    bool CanUndo() const override { return Undo.has_value(); }
    void ClearUndo() override { Undo.reset(); }
    void UndoLast() override;

private:
    struct TState {
        std::wstring Text;
        std::optional<TTextPos> Caret;
        std::optional<TTextRange> Selection;
    };
    void Call(const char* name) const {
        if (OnCall) OnCall(name);
    }
    void CallForChange(const char* name);
    void SetText(std::wstring_view);
    void Restore(const TState&);
    void Replace(TTextRange, const std::wstring&);
    template <class F> void MovePlaces(F move);
    std::wstring Row(int line) const;   // without its end
    TTextPos ToVirtual(TTextPos) const;
    TTextPos FromVirtual(TTextPos) const;

    std::wstring FileName;
    std::vector<std::wstring> Rows;   // each with its line end, which the last one may lack
    TLines Lines;                     // the engine's copy during a session
    TEditMode Mode = emChange;
    int Nesting = 0;
    bool IsParsed = false;
    std::wstring LineEnd;         // of the text, for lines that are added
    bool EndsWithBreak = true;    // the text, when it was set: then lines that are added at its end have one, too
    TState Start;                 // of the session
    std::optional<TState> Undo;   // one level
};

namespace test_editor {
inline size_t LineEndLength(const std::wstring& row) {
    return row.ends_with(L"\r\n") ? 2 : row.ends_with(L'\n') || row.ends_with(L'\r');
}

inline std::vector<std::wstring> SplitRows(std::wstring_view text) {
    std::vector<std::wstring> rows;
    while (!text.empty()) {
        size_t end = std::min(text.size(), text.find_first_of(L"\r\n"));
        // Takes the line end into the row, and the minimum keeps a last row without one in bounds.
        // In "ab\r\nc" end goes from 2 to 4; for the remaining "c" it goes from 1 to 2 and back to
        // 1.
        end = std::min(text.size(), end + (text.substr(end).starts_with(L"\r\n") ? 2 : 1));
        rows.emplace_back(text.substr(0, end));
        text.remove_prefix(end);
    }
    return rows;
}
}

inline TTestEditor::TTestEditor(std::wstring markedText, std::wstring fileName) : FileName(std::move(fileName)) {
    UserSets(std::move(markedText));
}

inline std::wstring TTestEditor::Text() const {
    std::wstring text;
    for (auto& row : Rows)
        text += row;
    return text;
}

inline std::wstring TTestEditor::MarkedText() const {
    auto rows = Rows;
    auto mark = [&](TTextPos pos, const wchar_t* mark) {
        // A caret may stand below the last row. Empty rows are then added to the copy, and the
        // text itself stays as it is.
        if (pos.Line >= int(rows.size())) rows.resize(pos.Line + 1);
        auto& row = rows[pos.Line];
        row.insert(std::min<size_t>(pos.Column, row.size() - test_editor::LineEndLength(row)), mark);
    };
    if (Selection) {
        // The end goes in first: a mark put at the start would push the end along if both are on
        // one line.
        mark(Selection->End, L"»");
        mark(Selection->Start, L"«");
    } else if (Caret)
        mark(*Caret, L"¦");
    std::wstring text;
    for (auto& row : rows)
        text += row;
    return text;
}

inline void TTestEditor::UserSets(std::wstring text) {
    auto take = [&](wchar_t mark) -> std::optional<TTextPos> {
        size_t at = text.find(mark);
        if (at == text.npos) return {};
        // The mark goes before its position is worked out, so the next one is counted in a text
        // without it: "«b»" gives columns 0 and 1.
        text.erase(at, 1);
        // In "a\nb¦" the mark is at 3 and the break at 1, so the line starts at 2 and the column
        // is 1. A mark at 0 needs its own case, since the search would look at the character
        // behind it.
        size_t lineStart = text.find_last_of(L'\n', at ? at - 1 : 0);
        lineStart = at && lineStart != text.npos ? lineStart + 1 : 0;
        return TTextPos{int(std::count(text.begin(), text.begin() + at, L'\n')), int(at - lineStart)};
    };
    // Without marks the selection goes, but the caret stays where it was.
    Selection.reset();
    if (auto start = take(L'«')) {
        // A « must have its », because the second result is used without a test.
        Selection = TTextRange{*start, *take(L'»')};
        Caret = Selection->End;
    } else if (auto caret = take(L'¦'))
        Caret = caret;
    SetText(text);
    IsParsed = false;
    ClearUndo();
}

inline void TTestEditor::SetText(std::wstring_view text) {
    Rows = test_editor::SplitRows(text);
    LineEnd = LineEndOf(text);
    // An empty text counts as ending with a break, so lines added to it get one, too.
    EndsWithBreak = Rows.empty() || test_editor::LineEndLength(Rows.back());
}

// The changing methods call this before they touch the text. If OnCall throws or the session only
// reads, text and IsParsed are still as they were.
inline void TTestEditor::CallForChange(const char* name) {
    Call(name);
    if (Nesting && Mode == emReadOnly) throw std::logic_error("a session that only reads must not change the text");
    IsParsed = false;
}

inline std::wstring TTestEditor::Row(int line) const {
    if (line < 0 || line >= int(Rows.size())) return {};
    return Rows[line].substr(0, Rows[line].size() - test_editor::LineEndLength(Rows[line]));
}

inline TTextPos TTestEditor::ToVirtual(TTextPos pos) const {
    auto row = Row(pos.Line);
    int column = 0;
    // A tab goes on to the next multiple of TabWidth, and columns behind the end count 1 each.
    // With width 4, plain column 3 in "ab\tc" runs through 1 and 2 to 4.
    for (int i = 0; i < pos.Column; i++)
        column += i < int(row.size()) && row[i] == L'\t' ? TabWidth - column % TabWidth : 1;
    return {pos.Line, column};
}

inline TTextPos TTestEditor::FromVirtual(TTextPos pos) const {
    TTextPos plain{pos.Line, 0};
    // A place inside a tab goes to the column behind it: in "\tx" with width 4, virtual 2 becomes
    // plain 1. The loop ends, since each further column adds at least 1.
    while (ToVirtual(plain).Column < pos.Column)
        plain.Column++;
    return plain;
}

inline std::wstring TTestEditor::GetCodeLines(int first, int last) {
    Call("GetCodeLines");
    std::wstring text;
    // Both ends are included and cut to the text. The lines end in \r\n here whatever the text
    // has, even the last one.
    for (int i = std::max(first, 0); i <= last && i < int(Rows.size()); i++)
        text += Row(i) + L"\r\n";
    return text;
}

inline bool TTestEditor::GetEditorOptions(TSourceLanguageKind, TEditorInterfaceOptions& options) {
    Call("GetEditorOptions");
    if (Options) options = *Options;
    return Options.has_value();
}

inline std::optional<TTextPos> TTestEditor::GetCursorPos() {
    Call("GetCursorPos");
    return Caret;
}

inline std::optional<TTextPos> TTestEditor::GetVirtualCursorPos() {
    auto caret = GetCursorPos();
    return caret ? ToVirtual(*caret) : caret;
}

inline void TTestEditor::SetCursorPos(TTextPos pos) {
    Call("SetCursorPos");
    Caret = pos;
    Selection.reset();
}

inline std::optional<TTextRange> TTestEditor::GetSelRect() {
    Call("GetSelRect");
    return Selection;
}

inline std::optional<TTextRange> TTestEditor::GetVirtualSelRect() {
    auto range = GetSelRect();
    return range ? TTextRange{ToVirtual(range->Start), ToVirtual(range->End)} : range;
}

inline bool TTestEditor::SetSelRect(TTextRange range) {
    Call("SetSelRect");
    if (range.End < range.Start) std::swap(range.Start, range.End);
    Selection = range;
    Caret = range.End;
    if (range.IsEmpty()) Selection.reset();
    return true;
}

inline std::wstring TTestEditor::GetSelText() {
    Call("GetSelText");
    if (Selection) {
        std::wstring text;
        for (int i = Selection->Start.Line; i <= Selection->End.Line && i < int(Rows.size()); i++) {
            // The end is cut off before the start, because both columns count from the beginning
            // of the row: 1 to 4 of "abcdef" gives "abcd", then "bcd". Rows before the last keep
            // their line ends.
            auto row = i == Selection->End.Line ? Row(i).substr(0, Selection->End.Column) : Rows[i];
            text += i == Selection->Start.Line ? row.substr(std::min<size_t>(row.size(), Selection->Start.Column))
                                               : row;
        }
        return text;
    }
    if (!Caret) return {};
    auto row = Row(Caret->Line);   // the identifier at the caret, or the one before it
    auto isPart = [](wchar_t c) {
        return c == L'_' || (c >= L'0' && c <= L'9') || ((c | 32) >= L'a' && (c | 32) <= L'z') || c >= 0xC0;
    };
    size_t end = std::min<size_t>(row.size(), Caret->Column);
    // If the caret isn't on an identifier, end goes back to the one before: in "foo  (" from 5 to
    // 3, and "foo" comes out. From inside a word the loops below widen to both sides.
    if (end == row.size() || !isPart(row[end]))
        while (end && !isPart(row[end - 1]))
            end--;
    size_t start = end;
    while (start && isPart(row[start - 1]))
        start--;
    while (end < row.size() && isPart(row[end]))
        end++;
    return row.substr(start, end - start);
}

inline void TTestEditor::SelectLines(int first, int last) { SetSelRect({{first, 0}, {last, int(Row(last).size())}}); }

inline void TTestEditor::SetScrollPos(int topLine, TTextPos caret) {
    SetCursorPos(caret);
    TopLine = topLine;
}

inline void TTestEditor::CopySelection() {
    Call("CopySelection");
    // Tested because GetSelText without a selection would give the identifier at the caret.
    if (Selection) Clipboard = GetSelText();
}

inline void TTestEditor::CutSelection() {
    CopySelection();
    if (Selection) Replace(*Selection, L"");
}

inline void TTestEditor::PasteSelection() {
    Call("PasteSelection");
    Replace(Selection ? *Selection : TTextRange{*Caret, *Caret}, Clipboard);
}

inline void TTestEditor::Replace(TTextRange range, const std::wstring& text) {
    auto offset = [&](TTextPos pos) {
        size_t at = 0;
        for (int i = 0; i < pos.Line && i < int(Rows.size()); i++)
            at += Rows[i].size();
        // The column is cut to the row without its line end, so a place behind the end stays on
        // its line.
        return at + std::min<size_t>(pos.Column, Row(pos.Line).size());
    };
    size_t from = offset(range.Start), to = offset(range.End);
    auto all = Text();
    all.replace(from, to - from, text);
    // Lets UserSets put the caret behind the new text: XY in place of the b in "abc" gives
    // "aXY¦c". Marks that are in the text already would be read as well.
    all.insert(from + text.size(), L"¦");
    UserSets(all);
}

inline bool TTestEditor::EnsureModuleCurrent() {
    Call("EnsureModuleCurrent");
    if (!IsParsed && !Nesting) {   // a command goes on with the model that it has
        // Set before OnParse runs, so a call from there doesn't parse again.
        IsParsed = true;
        Parses++;
        if (OnParse) OnParse();
    }
    return true;
}

inline const TLines& TTestEditor::BeginUpdate(TEditMode mode) {
    if (Nesting) {
        // An inner session just counts; mode, undo and start state stay those of the outermost.
        Nesting++;
        return Lines;
    }
    ClearUndo();
    Call("BeginUpdate");
    // Comes before the state is set up, so a refusal leaves no session open. The former undo is
    // gone by then.
    if (!InStep || !IsParsed) throw EAbort();
    Lines = SplitLines(Text());
    Start = {Text(), Caret, Selection};
    if (mode != emReadOnly) Undo = Start;
    Mode = mode;
    Nesting = 1;
    return Lines;
}

inline void TTestEditor::EndUpdate() {
    // An end without a beginning does nothing, and an inner end just counts down.
    if (!Nesting || --Nesting) return;
    if (Lines != SplitLines(Text())) throw std::logic_error("the engine's copy of the text is not what the host has");
    Lines.clear();
    // Nesting is 0 by now, so a text that the session has changed is parsed here.
    EnsureModuleCurrent();
}

inline void TTestEditor::CancelUpdate() {
    // Closes all levels at once and skips the comparison; the changes in Rows and the undo state
    // stay.
    Nesting = 0;
    Lines.clear();
}

inline void TTestEditor::RevertUpdate() {
    if (!Nesting) return;
    // The session stays open, and ReplaceCode brings Lines back as well. If the text is the same,
    // caret and selection are left where they are.
    if (Text() != Start.Text) Restore(Start);
    ClearUndo();
}

inline void TTestEditor::Restore(const TState& state) {
    ReplaceCode(state.Text);
    if (state.Selection)
        SetSelRect(*state.Selection);
    else if (state.Caret)
        SetCursorPos(*state.Caret);
}

inline void TTestEditor::UndoLast() {
    if (Nesting || !Undo) throw EAbort();
    // Undo is emptied before the text is restored, so a second call aborts.
    Restore(*std::exchange(Undo, {}));
}

template <class F> void TTestEditor::MovePlaces(F move) {
    if (Caret) move(*Caret);
    if (Selection) move(Selection->Start), move(Selection->End);
}

inline void TTestEditor::DeleteLines(int line, int count) {
    CallForChange("DeleteLines");
    if (line < 0 || line >= int(Rows.size()) || count <= 0) throw std::logic_error("no such lines");
    int end = std::min(line + count, int(Rows.size()));
    Rows.erase(Rows.begin() + line, Rows.begin() + end);
    MovePlaces([=](TTextPos& pos) {
        if (pos.Line >= end)
            pos.Line -= end - line;
        else if (pos.Line >= line)
            pos = {line, 0};
    });
    DeleteLinesOf(Lines, line, count);
}

inline void TTestEditor::InsertLines(int line, const TLines& source) {
    CallForChange("InsertLines");
    if (line < 0 || line > int(Rows.size())) throw std::logic_error("no such line");
    std::vector<std::wstring> rows;
    for (auto& text : source)
        rows.push_back(text + LineEnd);
    bool isLast = line == int(Rows.size()) && !rows.empty();
    // A last row without a break gets one, or the new line would run on in it. With \r\n as
    // LineEnd, adding b after "a" gives the rows "a\r\n" and "b".
    if (isLast && line && !test_editor::LineEndLength(Rows.back())) Rows.back() += LineEnd;
    if (isLast && !EndsWithBreak) rows.back() = source.back();   // a text without a last line break stays one
    Rows.insert(Rows.begin() + line, rows.begin(), rows.end());
    MovePlaces([&](TTextPos& pos) {
        // A place on the line itself moves down too, as the new lines go above it.
        if (pos.Line >= line) pos.Line += int(source.size());
    });
    InsertLinesInto(Lines, line, source);
}

inline void TTestEditor::InsertText(int line, int column, const std::wstring& text) {
    CallForChange("InsertText");
    auto& row = Rows.at(line);
    // A column behind the end is cut to the end of the row, before its line end. Caret and
    // selection don't move.
    row.insert(std::min<size_t>(column, Row(line).size()), text);
    InsertTextInto(Lines, line, column, text);
}

inline void TTestEditor::ReplaceCode(const std::wstring& text) {
    CallForChange("ReplaceCode");
    SetText(text);
    // A session's copy has to follow, or EndUpdate would throw.
    if (Nesting) Lines = SplitLines(text);
}
