#include "ui/Forms.h"
#include <algorithm>

TColor Mix(TColor a, TColor b, int percent) {
    TColor mixed = 0;
    for (int shift : {16, 8, 0}) mixed |= ((a >> shift & 255) * percent + (b >> shift & 255) * (100 - percent)) / 100 << shift;
    return mixed;
}

void TCanvas::Frame(TRect r, TColor border, TColor inside) {
    Fill(r, border);
    Fill({r.Left + 1, r.Top + 1, r.Width - 2, r.Height - 2}, inside);
}

void TCanvas::PictureIn(TRect r, TPicture picture, bool enabled) {
    int size = Desktop->PictureSize();
    Picture({r.Left + (r.Width - size) / 2, r.Top + (r.Height - size) / 2}, picture, enabled);
}

bool Holds(const TMenu& menu, const TAction& action) {
    return std::any_of(menu.begin(), menu.end(),
                       [&](const TItem& item) { return (item.Action == &action && action.Enabled) || Holds(item.Menu, action); });
}

std::wstring Plain(const std::wstring& text) {
    std::wstring plain = text;
    std::erase(plain, L'&');
    return plain;
}

std::wstring KeyText(TKey key) {
    static const std::pair<TKey, const wchar_t*> names[] = {{kDelete, L"Del"},
                                                            {kEnter, L"Enter"},
                                                            {kSpace, L"Space"},
                                                            {kEscape, L"Esc"},
                                                            {kTab, L"Tab"}};
    std::wstring text;
    for (auto [flag, name] : {std::pair{kCtrl, L"Ctrl+"}, {kAlt, L"Alt+"}, {kShift, L"Shift+"}})
        if (key & flag) text += name;
    key &= 0xFFF;
    for (auto [named, name] : names)
        if (key == named) return text + name;
    return key >= kF2 - 1 ? text + L"F" + std::to_wstring(key - kF2 + 2) : text + wchar_t(key);
}

THint HintOf(const TAction& action, TRect place) {
    THint hint{Plain(action.Text), action.Hint, place};
    if (size_t end = action.Hint.find(L'|'); action.Hint.starts_with(L'@') && end != std::wstring::npos)
        hint = {action.Hint.substr(1, end - 1), action.Hint.substr(end + 1), place};
    if (action.ShortCut) hint.Title += L" (" + KeyText(action.ShortCut) + L")";
    if (hint.Text.empty()) std::swap(hint.Title, hint.Text);
    return hint;
}

void TPaintedControl::Changed(TAspect aspect) {
    if (aspect == TAspect::Bounds) Area = {Bounds->Width, Bounds->Height};
    TControl::Changed(aspect);
}

void TPaintedControl::Popup(TPoint at, const TMenu& menu) {
    if (menu.empty()) return;
    for (auto* control : Form().All()) control->Update();
    if (auto* action = Desktop->Popup(*this, at, menu)) action->Execute();
}
