#pragma once
#include "ui/Forms.h"

// Rows painted straight from the data of their owner: several pictures each, some of them on a colour of their own.
class TSampleMembers : public TRowList {
public:
    struct TMember {
        TPicture Kind, Visibility, Info;
        std::wstring Name, Signature;
        int Level = 0;
        bool Favorite = false;
    };
    explicit TSampleMembers(TControl& owner);
    std::vector<TMember> Members;
    void Take(int gap);   // the selected rows

    int RowCount() const override { return int(Members.size()); }
    const std::wstring& LabelOf(int row) const override { return Members[size_t(row)].Signature; }
    const std::wstring& NameOf(int row) const override { return Members[size_t(row)].Name; }
    TEntry EntryOf(int row) const override;
};

class TMembersForm : public TForm {
public:
    TMembersForm();
    TSampleMembers Members{*this};
    TTreeView Types{*this};
    TListView Uses{*this, {{L"Where", 20}, {L"Line", 10, TListView::TAlign::Right}}};
};
