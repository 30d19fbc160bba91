#pragma once
#include "ui/Forms.h"

// Lets the user choose which items of a registered toolbar are shown, and in which order.
bool CustomizeToolbar(TToolBar&);   // true: he confirmed

class TToolbarEditForm : public TForm {
public:
    explicit TToolbarEditForm(TToolBar& bar);

    TListView Available{*this, {{L"", 30}}}, Current{*this, {{L"", 30}}};
    TLabel AvailableLabel{*this, L"Available toolbar buttons:", &Available},
        CurrentLabel{*this, L"Current toolbar buttons:", &Current};
    TButton Add{*this, L"&Add ->"}, Remove{*this, L"<- &Remove"}, Up{*this, L"Move &Up"}, Down{*this, L"Move &Down"};
    TButton Ok{*this, L"OK", mrOk}, Cancel{*this, L"Cancel", mrCancel}, Reset{*this, L"Re&set"},
        Default{*this, L"De&fault"};

    void Update() override;
    void Accept() override;

private:
    TListView::TRow RowOf(const TToolbarItem&) const;
    void Fill(int available, int current);   // and select these rows
    void AddTo(int row);
    void RemoveTo(int row);
    void MoveTo(int row);

    TToolBar& Bar;
    TToolbarChoice Choice;
};
