/*
 * Declares a form whose members are built in the order they stand in, so owners come before what
 * they hold: NamePanel before MemberName, Dock before First and Second, Notes before the Shutter
 * that takes it. The actions come first because the toolbars list them.
 */
#pragma once
#include "ui/Forms.h"
#include "ui/toolbars/Panels.h"
#include "ui/toolbars/Shutter.h"
#include "ui/toolbars/ToolDock.h"

// Toolbars of all sorts, and what can stand on them.
class TToolbarsForm : public TForm {
public:
    TAction AddClass{*this, L"Add &Class", 0, [this] { Add(AddClass); }},
        AddMethod{*this, L"Add &Method", kCtrl | 'M', [this] { Add(AddMethod); }};
    TAction Move{*this, L"", 0, [this] { Add(Move); }}, Wizard{*this, L"", 0, [this] { Add(Wizard); }};
    // Switches its own check mark and adds nothing to the list, unlike the actions that call Add.
    TAction Public{*this, L"Public members", 0, [this] { Public.Checked = !Public.Checked; }, TPicture::Public};
    TAction History{*this, L"", 0, {}}, Back{*this, L"Back", 0, [this] { Add(Back); }, TPicture::HistoryBack};
    TSizingPanel NamePanel{*this, 100};
    TEdit MemberName{NamePanel, L""};
    TToolBar Main{*this, {}}, Wrapped{*this, {}};
    TToolDock Dock{*this};
    TToolBar First{Dock, {AddClass, AddMethod}}, Second{Dock, {Move, Public, Wizard}};
    TThemedPanel Header{*this};
    TLabel Title{Header, L"Members"};
    THintImage About{Header, L"@Members|Lists what was added with the buttons above."};
    TListView Added{*this, {{L"Added", 40}}};
    TMemo Notes{*this, L""};
    TShutter Shutter{*this, Notes, true, false, L"notes"};

    TToolbarsForm();

private:
    void Add(const TAction&);
};
