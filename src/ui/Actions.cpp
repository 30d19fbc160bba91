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

size_t MnemonicAt(std::wstring_view text) {
    for (size_t i = 0; i + 1 < text.size(); i++) {
        if (text[i] != L'&') continue;
        i++;
        if (text[i] != L'&') return i;   // two of them are one that is shown
    }
    return text.npos;
}

wchar_t MnemonicIn(const std::wstring& text) {
    size_t at = MnemonicAt(text);
    return at == text.npos ? 0 : wchar_t(towupper(text[at]));
}

std::wstring Plain(const std::wstring& text) {
    std::wstring plain;
    for (size_t i = 0; i < text.size(); i++) {
        if (text[i] == L'&') i++;
        if (i < text.size()) plain += text[i];
    }
    return plain;
}

std::wstring Literal(std::wstring_view text) {
    std::wstring literal;
    for (wchar_t c : text)
        literal.append(c == L'&' ? 2 : 1, c);
    return literal;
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
