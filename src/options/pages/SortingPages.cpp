#include "options/pages/Pages.h"
#include "options/pages/RankTree.h"
#include "sourcemodel/languages/Languages.h"
#include "sourcemodel/services/CSCodeItemSort.h"
#include "sourcemodel/services/SortingOpts.h"

using namespace option_rows;

static constexpr TChoice ClassOrders[] = {{L"moCode", L"Unsorted"},
                                          {L"moName", L"Name"},
                                          {L"moVisibility", L"Visibility, Name"},
                                          {L"moKind", L"Kind, Name"},
                                          {L"moVisibilityKind", L"Visibility, Kind, Name"},
                                          {L"moKindVisibility", L"Kind, Visibility, Name"}};
static constexpr TChoice InterfaceOrders[] = {{L"moCode", L"Unsorted"}, {L"moName", L"Name"}};
static constexpr TChoice ImplementationOrders[] = {
    {L"moCode", L"Unsorted"}, {L"moName", L"Name"}, {L"moVisibility", L"Visibility, Name"}};
static constexpr TChoice RegionPositions[] = {{L"rspRegionsTop", L"Move regions to Top"},
                                              {L"rspRegionsBottom", L"Move regions to Bottom"}};
static constexpr TChoice VarOrders[] = {{L"vsmUnsorted", L"Source order (do not sort)"},
                                        {L"vsmVarName", L"Variable name"},
                                        {L"vsmTypeName", L"Variable type, name"}};
static constexpr TChoice VarForms[] = {{L"vnmUnchangedVars", L"Do not normalize var names"},
                                       {L"vnmSplitVars", L"Split combined var names"},
                                       {L"vnmCombineVars", L"Combine vars with the same type"}};
static constexpr TChoice UsesForms[] = {{L"False", L"Combine and &wrap units"}, {L"True", L"Each &unit on a new line"}};

static constexpr const wchar_t LastHint[] = L"The methods behind properties stand below all others.";
static constexpr const wchar_t MessagesHint[] = L"Methods that handle messages stand below all others.";
static constexpr const wchar_t HintsHint[] = L"The explorer lists the types whose members are not in this order.";
static constexpr const wchar_t DesignerHint[] = L"Also the classes that a designer keeps, such as forms.";
static constexpr const wchar_t DirectivesHint[] =
    L"Also classes in which compiler directives stand. Sorting would tear them apart.";
static constexpr const wchar_t RegionsHint[] = L"Where regions go when the members around them are sorted.";
static constexpr const wchar_t InRegionsHint[] = L"The members in a region are sorted, too.";

static constexpr TOptionRow PascalRows[] = {
    {Group, L"Default Class sorting"},
    {List, L"Sort Class Inter&face by", L"ClassIntfSortMode", ClassOrders,
     L"The order of members in the declaration of a class."},
    {Check, L"&Property access methods last", L"ClassIntfSortOptions", L"dsoAccessLast", LastHint},
    {Check, L"Message handlers &last", L"ClassIntfSortOptions", L"dsoMsgHandlersLast", MessagesHint},
    {List, L"Sort Class &Implementation by", L"ClassImplSortMode", ClassOrders,
     L"The order in which the methods of a class are implemented."},
    {Check, L"Property &access methods last", L"ClassImplSortOptions", L"dsoAccessLast", LastHint},
    {Check, L"Message &handlers last", L"ClassImplSortOptions", L"dsoMsgHandlersLast", MessagesHint},
    {Group, L"Default Module procedure sorting"},
    {List, L"&Sort Interface by", L"ModuleIntfSortMode", InterfaceOrders,
     L"The order of procedures in the interface of a unit."},
    {List, L"Sort Implementation &by", L"ModuleImplSortMode", ImplementationOrders,
     L"The order of procedures in the implementation of a unit."},
    {Group, L"Sorting hints"},
    {Check, L"Show sorting hints", L"SortingHints", L"shShowHints", HintsHint},
    {Check, L"Check &Designer classes (forms)", L"SortingHints", L"shDesignerClass", DesignerHint},
    {Check, L"Check Classes with c&ompiler directives", L"SortingHints", L"shDirectiveClass", DirectivesHint},
    {Check, L"Ch&eck Records", L"SortingHints", L"shRecords",
     L"Also records, whose order can matter to other programs."},
    {Check, L"Check &Module procedures", L"SortingHints", L"shModule"},
    {Check, L"Check Classes containing types", L"", L"NestedTypes",
     L"Classes in which types are declared can be neither checked nor sorted."},

    {NextColumn},
    {Group, L"Source Regions"},
    {List, L"How should &regions be treated", L"RegionPosition", RegionPositions, RegionsHint},
    {Check, L"Sort inside re&gions", L"SortInRegions", {}, InRegionsHint},
    {Group, L"Normalize and Sort local var options"},
    {List, L"Sort local &vars by", L"VarSortMode", VarOrders, L"The order of the local variables of a method."},
    {List, L"&Normalize var names", L"VarNormalizeMode", VarForms,
     L"Whether variables of one type share a declaration."},
    {Check, L"Align vars in columns", L"AlignVarsInColumns", {}, L"The types of the variables stand below each other."},
    {Group, L"Format unit uses clauses"},
    {Radio, L"", L"ForceSingleLineUses", UsesForms, L"How the units stand in a uses clause that was changed."},
    {Check,
     L"Custom wrap margin",
     L"CustomUsesWrapWidth",
     {},
     L"Uses clauses have a margin of their own, not that of other code."},
    {Number,
     L"&Columns",
     L"UsesWrapWidth",
     {20, 999, 2},
     L"Units that would stand behind this column go on in the next line."},
};

