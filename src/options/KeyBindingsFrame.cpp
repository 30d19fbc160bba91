#include "options/KeyBindingsFrame.h"
#include "ui/ShortCuts.h"

void TActionListData::Apply() const {
    for (auto& command : Commands)
        if (command.ShortCut != command.Former) command.Assign(command.ShortCut);
}

TLWKeyBindingsFrame::TLWKeyBindingsFrame(TControl& owner) : TPanel(owner) {
    List.SortsByClick = false;
    List.Lines = 18;
    List.OnChange = [this] { HotKey.SetHotKey(Data->Commands[size_t(Selected())].ShortCut); };
    HotKey.OnChange = [this] { Assign(HotKey.HotKey()); };
    Sorted.OnClick = [this] { Fill(Selected()); };
    Layout = Column(List, Row(HotKey, Duplicates, Space), Sorted);
}

void TLWKeyBindingsFrame::LoadShortcuts(TActionListData& data) {
    Data = &data;
    Fill(0);
}

bool TLWKeyBindingsFrame::HasOthersKey(const TActionListData::TCommand& command) const {
    if (!command.ShortCut) return false;
    return std::ranges::count(Data->Commands, command.ShortCut, &TActionListData::TCommand::ShortCut) > 1;
}

void TLWKeyBindingsFrame::Fill(int selected) {
    const TColor clash = 0xC62828;
    std::vector<TListView::TRow> rows;
    for (auto& command : Data->Commands) {
        TListView::TRow row{Plain(command.Caption), KeyText(command.ShortCut)};
        row.Item = int(rows.size());
        if (HasOthersKey(command)) row.Back = Mix(clash, Color(TShade::Window), 40);
        rows.push_back(std::move(row));
    }
    Duplicates.Enabled = std::ranges::any_of(rows, [](auto& row) { return row.Back >= 0; });
    if (Sorted.Checked) std::ranges::stable_sort(rows, [](auto& a, auto& b) { return CompareText(a[0], b[0]) < 0; });
    const auto at = std::ranges::find(rows, selected, &TListView::TRow::Item);
    const int index = at == rows.end() ? -1 : int(at - rows.begin());
    List.Rows = std::move(rows);
    if (index >= 0) List.Mark({index}, index);
    HotKey.SetHotKey(index < 0 ? 0 : Data->Commands[size_t(selected)].ShortCut);
}

void TLWKeyBindingsFrame::Assign(TKey key) {
    const int selected = Selected();
    if (selected < 0) return;
    Data->Commands[size_t(selected)].ShortCut = key;
    Fill(selected);
}

TLWKeyBindingsFrame::TBindings::TBindings(TLWKeyBindingsFrame& frame)
    : TListView(frame, {{L"Command", 34}, {L"Short cut", 20}}), Frame(frame) {}

bool TLWKeyBindingsFrame::TBindings::Key(TKey key) {
    static constexpr TKey moving[] = {kPageUp, kPageDown, kEnd, kHome, kUp, kDown};
    static constexpr TKey leaving[] = {kTab, kShift | kTab, kEnter, kEscape};
    if (std::ranges::count(moving, key)) return TListView::Key(key);
    if (std::ranges::count(leaving, key) || TypesCharacter(key) || KeyText(key).empty()) return false;
    Frame.Assign(key);
    return true;
}
