#include "ui/Actions.h"
#include "rtl/text/Strings.h"
#include <algorithm>

void TAction::Execute() {
    if (!Enabled) return;
    if (Owner)
        static_cast<TControl*>(Owner)->Happened(OnExecute);
    else
        OnExecute();
}

bool Holds(const TMenu& menu, const TAction& action) {
    return std::any_of(menu.begin(), menu.end(), [&](const TItem& item) {
        return (item.Action == &action && action.Enabled) || Holds(item.Menu, action);
    });
}

wchar_t MnemonicIn(const std::wstring& text) {
    for (size_t i = 0; i + 1 < text.size(); i++) {
        if (text[i] != L'&') continue;
        if (text[++i] != L'&') return wchar_t(towupper(text[i]));   // two of them are one that is shown
    }
    return 0;
}

std::wstring Plain(const std::wstring& text) {
    std::wstring plain;
    for (size_t i = 0; i < text.size(); i++)
        if (text[i] != L'&' || ++i < text.size()) plain += text[i];
    return plain;
}

std::wstring Literal(std::wstring_view text) {
    std::wstring literal;
    for (wchar_t c : text)
        literal.append(c == L'&' ? 2 : 1, c);
    return literal;
}

static const std::pair<TKey, const wchar_t*> KeyNames[] = {
    {kBack, L"BkSp"},   {kTab, L"Tab"},       {kEscape, L"Esc"}, {kEnter, L"Enter"}, {kSpace, L"Space"},
    {kPageUp, L"PgUp"}, {kPageDown, L"PgDn"}, {kEnd, L"End"},    {kHome, L"Home"},   {kLeft, L"Left"},
    {kUp, L"Up"},       {kRight, L"Right"},   {kDown, L"Down"},  {kInsert, L"Ins"},  {kDelete, L"Del"},
    {kPlus, L"="},      {kComma, L","},       {kMinus, L"-"},    {kPeriod, L"."},    {kSlash, L"/"},
    {'/', L"/"},        {'=', L"="}};
static const std::pair<TKey, const wchar_t*> HeldNames[] = {{kShift, L"Shift+"}, {kCtrl, L"Ctrl+"}, {kAlt, L"Alt+"}};

std::wstring KeyText(TKey key) {
    std::wstring text;
    for (auto& [flag, name] : HeldNames)
        if (key & flag) text += name;
    key &= ~(kShift | kCtrl | kAlt);
    for (auto& [named, name] : KeyNames)
        if (key == named) return text + name;
    if (key >= kF1 && key < kF1 + 24) return text + L"F" + std::to_wstring(key - kF1 + 1);
    return key >= '0' && key <= 'Z' ? text + wchar_t(key) : std::wstring();
}

TKey KeyOf(std::wstring_view text) {
    TKey held = 0;
    auto takes = [&](std::wstring_view begin) {
        if (!SameText(text.substr(0, begin.size()), begin)) return false;
        text.remove_prefix(begin.size());
        return true;
    };
    while (std::any_of(std::begin(HeldNames), std::end(HeldNames),
                       [&](auto& name) { return takes(name.second) && (held |= name.first); })) {}
    for (auto& [key, name] : KeyNames)
        if (SameText(text, name)) return held | key;
    if (text.size() == 1) return UpperCase(text[0]) >= '0' && UpperCase(text[0]) <= 'Z' ? held | UpperCase(text[0]) : 0;
    for (TKey key = kF1; key < kF1 + 24; key++)
        if (SameText(text, KeyText(key))) return held | key;
    return 0;
}

THint ParsedHint(std::wstring_view hint, TRect place) {
    size_t end = hint.find(L'|');
    if (!hint.starts_with(L'@')) return {{}, std::wstring(hint), place};
    if (end == hint.npos) return {{}, std::wstring(hint.substr(1)), place};
    return {std::wstring(hint.substr(1, end - 1)), std::wstring(hint.substr(end + 1)), place};
}

THint HintOf(const TAction& action, TRect place) {
    THint hint = ParsedHint(action.Hint, place);
    if (hint.Title.empty()) hint.Title = Plain(action.Text);
    if (action.ShortCut) hint.Title += L" (" + KeyText(action.ShortCut) + L")";
    if (hint.Text.empty()) std::swap(hint.Title, hint.Text);
    return hint;
}
