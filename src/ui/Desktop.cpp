#include "ui/Forms.h"
#include <algorithm>

static TDesktop NoWindows;
TDesktop* Desktop = &NoWindows;

TSize TDesktop::Measure(const std::wstring& text, const TFont&) const {
    int widest = 0, lines = 0;
    for (auto& line : SplitLines(text + L"\n"))
        widest = std::max(widest, int(Plain(line).size())), lines++;
    return {Scaled(widest * 6), Scaled(std::max(lines, 1) * 13)};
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
    int exact = Scaled(16);
    return exact < 20 ? 16 : exact < 24 ? 20 : exact < 32 ? 24 : 32;
}

TAction* TDesktop::ChooseIn(const TMenu& menu) {
    auto* chosen = std::exchange(Chosen, nullptr);
    return chosen && Holds(menu, *chosen) ? chosen : nullptr;
}
