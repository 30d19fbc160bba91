#pragma once
#include "explorer/commands/ExplorerCommands.h"
#include "explorer/commands/ExplorerShortcuts.h"
#include <deque>
#include <initializer_list>

TMenu ClassTemplatesMenu(TLWExplorerForm&, TAction& create, TAction& addFile, TAction& applyFile);

// An explorer's commands as actions, and the menus and toolbars that hold them.
class TExplorerActions {
public:
    TExplorerActions(TLWExplorerForm&, TControl& contents, TControl& members);

    void Update(const TExplorerSelection&);   // what can be done with it
    void Execute(std::wstring_view name) { Find(name).Execute(); }

    TMenu ContentsMenu(), MembersMenu();
    TMenu ContentsTools(), MembersTools();

private:
    struct TExplorerAction : TAction {
        TExplorerAction(TControl& owner, TLWExplorerForm&, TExplorerPart, const TExplorerCommand&);
        const TExplorerPart Part;
        const TExplorerCommand& Command;
    };
    TAction& Find(std::wstring_view name);
    TMenu List(std::initializer_list<const wchar_t*> names);   // an empty name: a line between groups
    TMenu Hidden(TMenu shown, TExplorerPart);                  // and all others of that part, until the user wants them
    void AddTools(TMenu&);                                     // of the host and the product, for any entity
    TItem VisibilityMenu(), ConversionMenu();
    TItem HistoryMenu(bool ofClass);
    TMenu TemplatesMenu();
    TItem ButtonOf(TExplorerAction&);

    TLWExplorerForm& Form;
    std::deque<TExplorerAction> All;
    TSubject<>::TObserver KeysObserver;
};
