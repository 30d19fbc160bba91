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

TFont UserFont() {
    auto& options = MainOptions();
    return options.DefaultFont ? TFont() : TFont{options.FontName, std::max<int>(options.FontSize, 0)};
}

TColor ColorOf(TStoredColor stored) {
    static constexpr std::pair<int, TShade> shades[] = {{5, TShade::Window},     {8, TShade::Text},
                                                        {13, TShade::Highlight}, {14, TShade::HighlightText},
                                                        {17, TShade::Grey},      {24, TShade::Info}};
    if (stored >= 0) return (stored & 0xFF) << 16 | (stored & 0xFF00) | (stored >> 16 & 0xFF);
    for (auto& [number, shade] : shades)
        if (number == (stored & 0xFF)) return Desktop->Color(shade);
    return Desktop->Color(TShade::Face);
}
