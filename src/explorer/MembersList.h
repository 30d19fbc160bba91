#pragma once
#include "controls/DisplayCache.h"
#include "sourcemodel/model/Messages.h"
#include "ui/views/Rows.h"

// The members of what is selected in the contents, or the messages of a group. It reads its rows where they are: nothing is
// copied but the texts of those that were seen.
class TMembersList : public TRowList {
public:
    explicit TMembersList(TControl& owner);

    // What was selected stays so when it is still there.
    void Show(TDisplayCache, TCodeItemKind containerKind);
    void Show(TMessagesItem&);
    const TDisplayCache& Cache() const { return Shown; }

    TCodeItem* Focused() const;   // null: a message, or nothing
    const TMessageDetails* FocusedMessage() const;
    std::vector<TCodeItem*> SelectedItems() const;
    std::vector<TMessageDetails> SelectedMessages() const;
    const std::vector<TMessageDetails>& AllMessages() const { return Messages; }
    bool SelectItem(const TCodeItem&);   // false: it isn't shown
    void SelectItems(const std::vector<TCodeItem*>&);

    int RowCount() const override;
    const std::wstring& LabelOf(int row) const override;
    const std::wstring& NameOf(int row) const override;
    TEntry EntryOf(int row) const override;

private:
    using TRowKey = std::pair<std::wstring, int>;
    std::vector<TRowKey> Keys() const;
    template <class F> void Replace(F show);
    void Refilled(int rows);

    TDisplayCache Shown;
    TCodeItemKind Container = ckNone;
    std::vector<TMessageDetails> Messages;
    mutable std::vector<std::wstring> Texts;
};
