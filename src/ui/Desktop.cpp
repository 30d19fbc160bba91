#include "ui/Form.h"
#include <algorithm>

static TDesktop NoWindows;
TDesktop* Desktop = &NoWindows;

TSize TDesktop::Measure(const std::wstring& text, const TFont&) const {
    int widest = 0;
    auto lines = SplitLines(text + L"\n");
    for (auto& line : lines)
        widest = std::max(widest, int(Plain(line).size()));
    return {Scaled(widest * 6), Scaled(std::max(int(lines.size()), 1) * 13)};
}

int TDesktop::WrappedHeight(const std::wstring& text, const TFont& font, int width) const {
    TSize size = Measure(text, font);
    return size.Height * (size.Width / std::max(1, width - size.Height) + 1);
}

void TDesktop::Run(TForm& form) {
    User(form);
    if (!form.ModalResult) throw std::logic_error("nobody closes the form");
}

TColor TDesktop::Color(TShade shade) const {
    static const TColor colors[] = {0xFFFFFF, 0x000000, 0xF0F0F0, 0xA0A0A0, 0x6D6D6D,
                                    0x316AC5, 0xFFFFFF, 0x0066CC, 0xFFFFE1};
    return colors[int(shade)];
}

int TDesktop::PictureSize() const {
    int size = 32;
    for (int smaller : {24, 20, 16})
        if (Scaled(16) < size) size = smaller;
    return size;
}

// On the American keyboard.
wchar_t TDesktop::CharOf(TKey key) const {
    static constexpr std::pair<TKey, std::wstring_view> rows[] = {{186, L";=,-./`"}, {219, L"[\\]'"}};
    for (auto& [first, chars] : rows)
        if (key >= first && key < first + int(chars.size())) return chars[size_t(key - first)];
    return 0;
}

TAction* TDesktop::ChooseIn(const TMenu& menu) {
    auto* chosen = std::exchange(Chosen, nullptr);
    return chosen && Holds(menu, *chosen) ? chosen : nullptr;
}
