#pragma once
#include "options/OptionsForm.h"

struct TOptionPages {
    TPageControl& Owner;
    std::vector<std::unique_ptr<TOptionsForm>> All;
    template <class T, class... A> void Add(A... arguments) { All.push_back(std::make_unique<T>(Owner, arguments...)); }
};

// Each adds the pages of one subject. What has no group yet begins one in the tree.
void AddGeneralPage(TOptionPages&);
void AddDisplayPage(TOptionPages&);
void AddSearchPage(TOptionPages&);
void AddDocumentationPage(TOptionPages&);
void AddMetricsPage(TOptionPages&);
void AddParsingPages(TOptionPages&);
void AddEditingPages(TOptionPages&);
void AddRenamePages(TOptionPages&);
void AddPreferencesPages(TOptionPages&);
void AddSortingPages(TOptionPages&);
void AddSnippetPages(TOptionPages&);
void AddStringPages(TOptionPages&);
void AddHistoryPage(TOptionPages&);
void AddExcludedPage(TOptionPages&);
void AddKeyBindingsPage(TOptionPages&);
void AddShortcutPages(TOptionPages&);
void AddUsagePage(TOptionPages&);
void AddAboutPage(TOptionPages&);

inline std::vector<std::unique_ptr<TOptionsForm>> MakeOptionPages(TPageControl& owner) {
    TOptionPages pages{owner, {}};
    for (auto add :
         {AddGeneralPage, AddDisplayPage, AddSearchPage, AddDocumentationPage, AddMetricsPage, AddParsingPages,
          AddEditingPages, AddRenamePages, AddPreferencesPages, AddSortingPages, AddSnippetPages, AddStringPages,
          AddHistoryPage, AddExcludedPage, AddKeyBindingsPage, AddShortcutPages, AddUsagePage, AddAboutPage})
        add(pages);
    return std::move(pages.All);
}
