#pragma once
#include "session/EntityTracker.h"
#include "ui/Forms.h"

// What the explorer's control shows: the types and members of the front module. The selected one is that at the caret, and
// the caret goes to the one that the user selects.
class TExplorerPane : public TForm {
public:
    TExplorerPane();

private:
    void ShowModule();
    void ShowEntity(const TCurrentEntityInfo&);
    void GoToEntity();

    TTreeView Tree{*this};
    TLWQModuleLink::TObserver ModuleObserver{FrontModule(), [this](TModuleEvent event) {
                                                 if (event == meRefreshed) ShowModule();
                                                 if (event == meEditEnded) FrontModule().GoToEditedPlace();
                                             }};
    TSubject<const TCurrentEntityInfo&>::TObserver EntityObserver{CurrentEntityTracker().OnEntityChanged,
                                                                  [this](auto& info) { ShowEntity(info); }};
    TORVELOptionsObserver FontObserver;
};
