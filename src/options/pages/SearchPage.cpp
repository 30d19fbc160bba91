#include "options/pages/Pages.h"
#include "session/SearchOptions.h"
#include "ui/FileDialogs.h"

using namespace option_rows;

static constexpr TChoice Bookmarks[] = {{L"-1", L"none"}, {L"0", L"#0"}, {L"1", L"#1"}, {L"2", L"#2"},
                                        {L"3", L"#3"},    {L"4", L"#4"}, {L"5", L"#5"}, {L"6", L"#6"},
                                        {L"7", L"#7"},    {L"8", L"#8"}, {L"9", L"#9"}};
static constexpr TChoice FeedbackStyles[] = {{L"sfsContext", L"Use Context window feedback"},
                                             {L"sfsHint", L"Use Hint window feedback"},
                                             {L"sfsNone", L"No feedback window"}};
static constexpr TChoice Anchors[] = {{L"wapTopLeft", L"Top-Left anchor window"},
                                      {L"wapTopRight", L"Top-Right anchor window"},
                                      {L"wapBottomLeft", L"Bottom-Left anchor window"},
                                      {L"wapBottomRight", L"Bottom-Right anchor window"}};

static constexpr TOptionRow Rows[] = {
    {Group, L"Explorer Search bar Options"},
    {Note, L"Auto clear Explorer Search bar"},
    {Check, L"When activating contents view", L"AutoClearSearchBar", L"sbsContents",
     L"All members are listed again as soon as you turn to the types."},
    {Check, L"When activating members view", L"AutoClearSearchBar", L"sbsDetails",
     L"All members are listed again as soon as you turn to their list."},
    {Check, L"When activating source editor", L"AutoClearSearchBar", L"sbsEditor",
     L"All members are listed again as soon as you turn to the source."},
    {Check,
     L"Automatic Invoke Module Search",
     L"AutoModuleSearch",
     {},
     L"When no member of the selected type has that name, the whole module is searched."},
    {Group, L"Search bar options"},
    {Check, L"&Case sensitive", L"SearchBarCaseSensitive", {}, L"A name has to be written as you type it."},
    {Check,
     L"&Sub string search",
     L"SubStrings",
     {},
     L"What you type may stand anywhere in a name, not only at its start."},

    {NextColumn},
    {Group, L"Search next/previous identifier"},
    {List, L"Drop &Bookmark on search start position", L"InitialBookmark", Bookmarks,
     L"This bookmark brings you back to where you began to search."},
    {Check, L"&Plain text search", L"PlainText", {}, L"Comments and strings are searched, too."},
    {Check, L"Cas&e sensitive search", L"CaseSensitive", {}, L"An identifier has to be written alike, also in Pascal."},
    {List, L"&Feedback window style", L"FeedbackStyle", FeedbackStyles,
     L"What tells you of the places that were found."},
    {Number,
     L"Context si&ze, 0 disables context.",
     L"ContextSize",
     {0, 5},
     L"How many matches are shown before and after the current one."},
    {Number,
     L"Feedback window &auto hide delay",
     L"AutoHideTime",
     {500, 100000, 500},
     L"After so many milliseconds the hint goes by itself. The window with all matches stays."},
    {Number,
     L"Feedback window &opacity",
     L"FeedbackOpacity",
     {0, 255, 5},
     L"The less, the more you see of the source behind it."},
    {Check, L"Auto position context feedback &window", L"AutoPositionWindow", {}, L"The window opens near the cursor."},
    {List, L"", L"FeedbackAnchor", Anchors, L"The corner of the window that stays where it is when the window grows."},
};

namespace {
// How the end of a search is told.
class TEndPreview : public TPaintedControl {
public:
    explicit TEndPreview(TControl& owner) : TPaintedControl(owner) { Text = L"No further matches found"; }
    TProperty<TColor, TAspect::Color> Back{*this}, Fore{*this};
    void Paint(TCanvas& canvas) const override {
        const TRect all{0, 0, Area.Width, Area.Height};
        canvas.Frame(all, Color(TShade::Line), Back);
        canvas.Text({Gap(), 0, all.Width - 2 * Gap(), all.Height}, Text, Font, Fore);
    }
    TNeed Need() const override { return {TextSize().Width * 5 / 4 + 2 * Gap(), LineHeight(), true}; }
};

class TLWQSearchOptionsForm : public TOptionsForm {
public:
    explicit TLWQSearchOptionsForm(TPageControl& owner)
        : TOptionsForm(owner, {L"Searching", L"Searching", L"General"}, Rows), Preview(Make<TEndPreview>()),
          Highlight(Make<TButton>(L"&Highlight color")) {
        Add(Row(Preview, Highlight));
        Highlight.OnClick = [this] { ChooseColor(); };
        Publish(Property(L"WindowEOFColor", WindowColor));
        Publish(Property(L"HintEOFColor", HintColor));
    }

    void Update() override {
        const int style = Chosen(L"FeedbackStyle");
        Enable(L"ContextSize", style == sfsContext);
        Enable(L"AutoPositionWindow", style == sfsContext);
        Enable(L"FeedbackAnchor", style == sfsContext && !IsChecked(L"AutoPositionWindow"));
        Enable(L"AutoHideTime", style != sfsNone);
        Enable(L"FeedbackOpacity", style != sfsNone);
        Highlight.Enabled = style != sfsNone;
        ShowPreview(style);
    }

    // Both options of searching have one of this name.
    void LoadOptions() override {
        TOptionsForm::LoadOptions();
        Of<TCheckBox>(L"SearchBarCaseSensitive").Checked = SearchBarOptions().CaseSensitive;
        Of<TCheckBox>(L"SubStrings").Checked = SearchBarOptions().SubStrings;
    }
    void ApplyChanges() override {
        TOptionsForm::ApplyChanges();
        SearchBarOptions().Update([this] {
            SearchBarOptions().CaseSensitive = IsChecked(L"SearchBarCaseSensitive");
            SearchBarOptions().SubStrings = IsChecked(L"SubStrings");
        });
    }

protected:
    std::vector<TPersistent*> Objects() override { return {&MainOptions(), &IdentifierSearchOptions()}; }

private:
    void ShowPreview(int style) {
        Preview.Font = {.Bold = style == sfsContext};
        switch (style) {
        case sfsContext:
            Preview.Back = Color(TShade::Info);
            Preview.Fore = ColorOf(WindowColor);
            break;
        case sfsHint:
            Preview.Back = ColorOf(HintColor);
            Preview.Fore = Color(TShade::Text);
            break;
        default: Preview.Back = Color(TShade::Face); Preview.Fore = Color(TShade::Grey);
        }
    }
    void ChooseColor() {
        auto& stored = Chosen(L"FeedbackStyle") == sfsHint ? HintColor : WindowColor;
        if (auto chosen = FileDialogs().Color(ColorOf(stored)))
            stored = StoredRgb(*chosen >> 16, *chosen >> 8 & 0xFF, *chosen & 0xFF);
    }

    TEndPreview& Preview;
    TButton& Highlight;
    TStoredColor WindowColor = 0, HintColor = 0;
};
}

void AddSearchPage(TOptionPages& pages) { pages.Add<TLWQSearchOptionsForm>(); }
