#include "ui/views/Hint.h"
#include "rtl/text/Strings.h"
#include <algorithm>

THintView::THintView(TControl& owner, const THint& hint) : TPaintedControl(owner) {
    if (!hint.Title.empty()) Lines.push_back({hint.Title, {.Bold = true}});
    auto lines = hint.Covers ? TLines{hint.Text} : SplitLines(hint.Text + L"\n");
    const size_t longest = lines.size() > 1 ? 80 : 50;   // its writer has cut it to lines himself
    for (std::wstring_view rest : lines) {
        while (!hint.Covers && rest.size() > longest) {
            size_t blank = rest.rfind(L' ', longest);
            if (blank == rest.npos) break;
            Lines.push_back({std::wstring(rest.substr(0, blank)), hint.Font});
            rest.remove_prefix(blank + 1);
        }
        Lines.push_back({std::wstring(rest), hint.Font});
    }
}

TNeed THintView::Need() const {
    TNeed need;
    for (auto& [text, font] : Lines) {
        TSize size = Desktop->Measure(text, font);
        need = {std::max(need.Width, size.Width), need.Height + size.Height};
    }
    return {need.Width + Gap() * 2, need.Height + Gap()};
}

void THintView::Paint(TCanvas& canvas) const {
    canvas.Frame({0, 0, Area.Width, Area.Height}, Color(TShade::Line), Color(TShade::Window));
    int height = (Area.Height - Gap()) / int(Lines.size()), top = Gap() / 2;
    for (auto& [text, font] : Lines) {
        canvas.Text({Gap(), top, Area.Width - Gap(), height}, text, font, Color(TShade::Text));
        top += height;
    }
}
