#include "session/MainOptions.h"
#include "shared/settings/Themes.h"
#include "sourcemodel/cache/ModuleCache.h"
#include "sourcemodel/languages/Languages.h"
#include "ui/Desktop.h"

std::wstring DefaultFontName() {
    for (auto name : {L"Verdana", L"Tahoma", L"Arial", L"MS Sans Serif"})
        if (Desktop->HasFont(name)) return name;
    return {};
}

TORVELOptions::TORVELOptions()
    : ParamsShown(*this, [this](TChanges changes) {
          if (changes.Has(mcDetDispOpts)) ShowFullParameters = DetailsDisplayOptions->Has(ddShowParams);
      }) {}

std::vector<TPublished> TORVELOptions::Published() {
    auto all = TOptionSet::Published();
    all.push_back(Property(L"PersistentModuleInfo", ModuleCache().PersistentModuleInfo));
    all.push_back(Property(L"TBXThemeName", CurrentThemeDisplayName,
                           [](const std::wstring& name) { SetThemeByDisplayName(name); }));
    return all;
}

TORVELOptions& MainOptions() {
    static TORVELOptions options;
    return options;
}
