#pragma once
#include "ui/Forms.h"

// The keys of some commands while they are edited. Nothing changes until they are applied.
struct TActionListData {
    struct TCommand {
        std::wstring Caption;
        TKey Former;
        std::function<void(TKey)> Assign;
        TKey ShortCut = Former;
    };
    std::vector<TCommand> Commands;
    void Apply() const;   // those that were changed
};

// Edits them, and marks keys that several commands have.
class TLWKeyBindingsFrame : public TPanel {
public:
    explicit TLWKeyBindingsFrame(TControl& owner);
    void LoadShortcuts(TActionListData&);   // which has to live as long as it is shown

    class TBindings : public TListView {   // takes keys for the selected command
    public:
        explicit TBindings(TLWKeyBindingsFrame& frame);
        bool Key(TKey) override;

    private:
        TLWKeyBindingsFrame& Frame;
    };
    TBindings List{*this};
    THotKeyEdit HotKey{*this, L"&Edit Short cut"};
    TLabel Duplicates{*this, L"Duplicates"};
    TCheckBox Sorted{*this, L"&Sort on command name"};

private:
    void Fill(int selected);   // a command's number
    void Assign(TKey);
    int Selected() const { return List.ItemIndex < 0 ? -1 : List.EntryOf(List.ItemIndex).Item; }
    bool HasOthersKey(const TActionListData::TCommand&) const;
    TActionListData* Data = nullptr;
};
