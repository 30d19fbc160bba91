#include "ui/toolbars/CustomizeToolbar.h"
#include <algorithm>

bool CustomizeToolbar(TToolBar& bar) { return TToolbarEditForm(bar).ShowModal() == mrOk; }

TToolbarEditForm::TToolbarEditForm(TToolBar& bar) : TForm(L"Customize Toolbar"), Bar(bar), Choice(bar.GetLayout()) {
    Name = L"TToolbarEditForm";
    Available.EmptyText = L"No commands available";
    Current.EmptyText = L"No commands selected";
    for (auto* list : {&Available, &Current}) {
        list->HasHeader = list->SortsByClick = false;
        list->CanDrag = true;
        list->Lines = 14;
        list->Chars = 26;
    }
    Current.OnDragOver = [](TDrag& drag) { drag.May = true; };
    Current.OnDrop = [this](TDrag& drag) {
        int row = drag.Row < 0 ? Current.RowCount() : drag.Row;
        if (&drag.From == &Available)
            AddTo(row);
        else
            MoveTo(std::min(row, Current.RowCount() - 1));
    };
    Available.OnDragOver = [this](TDrag& drag) { drag.May = &drag.From == &Current; };
    Available.OnDrop = [this](TDrag& drag) { RemoveTo(drag.Row < 0 ? Available.RowCount() : drag.Row); };
    Available.OnActivate = Add.OnClick = [this] { AddTo(Current.RowCount()); };
    Current.OnActivate = Remove.OnClick = [this] { RemoveTo(Available.RowCount()); };
    Up.OnClick = [this] { MoveTo(Current.ItemIndex - 1); };
    Down.OnClick = [this] { MoveTo(Current.ItemIndex + 1); };
    Reset.OnClick = [this] {
        Choice.Show(Bar.GetLayout());
        Fill(0, 0);
    };
    Default.OnClick = [this] {
        Choice.Show(ToolbarConfigStore().GetDefaultItems(Bar.LayoutName()));
        Fill(0, 0);
    };
    Layout = Row(Column(AvailableLabel, Available), Column(Space, Add, Remove, Up, Down, Space),
                 Column(CurrentLabel, Current), Column(Ok, Cancel, Space, Reset, Default));
    Fill(0, 0);
}

static std::wstring CaptionOf(const TItem& item) {
    if (item.Action) return Plain(item.Action->Text);
    auto inside = item.Control->Children();   // a panel stands for what it holds
    auto hint = ParsedHint((inside.size() == 1 ? inside[0] : item.Control)->Hint);
    if (!hint.Title.empty()) return hint.Title;
    return hint.Text.empty() ? item.Control->Name : hint.Text;
}

static TPicture PictureOf(const TItem& item) {
    if (item.Action && item.Action->Picture != TPicture::None) return item.Action->Picture;
    return item.Control ? TPicture::InputField : TPicture::Command;
}

TListView::TRow TToolbarEditForm::RowOf(const TToolbarItem& named) const {
    auto* item = Bar.Find(named.Name);
    TListView::TRow row{named.IsSeparator() ? L"Separator" : named.Name};
    row.Picture = TPicture::Separator;
    if (named.IsSeparator() || !item) return row;
    row[0] = CaptionOf(*item);
    row.Picture = PictureOf(*item);
    if (!item->Menu.empty() || item->OnOpen) row[0] += L" (group)";
    return row;
}

void TToolbarEditForm::Fill(int available, int current) {
    auto fill = [this](TListView& list, const TToolbarLayout& items, int selected) {
        std::vector<TListView::TRow> rows;
        for (auto& item : items)
            rows.push_back(RowOf(item));
        list.Rows = std::move(rows);
        list.ItemIndex = std::min(selected, list.RowCount() - 1);
        if (list.ItemIndex >= 0) list.Reveal(list.ItemIndex);
    };
    fill(Available, Choice.Available(), available);
    fill(Current, Choice.Current(), current);
}

void TToolbarEditForm::Update() {
    Add.Enabled = Available.ItemIndex >= 0;
    Remove.Enabled = Current.ItemIndex >= 0;
    Up.Enabled = Current.ItemIndex > 0;
    Down.Enabled = Current.ItemIndex >= 0 && Current.ItemIndex + 1 < Current.RowCount();
}

void TToolbarEditForm::AddTo(int row) {
    int from = Available.ItemIndex;
    if (from < 0) return;
    Choice.Add(size_t(from), size_t(row));
    Fill(from, row);
}

void TToolbarEditForm::RemoveTo(int row) {
    int from = Current.ItemIndex;
    if (from < 0) return;
    Choice.Remove(size_t(from), size_t(row));
    Fill(row, from);
}

void TToolbarEditForm::MoveTo(int row) {
    Choice.Move(size_t(Current.ItemIndex), size_t(row));
    Fill(Available.ItemIndex, row);
}

void TToolbarEditForm::Accept() {
    auto& shown = Choice.Current();
    Bar.SetLayout(Bar.LayoutName().empty() ? shown : ToolbarConfigStore().SetLayout(Bar.LayoutName(), shown));
}
