#include "ui/Hint.h"
#include <algorithm>

THintView::THintView(TControl& owner, const THint& hint) : TPaintedControl(owner) {
    const size_t longest = 50;
    if (!hint.Title.empty()) Lines.push_back({hint.Title, true});
    std::wstring_view rest = hint.Text;
    while (!hint.Covers && rest.size() > longest) {
        size_t blank = rest.rfind(L' ', longest);
        if (blank == rest.npos) break;
        Lines.push_back({std::wstring(rest.substr(0, blank)), false});
        rest.remove_prefix(blank + 1);
    }
    Lines.push_back({std::wstring(rest), false});
}

TNeed THintView::Need() const {
    TNeed need;
    for (auto& [text, bold] : Lines) {
        TSize size = Desktop->Measure(text, {.Bold = bold});
        need = {std::max(need.Width, size.Width), need.Height + size.Height};
    }
    return {need.Width + Gap() * 2, need.Height + Gap()};
}

void THintView::Paint(TCanvas& canvas) const {
    canvas.Frame({0, 0, Area.Width, Area.Height}, Color(TShade::Line), Color(TShade::Window));
    int height = (Area.Height - Gap()) / int(Lines.size()), top = Gap() / 2;
    for (auto& [text, bold] : Lines) {
        canvas.Text({Gap(), top, Area.Width - Gap(), height}, text, {.Bold = bold}, Color(TShade::Text));
        top += height;
    }
}
