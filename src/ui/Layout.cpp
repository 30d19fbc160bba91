#include "ui/controls/Buttons.h"
#include "ui/controls/Groups.h"
#include "ui/controls/Labels.h"
#include "ui/controls/Splitter.h"
#include <algorithm>

int Gap() { return Desktop->Measure(L"X", {}).Height / 2; }

int FieldHeight() { return Desktop->Measure(L"X", {}).Height + 8; }   // the system puts the text at its top
int LineHeight() { return Desktop->Measure(L"X", {}).Height * 7 / 4; }

void TBox::AddBesideLast(TBox cell) {
    TBox& last = Cells.back();
    last = Row(last, Space, cell);
}

bool TBox::IsShown() const {
    if (Control) return Control->Visible;
    return Cells.empty() || std::any_of(Cells.begin(), Cells.end(), [](const TBox& cell) { return cell.IsShown(); });
}
std::vector<const TBox*> TBox::Shown() const {
    std::vector<const TBox*> shown;
    for (auto& cell : Cells)
        if (cell.IsShown()) shown.push_back(&cell);
    return shown;
}

int TBox::Label() const {
    if (Control) return Control->Label ? Control->Label->Need().Width + Gap() : 0;
    auto cells = Shown();
    return Across && !cells.empty() ? cells[0]->Label() : 0;
}

// The label width for each shown cell: in a column all labels are as wide as the widest,
// in a row only the first one takes part in that.
std::vector<int> TBox::Labels(int label) const {
    std::vector<int> widths;
    for (auto* cell : Shown())
        widths.push_back(cell->Label());
    if (!Across)
        for (int width : widths)
            label = std::max(label, width);
    for (int& width : widths) {
        if (width) width = std::max(width, label);
        if (Across) label = 0;
    }
    return widths;
}

void TBox::Fit(int width) const {
    if (Control) return Control->Fit(width - Label());
    if (Across && Cells.size() > 1) return;
    for (auto& cell : Cells)
        cell.Fit(width);
}

TNeed TBox::Need(int label) const {
    if (Control) {
        TNeed need = Control->Need();
        need.Width += std::max(label, Label());
        return need;
    }
    auto cells = Shown();
    if (cells.empty()) return {0, 0, true, false};
    auto along = Across ? &TNeed::Width : &TNeed::Height, cross = Across ? &TNeed::Height : &TNeed::Width;
    auto labels = Labels(label);
    TNeed all;
    all.*along = Gap() * int(cells.size() - 1);
    for (size_t i = 0; i < cells.size(); i++) {
        TNeed need = cells[i]->Need(labels[i]);
        all.*along += need.*along;
        all.*cross = std::max(all.*cross, need.*cross);
        all.GrowsX |= need.GrowsX;
        all.GrowsY |= need.GrowsY;
    }
    return all;
}

void TBox::Arrange(TRect room, int label, int least) const {
    if (Control) return ArrangeControl(room, label, least);
    Fit(room.Width);
    auto need = Across ? &TNeed::Width : &TNeed::Height;
    auto grows = Across ? &TNeed::GrowsX : &TNeed::GrowsY;
    auto size = Across ? &TRect::Width : &TRect::Height, start = Across ? &TRect::Left : &TRect::Top;
    auto cells = Shown();
    auto labels = Labels(label);
    int spare = room.*size - Gap() * int(cells.size() - 1), growing = 0;
    std::vector<TNeed> needed;
    for (size_t i = 0; i < cells.size(); i++) {
        needed.push_back(cells[i]->Need(labels[i]));
        spare -= needed[i].*need;
        if (needed[i].*grows) growing++;
    }
    std::vector<int> needs, sizes;
    for (auto& cell : needed) {
        needs.push_back(cell.*need);
        sizes.push_back(cell.*need);
        if (!(cell.*grows)) continue;
        int extra = spare / growing;
        sizes.back() += extra;
        spare -= extra;
        growing--;
    }
    for (size_t i = 1; i + 1 < cells.size(); i++)
        if (auto* splitter = dynamic_cast<TSplitter*>(cells[i]->Control))
            splitter->Share(sizes[i - 1], sizes[i + 1], needs[i - 1], needs[i + 1]);
    int buttons = Across ? 0 : WidestButton(cells);
    for (size_t i = 0; i < cells.size(); i++) {
        TRect part = room;
        part.*size = sizes[i];
        cells[i]->Arrange(part, labels[i], IsButton(*cells[i]) ? buttons : 0);
        room.*start += sizes[i] + Gap();
    }
}

bool TBox::IsButton(const TBox& box) { return dynamic_cast<TButton*>(box.Control); }

// Those one below the other are equally wide.
int TBox::WidestButton(const std::vector<const TBox*>& cells) {
    int widest = 0;
    for (auto* cell : cells)
        if (IsButton(*cell)) widest = std::max(widest, cell->Control->Need().Width);
    return widest;
}

// Frames beside each other are equally high.
static bool FillsRow(const TControl& control) {
    auto* group = dynamic_cast<const TGroupBox*>(&control);
    return group && group->Expanded;
}

void TBox::ArrangeControl(TRect room, int label, int least) const {
    TNeed need = Control->Need();
    if (!need.GrowsY && !FillsRow(*Control)) {
        room.Top += (room.Height - need.Height) / 2;
        room.Height = need.Height;
    }
    if (Control->Label) {
        TNeed text = Control->Label->Need();
        Control->Label->Bounds = {room.Left, room.Top + (std::min(need.Height, FieldHeight()) - text.Height) / 2,
                                  text.Width, text.Height};
        room.Left += label;
        room.Width -= label;
    }
    if (!need.GrowsX) room.Width = std::max(need.Width, least);
    Control->Place(room);
}

void TBox::Collect(std::vector<TControl*>& found) const {
    if (Control && Control->Label) found.push_back(Control->Label.get());
    if (Control) found.push_back(Control);
    for (auto& cell : Cells)
        cell.Collect(found);
}
