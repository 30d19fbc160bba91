#pragma once
#include "ui/Forms.h"

// Edits a list that is kept on one line, with ";" between its entries, with an entry on each row.
class TLWCommaTextForm : public TDialog {
public:
    TLWCommaTextForm(const std::wstring& caption, const std::wstring& listCaption, std::wstring text, bool ofFolders);
    std::wstring Entries() const;

    TListView List{*this, {{L"", 50}}};
    TLabel ListLabel;
    TEdit Entry{*this, {}};
    TButton Browse{*this, L"..."};
    TButton Replace{*this, L"&Replace"}, Add{*this, L"&Add"}, Delete{*this, L"&Delete"};
    TAction MoveUp{*this, L"Up", kCtrl | kUp, [this] { MoveTo(List.ItemIndex - 1); }};
    TAction MoveDown{*this, L"Down", kCtrl | kDown, [this] { MoveTo(List.ItemIndex + 1); }};
    TButton Up{*this, {}}, Down{*this, {}};

    void Update() override;

private:
    void MoveTo(int row);
    void DeleteEntry();
    void BrowseFolder();
    std::wstring FolderToBegin() const;

    std::wstring LastFolder;
};
bool EditDelimitedList(const std::wstring& caption, const std::wstring& listCaption, std::wstring& text,
                       bool ofFolders);   // false: cancelled
