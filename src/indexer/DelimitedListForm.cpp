#include "indexer/DelimitedListForm.h"
#include "rtl/system/Files.h"
#include "ui/FileDialogs.h"
#include <algorithm>

static std::wstring LastFolderOfAll;

TLWCommaTextForm::TLWCommaTextForm(const std::wstring& caption, const std::wstring& listCaption, std::wstring text,
                                   bool ofFolders)
    : TDialog(caption), ListLabel(*this, listCaption, &List) {
    Name = L"LWCommaTextForm";
    SharedMnemonics = L"D";
    Browse.Visible = ofFolders;
    Up.Action = &MoveUp;
    Up.Hint = L"Move item up";
    Down.Action = &MoveDown;
    Down.Hint = L"Move item down";
    Layout = Column(ListLabel, List, Row(Entry, Browse), Row(Replace, Add, Delete, Up, Down, Space));

    std::ranges::replace(text, L';', L'\n');
    std::vector<TListView::TRow> rows;
    for (auto& line : SplitLines(text))
        if (!IsBlank(line)) rows.push_back({Trim(line)});
    List.Rows = std::move(rows);
    List.HasHeader = List.SortsByClick = false;
    List.CanDrag = true;
    List.OnDragOver = [this](TDrag& drag) { drag.May = drag.Row >= 0 && drag.Row != List.ItemIndex; };
    List.OnDrop = [this](TDrag& drag) { MoveTo(drag.Row); };
    List.OnChange = [this] { Entry.Text = List.ItemIndex < 0 ? std::wstring() : List.LabelOf(List.ItemIndex); };

    Add.OnClick = [this] {
        List.Rows.Edit([this](auto& rows) { rows.push_back({*Entry.Text}); });
        List.Select(List.RowCount() - 1);
        Entry.SetFocus();   // else it would go on to the next button, and Enter would delete the new entry
    };
    Replace.OnClick = [this] {
        List.Rows.Edit([this](auto& rows) { rows[size_t(*List.ItemIndex)] = {*Entry.Text}; });
        Entry.SetFocus();
    };
    Delete.OnClick = [this] { DeleteEntry(); };
    Browse.OnClick = [this] { BrowseFolder(); };
}

std::wstring TLWCommaTextForm::Entries() const {
    TLines entries;
    for (auto& row : *List.Rows)
        entries.push_back(row[0]);
    return JoinStrings(entries, L";");
}

void TLWCommaTextForm::Update() {
    const bool isNew = !IsBlank(Entry.Text) &&
                       std::ranges::none_of(*List.Rows, [this](auto& row) { return row[0] == *Entry.Text; });
    Add.Enabled = isNew;
    Replace.Enabled = isNew && List.ItemIndex >= 0;
    Delete.Enabled = List.ItemIndex >= 0;
    MoveUp.Enabled = List.ItemIndex > 0;
    MoveDown.Enabled = List.ItemIndex >= 0 && List.ItemIndex + 1 < List.RowCount();
    TDialog::Update();
}

void TLWCommaTextForm::MoveTo(int row) { List.MoveRow(List.ItemIndex, row); }

void TLWCommaTextForm::DeleteEntry() {
    const int row = List.ItemIndex;
    List.Rows.Edit([=](auto& rows) { rows.erase(rows.begin() + row); });
    List.Select(std::min(row, List.RowCount() - 1));
}

std::wstring TLWCommaTextForm::FolderToBegin() const {
    if (!LastFolder.empty()) return LastFolder;
    for (int row = List.RowCount() - 1; row >= 0; row--)
        if (FolderExists(List.LabelOf(row))) return List.LabelOf(row);
    return LastFolderOfAll;
}

void TLWCommaTextForm::BrowseFolder() {
    const auto folder = FileDialogs().Folder(L"Select directory", FolderToBegin());
    if (!folder) return;
    Entry.Type(*folder);
    LastFolder = LastFolderOfAll = *folder;
}

bool EditDelimitedList(const std::wstring& caption, const std::wstring& listCaption, std::wstring& text,
                       bool ofFolders) {
    TLWCommaTextForm form(caption, listCaption, text, ofFolders);
    if (form.ShowModal() != mrOk) return false;
    text = form.Entries();
    return true;
}
