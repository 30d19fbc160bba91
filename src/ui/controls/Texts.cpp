#include "ui/controls/Texts.h"
#include "ui/Form.h"
#include "ui/ShortCuts.h"
#include "ui/views/Painted.h"
#include <algorithm>

void TTextControl::Type(std::wstring text, TSelection selection) {
    Typing = true;
    Text = std::move(text);
    Selection = selection;
    Typing = false;
    Modified = true;
    OnTyped();
    Happened(OnChange);
}

void TTextControl::Changed(TAspect aspect) {
    if (aspect == TAspect::Text && !Typing) Modified = false;
    TControl::Changed(aspect);
}

std::wstring TTextControl::SelectedText() const {
    auto [start, end] = *Selection;
    return Text->substr(std::min(size_t(start), Text->size()), size_t(end - start));
}

std::wstring TTextControl::Typed() const {
    const TEditText now{Text, size_t(Selection->Start), size_t(Selection->End)};
    return now == Completed ? Text->substr(0, now.SelStart) : *Text;
}

void TTextControl::Insert(const std::wstring& text) {
    auto [start, end] = *Selection;
    std::wstring changed = Text;
    start = std::min(start, int(changed.size()));
    changed.replace(size_t(start), size_t(end - start), text);
    int caret = start + int(text.size());
    Type(std::move(changed), {caret, caret});
}

void TTextControl::CutToClipboard() {
    CopyToClipboard();
    Insert({});
}

void TTextControl::PasteFromClipboard() {
    if (auto text = Clipboard().Text()) Insert(Pasted(*text));
}

void TTextControl::Undo() {
    if (Window) Window->Undo();
}

std::optional<TEditText> TTextControl::Complete(const TEditText& text, wchar_t typed) const {
    return Completions ? CompleteTyped(text, typed, *Completions, CaseSensitive) : std::nullopt;
}

bool TTextControl::Char(wchar_t typed) {
    if (!Types()) return false;
    auto completed = Complete({Text, size_t(Selection->Start), size_t(Selection->End)}, typed);
    if (!completed) return false;
    Completed = *completed;
    Type(completed->Text, {int(completed->SelStart), int(completed->SelEnd)});
    return true;
}

bool TTextControl::Key(TKey key) {
    auto [start, end] = *Selection;
    if (!Completions || (key != (kAlt | kLeft) && key != (kAlt | kRight))) return false;
    if (key == (kAlt | kRight))
        start = int(NextWordStart(Text, size_t(start)));
    else
        start = int(FormerWordStart(Text, size_t(start)));
    if (start == Selection->Start) return false;
    if (Typed() != *Text) Completed.SelStart = size_t(start);
    Selection = {start, std::max(start, end)};
    return true;
}

bool TTextControl::Keeps(TKey key) const {
    static const TKey editing[] = {kBack, kDelete, kInsert, kHome, kEnd, kLeft, kRight, kCtrl | kLeft, kCtrl | kRight};
    static const TKey commands[] = {kCtrl | 'A', kCtrl | 'C', kCtrl | 'V', kCtrl | 'X', kCtrl | 'Z'};   // without Shift
    return !(key & kAlt) && (std::count(std::begin(editing), std::end(editing), key & ~kShift) ||
                             std::count(std::begin(commands), std::end(commands), key));
}

TRect TEdit::Inside() const {
    const int border = 2, width = Layout.Need().Width;
    return {Bounds->Width - width - 2 * border, 0, width, Bounds->Height - 2 * border};
}
TNeed TEdit::Need() const { return {Chars * Desktop->Measure(L"x", Font).Width, FieldHeight(), Grows}; }

TNeed TMemo::Need() const {
    TSize unit = Desktop->Measure(L"x", Font);
    return {Chars * unit.Width, Lines * unit.Height + Gap(), true, true};
}
TTextPos TEdit::CaretPos() const {
    auto before = std::wstring_view(*Text).substr(0, size_t(Selection->End));
    size_t lineStart = before.rfind(L'\n') + 1;   // 0: the first line
    return {int(std::count(before.begin(), before.end(), L'\n')), int(before.size() - lineStart)};
}

