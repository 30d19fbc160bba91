#include "options/pages/FontRows.h"
#include "options/pages/Pages.h"
#include "session/MainOptions.h"
#include "shared/settings/Themes.h"

using namespace option_rows;

static constexpr TChoice MemberOrders[] = {{L"moCode", L"Code"},
                                           {L"moName", L"Name"},
                                           {L"moVisibility", L"Visibility"},
                                           {L"moKind", L"Kind"},
                                           {L"moVisibilityKind", L"Visibility, Kind"},
                                           {L"moKindVisibility", L"Kind, Visibility"}};
static constexpr TChoice ContentsOrders[] = {
    {L"dmCode", L"Code"}, {L"dmSorted", L"Name"}, {L"dmHierarchy", L"Hierarchy"}};
static constexpr TChoice Layouts[] = {{L"0", L"Contents above details"}, {L"1", L"Contents left of details"}};
static constexpr TChoice AccessorFilters[] = {{L"False", L"Acts as Filter Override"},
                                              {L"True", L"Acts as Exclusive Filter"}};
static constexpr TChoice ImageStyles[] = {{L"False", L"Loomwright Tools style"}, {L"True", L"Visual Studio style"}};

static constexpr TOptionRow Rows[] = {
    {Group, L"Member appearance"},
    {Check, L"Show member ty&pe", L"DetailsDisplayOptions", L"ddShowType",
     L"A picture tells what kind of member it is."},
    {Check, L"Show member visibility", L"DetailsDisplayOptions", L"ddShowVisibility",
     L"A picture tells who may use the member."},
    {Check, L"Show member &additional information", L"DetailsDisplayOptions", L"ddShowInfo",
     L"A picture tells more of the member: that it is virtual or can only be read, for example."},
    {Check, L"Show module &visibility (pascal)", L"DetailsDisplayOptions", L"ddShowProcVisibility",
     L"A picture tells which procedures other modules can call."},
    {Check, L"Show parameter &lists", L"DetailsDisplayOptions", L"ddShowParams",
     L"The parameters stand behind the name of a method."},
    {List, L"O&rder by", L"DetailsSortMode", MemberOrders,
     L"The order of the members in the explorer. The source stays as it is."},
    {Check, L"Combin&e property access members", L"MemberSortOptions", L"dsoGroupAccess",
     L"The methods and the field behind a property stand below it."},
    {Check, L"Property access methods last", L"MemberSortOptions", L"dsoAccessLast",
     L"The methods behind properties stand below all others."},
    {Check, L"Message handlers last", L"MemberSortOptions", L"dsoMsgHandlersLast"},
    {Check, L"&Combine property state fields", L"MemberSortOptions", L"dsoGroupCSFields",
     L"In C#, the field behind a property stands below it."},
    {Check, L"Combine events and &dispatch methods", L"MemberSortOptions", L"dsoGroupDispatchMethods",
     L"The method that raises an event stands below it."},
    {Check,
     L"&Split controls and components",
     L"SplitControls",
     {},
     L"What a form shows can be hidden apart from its other components."},
    {Check, L"Move Favorite Members to top.", L"FavoritesToTop", {}, L"Your favorites stand above all other members."},
    {Check,
     L"Show procedure nesting level",
     L"ShowNestingLevel",
     {},
     L"Local procedures are indented below the one in which they stand."},
    {Group, L"Tool bars"},
    {Uncheck, L"Show Contents Tool bar", L"HiddenToolbars", L"mtContentsTools",
     L"The commands on types, above the tree."},
    {Uncheck, L"Show Members &Tool bar", L"HiddenToolbars", L"mtMemberTools",
     L"The commands on members, above their list."},
    {Uncheck, L"Show Members &Filter bar", L"HiddenToolbars", L"mtMemberFilters",
     L"The buttons that choose which members are listed."},
    {Uncheck, L"Show Entity Insight bar", L"HiddenToolbars", L"mtEntityInsight"},
    {Uncheck, L"Documentation Pane Tool bar", L"HiddenToolbars", L"mtDocTools",
     L"The commands above the documentation."},

    {NextColumn},
    {Group, L"Contents appearance"},
    {List, L"&Order by", L"ContentsDisplayMode", ContentsOrders,
     L"Types stand as in the source, by their names, or below those that they descend from."},
    {Check, L"Show &Module Sections (pascal)", L"ModuleSubItems", L"ckModuleSection",
     L"The interface and the implementation have entries of their own."},
    {Check, L"Show &Uses Clauses (pascal)", L"ModuleSubItems", L"ckUses",
     L"The uses clauses have entries of their own."},
    {Check, L"&Qualify nested classes in hierarchy", L"ClassesDisplayOptions", L"cdQualifyNestedClasses",
     L"The type around a nested one stands before its name."},
    {Group, L"General"},
    {List, L"Layout", L"Layout", Layouts, L"Where the types stand, and where their members."},
    {List, L"Property Accessors F&ilter", L"ExclusiveAccessFilter", AccessorFilters,
     L"Whether the filter for accessors only hides them, or shows them alone."},
    {List, L"Theme", L"TBXThemeName", {}, L"How toolbars look."},
    {List, L"Images", L"UseVSImages", ImageStyles, L"Whose pictures stand before types and members."},
    {Group, L"Location Pane"},
    {Check, L"S&how Module Name", L"ClassesDisplayOptions", L"cdShowModuleName",
     L"The name of the front module stands above the tree."},
    {Check, L"Show Current Location", L"ClassesDisplayOptions", L"cdShowLocation",
     L"The member in which you are editing stands above the tree."},
    {Uncheck, L"Use &Bold Font", L"ClassesDisplayOptions", L"cdDefaultFont", L"What stands there is bold."},
    {Group, L"Font"},
    {Uncheck, L"Use Custom Font", L"DefaultFont", {}, L"The explorer uses this font, not that of dialogs."},
    {List, L"&Name", L"FontName", {}, L"The font of the explorer."},
    {Suggest, L"Si&ze", L"FontSize", FontSizes, L"The size of that font in points."},
};

namespace {
class TLWQDisplayOptionsForm : public TOptionsForm {
public:
    explicit TLWQDisplayOptionsForm(TPageControl& owner)
        : TOptionsForm(owner, {L"Display", L"Display", L"General"}, Rows) {
        OfferFonts(*this);
        Of<TComboBox>(L"TBXThemeName").Items = GetThemeDisplayNames();
        Hide(L"MemberSortOptions.dsoMsgHandlersLast");   // its value stays
        Enable(L"HiddenToolbars.mtEntityInsight", false);
    }

    // What is grouped can't come last as well.
    void Update() override {
        const bool grouped = IsChecked(L"MemberSortOptions.dsoGroupAccess");
        Enable(L"MemberSortOptions.dsoAccessLast", !grouped);
        if (grouped) Of<TCheckBox>(L"MemberSortOptions.dsoAccessLast").Checked = false;
        EnableFonts(*this);
    }

    void LoadOptions() override {
        TOptionsForm::LoadOptions();
        MendFontSize(*this);
    }
    void Accept() override { CheckFontSize(*this); }

protected:
    std::vector<TPersistent*> Objects() override { return {&MainOptions()}; }
};
}

void AddDisplayPage(TOptionPages& pages) { pages.Add<TLWQDisplayOptionsForm>(); }
