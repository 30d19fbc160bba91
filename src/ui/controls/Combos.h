#pragma once
#include "ui/controls/Texts.h"

// A list that drops down to choose from it.
class TComboBox : public TTextControl {
public:
    TComboBox(TControl& owner, std::wstring label, TLines items = {}, int index = 0);
    TProperty<TLines, TAspect::Items> Items;
    TProperty<int, TAspect::Selected> ItemIndex;   // -1: none
    int DropDownCount = 16, Chars = 0;             // Chars: least width, so that later items fit
    TEvent<> OnDropDown;                           // may fill it only now
    TEvent<> OnChosen;                             // the user has taken something from the list, and it is closed
    virtual void Select(int index);
    virtual void Opened();              // the list
    virtual void Closed(bool chosen);   // and whether something was taken from it
    bool Types() const override { return false; }
    bool Key(TKey) override { return false; }
    bool Char(wchar_t) override { return false; }
    bool Keeps(TKey) const override { return false; }
    TNeed Need() const override;
    void Changed(TAspect) override;
};

// One that can also be typed into; ItemIndex is -1 then.
class TEditCombo : public TComboBox {
public:
    TEditCombo(TControl& owner, std::wstring label, TLines items = {})
        : TComboBox(owner, std::move(label), std::move(items), -1) {
        Chars = 30;
    }
    bool Types() const override { return !ReadOnly; }
    bool Key(TKey key) override { return TTextControl::Key(key); }
    bool Char(wchar_t c) override { return TTextControl::Char(c); }
    bool Keeps(TKey key) const override { return TTextControl::Keeps(key); }
    void Changed(TAspect) override;
};

// Holds several names, with commas between them. One that is taken from the list comes in the place of that at the caret.
class TNamesCombo : public TEditCombo {
public:
    using TEditCombo::TEditCombo;
    void Select(int index) override;
    void Opened() override;
    void Closed(bool chosen) override;

protected:
    void OnTyped() override;

private:
    std::wstring Names;   // as they were typed: while the list is open, the field shows what is selected there
    int Caret = 0;
    bool ShowsOne = false;   // which was selected there, or is typed over it
};

// Offers what was entered before, and completes by it what is typed, unless the program has proposed a text. Dialogs load
// the histories when they open, and add what is new when they are confirmed.
class THistoryCombo : public TEditCombo {
public:
    THistoryCombo(TControl& owner, std::wstring label, std::wstring historyKey);
    const std::wstring HistoryKey;   // "{-}": it has no history
    int MaxEntries = -1;             // as AddHistoryEntry takes it
    void LoadHistory();
    void AddTextToHistory();
    std::wstring Pasted(const std::wstring& text) const override { return JoinPastedLines(text); }
    void Changed(TAspect) override;

protected:
    std::optional<TEditText> Complete(const TEditText&, wchar_t typed) const override;

private:
    bool HasProposal = false;   // the user changes it, or types another text in its place
};
void LoadHistories(TControl& form);   // of all history combos in it
void AddToHistories(TControl& form);