void TEdit::SetCaretPos(TTextPos at) {
    size_t lineStart = 0;
    for (int line = 0; line < at.Line; line++) {
        size_t end = Text->find(L'\n', lineStart);
        if (end == Text->npos) break;
        lineStart = end + 1;
    }
    size_t lineEnd = std::min(Text->find(L'\r', lineStart), Text->size());
    int caret = std::min(int(lineStart) + at.Column, int(lineEnd));
    Selection = {caret, caret};
}

bool TMemo::Keeps(TKey key) const {
    static const TKey moving[] = {kUp, kDown, kPageUp, kPageDown, kCtrl | kHome, kCtrl | kEnd};
    const bool writes = key == kEnter || (key == kTab && WantTabs);
    return TEdit::Keeps(key) || std::count(std::begin(moving), std::end(moving), key & ~kShift) ||
           (writes && !ReadOnly) || key == (kCtrl | kEnter);
}

// The two arrows in the end of a spin edit.
class TSpinEdit::TArrows : public TPaintedControl {
public:
    explicit TArrows(TSpinEdit& edit) : TPaintedControl(edit), Edit(edit) {}
    TNeed Need() const override { return {Desktop->Scaled(15), 0, false, true}; }
    void Paint(TCanvas& canvas) const override {
        for (bool up : {true, false}) {
            TRect r{0, up ? 0 : Area.Height / 2, Area.Width, Area.Height / 2};
            canvas.Frame(r, Color(TShade::Line), Color(TShade::Face));
            canvas.Arrow(r, up, Color(Edit.Usable() ? TShade::Text : TShade::Grey));
        }
    }
    void Press(TPoint p, TKey) override {
        Edit.SetFocus();
        Edit.Step(p.Y < Area.Height / 2 ? 1 : -1);
        PressedAt = Clock().Ticks();
    }
    void Move(TPoint p, bool pressed) override {   // goes on while it is held
        const std::chrono::milliseconds delay{400};
        if (pressed && Clock().Ticks() - PressedAt > delay) Edit.Step(p.Y < Area.Height / 2 ? 1 : -1);
    }

private:
    TSpinEdit& Edit;
    std::chrono::milliseconds PressedAt{};
};

TSpinEdit::TSpinEdit(TControl& owner, std::wstring label, int min, int max, int value)
    : TEdit(owner, std::move(label)), Min(min), Max(max), Arrows(std::make_unique<TArrows>(*this)) {
    Chars = 10;
    Grows = false;
    Layout = Row(*Arrows);
    SetValue(value);
}
TSpinEdit::~TSpinEdit() = default;

int TSpinEdit::Value() const { return std::clamp(int(wcstol(Text->c_str(), nullptr, 10)), Min, Max); }
void TSpinEdit::SetValue(int value) { Text = std::to_wstring(std::clamp(value, Min, Max)); }
void TSpinEdit::Step(int by) {
    if (ReadOnly || !Usable()) return;
    Type(std::to_wstring(std::clamp(Value() + by * Increment, Min, Max)));
    SelectAll();
}
bool TSpinEdit::Key(TKey key) {
    if (key != kUp && key != kDown) return TEdit::Key(key);
    Step(key == kUp ? 1 : -1);
    return true;
}

static const wchar_t NoKey[] = L"None";
THotKeyEdit::THotKeyEdit(TControl& owner, std::wstring label) : TEdit(owner, std::move(label)) {
    Text = NoKey;
    Chars = 20;
    ReadOnly = true;
}
void THotKeyEdit::SetHotKey(TKey key) {
    Pressed = key;
    Text = key ? KeyText(key) : NoKey;
}

bool THotKeyEdit::Key(TKey key) {
    static const TKey leaving[] = {kTab, kShift | kTab, kEnter, kEscape};
    if (std::count(std::begin(leaving), std::end(leaving), key)) return false;
    const bool clears = key == kSpace || (Pressed && (key == kBack || key == kDelete));
    if (!clears && (TypesCharacter(key) || KeyText(key).empty())) return false;
    SetHotKey(clears ? 0 : key);
    Happened(OnChange);
    return true;
}
