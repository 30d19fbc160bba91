#pragma once
#include "ui/Forms.h"

// A tool window with pages that come and go, and a status bar.
class TTabsForm : public TForm {
public:
    explicit TTabsForm(TTabSide side = TTabSide::Bottom);
    TPageControl Pages{*this};
    TStatusBar Status{*this, {{L"Cancel", 14}, {L"", 5}, {L"1204 files"}}};

    struct TList : TPage {
        TList(TPageControl& owner, const std::wstring& text);
        TListView Found{*this, {{L"File", 30}}};
    };
    std::vector<std::unique_ptr<TList>> Lists;
    void Search(const std::wstring& text);   // in a new page
    void CloseTab();
};
