#pragma once
#include "session/TopModuleTracker.h"
#include "ui/Forms.h"

// The event handlers of the designed class in front, each with the event that calls it.
class TLWEventInfoForm : public TForm {
public:
    TLWEventInfoForm();
    void ShowView();   // with the handler at the caret selected

    TLabel Status{*this, L""};
    TListView List{*this, {{L"Component", 25}, {L"Event", 25}, {L"Event Handler", 30}}};
    TAction RefreshAction{*this, L"Refresh", kF5, [this] { Refresh(); }, TPicture::Refresh};
    TAction ReportAction{*this, L"Report...", 0, [this] { Report(); }, TPicture::None, L"Report"};
    TAction LocateAction{*this, L"Locate Handler", 0, [this] { GoToHandler(); }};

    bool Key(TKey) override;

private:
    void Refresh();
    void SelectHandlerAtCaret();
    TProcItem* Locate();   // the body of the handler, when that stands in the form's other file
    void GoToHandler();    // wherever it is
    void Report();
    TMenu SortMenu();

    TLWQModuleLink::TObserver ModuleObserver{FrontModule(), [this](TModuleEvent event) {
                                                 if (event == meRefreshed || event == meDetaching) Refresh();
                                             }};
};