static constexpr TOptionRow CSharpRows[] = {
    {Group, L"Default Class sorting"},
    {List, L"&Sort by", L"SortMode", ClassOrders, L"The order of the members of a class."},
    {List, L"&Regions", L"RegionPosition", RegionPositions, RegionsHint},
    {Check, L"Sort inside regions", L"SortInRegions", {}, InRegionsHint},
    {Group, L"Sorting hints"},
    {Check, L"Show sorting &hints", L"SortingHints", L"shShowHints", HintsHint},
    {Check, L"Check &Designer classes (forms)", L"SortingHints", L"shDesignerClass", DesignerHint},
    {Check, L"Check Classes with &compiler directives", L"SortingHints", L"shDirectiveClass", DirectivesHint},
    {Check, L"Check &Structs", L"SortingHints", L"shRecords",
     L"Also structs, whose order can matter to other programs."},
    {NextColumn},
    {Group, L"Sorting Order Definition"},
};

static void EnableHints(const TOptionsForm& page) {
    for (auto hint : {L"shDesignerClass", L"shDirectiveClass", L"shRecords"})
        page.Enable(std::wstring(L"SortingHints.") + hint, page.IsChecked(L"SortingHints.shShowHints"));
}

namespace {
class TLWQSortOptionsForm : public TOptionsForm {
public:
    explicit TLWQSortOptionsForm(TPageControl& owner)
        : TOptionsForm(owner, {L"Sorting", L"PascalSorting", L"Pascal"}, PascalRows) {
        Enable(L"SortingHints.shModule", false);   // nobody can tell yet
        Enable(L".NestedTypes", false);            // and these can't be sorted
    }
    void Update() override { EnableHints(*this); }
    void ApplyChanges() override {
        PascalSortingOptions().Update([this] { TOptionsForm::ApplyChanges(); });
    }

protected:
    std::vector<TPersistent*> Objects() override { return {&PascalSortingOptions()}; }
};

class TLWQCSSortOptionsForm : public TOptionsForm {
public:
    explicit TLWQCSSortOptionsForm(TPageControl& owner)
        : TOptionsForm(owner, {L"Sorting", L"C#Sorting", L"C#"}, CSharpRows),
          Kinds(Make<TRankTree>(int(CSItemKindCount))), Visibilities(Make<TRankTree>(int(VisibilityCount))),
          Named(Make<TListView>(std::vector<TListView::TColumn>{{L"", 16}})) {
        auto titled = [this](const wchar_t* title, TRowView& view, int chars) {
            view.Chars = chars;
            view.Lines = 18;
            view.Hint = L"Drag an entry to the group where it belongs, or press Ctrl+Up or Ctrl+Down.";
            return Column(Make<TLabel>(title, &view), view);
        };
        Add(Row(titled(L"&Kind order definition", Kinds, 25), titled(L"&Visibility order definition", Visibilities, 18),
                titled(L"Kinds sorted on &Name", Named, 16)));
        Named.HasHeader = false;
        Named.Hint = L"These members stand in the order of their names, the others as they stood before.";
    }

    void Update() override { EnableHints(*this); }

    void LoadOptions() override {
        TOptionsForm::LoadOptions();
        auto& order = CSSortOrder();
        Kinds.Show(order.KindRanks, [](int kind) { return CSItemKindName(TCSItemKind(kind)); });
        Visibilities.Show(std::span(order.VisibilityRanks).first<VisibilityCount>(), [](int visibility) {
            return std::wstring(CSharp().VisibilityToText(TVisibility(visibility)));
        });
        std::vector<TListView::TRow> rows;
        for (size_t kind = 0; kind < CSItemKindCount; kind++) {
            TListView::TRow row{CSItemKindName(TCSItemKind(kind))};
            row.Check = order.AlphaKinds.Has(TCSItemKind(kind)) ? TCheck::On : TCheck::Off;
            rows.push_back(std::move(row));
        }
        Named.Rows = std::move(rows);
        Loaded = Order();
    }

    // The user's file is written only when there is something new to write.
    void ApplyChanges() override {
        CSharpSortingOptions().Update([this] {
            TOptionsForm::ApplyChanges();
            const auto order = Order();
            if (order == Loaded) return;
            SetSortOrder(order);
            CSharpSortingOptions().Changed(sgOrder);
            Loaded = order;
        });
    }

protected:
    std::vector<TPersistent*> Objects() override { return {&CSharpSortingOptions()}; }

private:
    static constexpr size_t VisibilityCount = scPublic + 1;   // C# has no others

    TCSSortOrder Order() const {
        TCSSortOrder order;
        std::ranges::copy(Kinds.Ranks(), order.KindRanks.begin());
        order.VisibilityRanks.fill(Visibilities.Ranks().back());
        std::ranges::copy(Visibilities.Ranks(), order.VisibilityRanks.begin());
        for (size_t kind = 0; kind < CSItemKindCount; kind++)
            order.AlphaKinds.Set(TCSItemKind(kind), Named.EntryOf(int(kind)).Check == TCheck::On);
        return order;
    }

    TRankTree &Kinds, &Visibilities;
    TListView& Named;
    TCSSortOrder Loaded;
};
}

void AddSortingPages(TOptionPages& pages) {
    pages.Add<TLWQSortOptionsForm>();
    pages.Add<TLWQCSSortOptionsForm>();
}
