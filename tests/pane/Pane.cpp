// A DLL that shows a form inside a window of the program that loads it.
#include "samples/AddField.h"
#include "ui/win/Window.h"

class TPane : public TForm {
public:
    TEdit Filter{*this, L"&Filter:"};
    TListView Members{*this, {{L"Name", 20}}};
    TButton Add{*this, L"&Add..."};
    TAction Rename{*this, L"Rename", kF2, [this] { Filter.Text = L"renamed"; }};

    TPane() : TForm(L"") {
        Layout = Column(Filter, Members, Row(Space, Add));
        Focused = &Filter;
        Add.OnClick = [this] { Filter.Text = TAddFieldDialog().ShowModal() == mrCancel ? L"cancelled" : L"added"; };
    }
};

static std::unique_ptr<TPane> Pane;

extern "C" __declspec(dllexport) HWND OpenPane(HWND parent) {
    UseWindows();
    Pane = std::make_unique<TPane>();
    return ShowInside(*Pane, parent);
}
extern "C" __declspec(dllexport) void ClosePane() { Pane.reset(); }
