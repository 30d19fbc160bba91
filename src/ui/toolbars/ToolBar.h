#pragma once
#include "shared/settings/ToolbarLayouts.h"
#include "ui/views/Painted.h"

// Shows actions as flat buttons, and controls between them. What does not fit is in a menu at its end, or in further rows.
// Tab leads to it in dialogs, and Ctrl+F2 everywhere. The keys are its own then, but the focus stays where it was, as with
// a menu: its commands are about what is selected there.
class TToolBar : public TPaintedControl {
public:
    TToolBar(TControl& owner, TMenu items);
    TMenu Items;
    void SetItems(TMenu);                                // as the user has arranged them
    TProperty<bool, TAspect::Visible> Wraps{*this};      // into further rows
    TProperty<bool, TAspect::Visible> Vertical{*this};   // one below the other
    bool TakesAll = true;                                // of the room beside it; else what its items need
    bool Stretches = false;                              // in a dock: it takes the rest of its row
    int FullLength() const;                              // of all its items
    TSize Button;                                        // of each; nothing: as the pictures need it
    TRect PlaceOf(const TAction&) const;                 // empty when it is in the menu

    // From now on the user can arrange the items. What he made of them comes back, unless the program has a newer version.
    void Register(int version, std::wstring layoutName = {});
    const std::wstring& LayoutName() const { return StoredAs; }   // empty: not registered
    TToolbarLayout GetLayout() const;                             // by the names of the actions and controls
    void SetLayout(const TToolbarLayout&);
    const TItem* Find(std::wstring_view name) const;

    void Paint(TCanvas&) const override;
    void Press(TPoint, TKey held) override;
    void Move(TPoint, bool pressed) override;
    void Release(TPoint) override;
    void Leave() override;
    void Enter() override;
    bool Key(TKey) override;
    THint HintAt(TPoint) const override;
    void Update() override;
    void Changed(TAspect) override;
    void Fit(int width) override;
    TNeed Need() const override;
    std::vector<TControl*> Children() const override;
    bool TabStop() const override;
    bool ClickFocuses() const override { return false; }
    std::optional<TPart::TRole> PartRole() const override { return TPart::Button; }
    int PartCount() const override { return int(Buttons().size()); }
    TPart PartAt(int button) const override;
    int PartUnder(TPoint p) const override { return ButtonOf(ItemAt(p)); }
    int PartWithKeys() const override;

private:
    struct TPlaced {
        const TItem* Item;   // null: the menu at the end
        TRect Place;         // empty: in that menu
        bool IsButton() const { return !Item || (Item->Action && !Item->Control); }
    };
    TSize ButtonSize() const;
    int LengthOf(const TItem&) const;
    std::vector<const TItem*> Seen() const;
    void Arrange();
    void PlaceAt(TPlaced&, int along, int row, int length);
    void PaintItem(TCanvas&, const TPlaced&, int look) const;
    int ItemAt(TPoint) const;           // -1: none
    std::vector<int> Buttons() const;   // among the items
    int ButtonOf(int item) const;       // -1: it is none
    void SetHot(int item);
    int Next(int from, int step) const;
    void Open(int item);
    void Execute(TAction&);

    std::vector<const TItem*> Shown;   // as the user wants them
    std::vector<TPlaced> Placed;
    int Rows = 1;
    int Hot = -1, Down = -1;   // the items under the mouse and under its pressed button
    bool InMenu = false;
    std::wstring StoredAs;
    int Version = 0;
};
std::wstring NameOf(const TItem&);
