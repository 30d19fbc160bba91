/*
 * Puts together a form with a configured main toolbar, a wrapping one with the available command
 * pictures, and a dock with two more. Actions that call Add write their text to the list Added, so
 * a click leaves a visible trace.
 */
#include "samples/ToolbarsForm.h"
#include "ui/pictures/ImageLists.h"

TToolbarsForm::TToolbarsForm() : TForm(L"Toolbars") {
    Name = L"ToolbarsForm";
    Main.Name = L"Main";
    AddClass.Name = L"AddClass";
    AddMethod.Name = L"AddMethod";
    Move.Name = L"Move";
    Wizard.Name = L"Wizard";
    Public.Name = L"Public";
    History.Name = L"History";
    Back.Name = L"Back";
    NamePanel.Name = L"MemberName";
    InitAction(AddClass, 2);
    InitAction(AddMethod, 8);
    InitAction(Move, 53);
    InitAction(Wizard, 74);
    InitAction(History, 62);
    Public.IsFilter = true;
    Wizard.Enabled = false;
    NamePanel.Layout = Column(MemberName);
    MemberName.Chars = 3;
    MemberName.Cue = L"Search";
    MemberName.Hint = L"@Member search|Finds members by the beginning of their name.";

    TItem history(History), back(Back, {AddClass, AddMethod}), hidden(Move);
    // Fills the menu when it is opened. Like Hidden below, this is set before the items are handed
    // to Main.
    history.OnOpen = [this](TMenu& menu) { menu = {AddMethod, Line, AddClass}; };
    hidden.Hidden = true;
    Main.SetItems({AddClass, AddMethod, hidden, Line, Public, history, back, Line, Wizard, NamePanel});
    Main.Register(1);

    // Numbers without a picture are left out, so Wrapped can hold fewer than 112 buttons; they do
    // nothing when clicked.
    TMenu all;
    for (int number = 0; number < 112; number++)
        if (CommandPicture(number) != TPicture::None) InitAction(*all.emplace_back(L"Command", [] {}).Action, number);
    Wrapped.SetItems(all);
    Wrapped.Wraps = true;

    Header.Layout = Row(Title, About, Space);
    Added.Lines = 4;
    Dock.Dock(First, 0);
    Dock.Dock(Second, 0, 90);
    Bounds = {0, 0, 28 * Desktop->PictureSize(), 36 * Desktop->PictureSize()};
    Layout = Column(Main, Wrapped, Dock, Header, Added, Shutter, Notes);
}

void TToolbarsForm::Add(const TAction& action) {
    Added.Rows.Edit([&](auto& rows) { rows.push_back({Plain(action.Text)}); });
}
