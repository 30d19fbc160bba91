#pragma once
#include "controls/DisplayCache.h"
#include "explorer/views/MembersView.h"
#include "sourcemodel/model/Messages.h"
#include "ui/views/Rows.h"
#include <set>

// The members of what is selected in the contents, or the messages of a group. It reads its rows where they are: nothing is
// copied but the texts of those that were seen.
class TMembersList : public TRowList {
public:
    explicit TMembersList(TControl& owner);

    // What was selected stays so when it is still there.
    void Show(TDisplayCache, TCodeItemKind containerKind);
    void Show(TMessagesItem&);
    TRearrangeMode Mode = rmOff;                 // shows in the colour of the rows
    bool IsClicked() const { return Clicked; }   // now, in OnChange; else a key has moved the selection
    const TDisplayCache& Cache() const { return Shown; }

    TCodeItem* Focused() const;   // null: a message, or nothing
    const TMessageDetails* FocusedMessage() const;
    std::vector<TCodeItem*> SelectedItems() const;
    std::vector<TMessageDetails> SelectedMessages() const;
    const std::vector<TMessageDetails>& AllMessages() const { return Messages; }
    bool SelectItem(const TCodeItem&);   // false: it isn't shown
    void SelectNone();
    void SelectNext();   // after what was selected is deleted: what stands in its place now, or the last row
    void SelectItems(const std::vector<TCodeItem*>&);

    int RowCount() const override;
    const std::wstring& LabelOf(int row) const override;
    const std::wstring& NameOf(int row) const override;
    TEntry EntryOf(int row) const override;
    void Press(TPoint, TKey held) override;
    void Release(TPoint) override;

private:
    using TRowKey = std::pair<std::wstring, int>;
    std::vector<TRowKey> Keys() const;
    template <class F> void Replace(F show);
    std::set<TRowKey> Past;   // what was selected last
    TRowKey PastCurrent;
    int PastRow = 0;   // where that stood
    void Refilled(int rows);

    bool Clicked = false;
    TDisplayCache Shown;
    TCodeItemKind Container = ckNone;
    std::vector<TMessageDetails> Messages;
    mutable std::vector<std::wstring> Texts;
};
