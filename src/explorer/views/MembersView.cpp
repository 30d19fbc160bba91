#include "explorer/views/MembersView.h"
#include "controls/FilterBars.h"
#include "engine/editor/PropertyLinks.h"
#include "rtl/text/Letters.h"
#include "session/MainOptions.h"
#include "sourcemodel/parsers/CSharpDesignInfo.h"
#include "sourcemodel/services/Preferences.h"
#include <algorithm>

bool MatchesSearch(std::wstring_view name, std::wstring_view search) {
    auto& options = SearchBarOptions();
    const bool caseSensitive = options.CaseSensitive;
    const auto text = caseSensitive ? std::wstring(name) : LowerLetters(std::wstring(name));
    const auto wanted = caseSensitive ? std::wstring(search) : LowerLetters(std::wstring(search));
    return options.SubStrings ? text.find(wanted) != text.npos : text.starts_with(wanted);
}

static TCodeItems KindsFor(const TCodeItem& container, const TMemberFilter& filter) {
    static constexpr TCodeItems types = DelegateKinds + TCodeItems{ckEnum};
    if (container.IsCSharp()) {
        static constexpr TCodeItems always = DelegateKinds + TCodeItems{ckModuleSection, ckUses,      ckEnumValue,
                                                                        ckUnhandledType, ckProcedure, ckVariantSection};
        return filter.Kinds + always + (filter.Containers ? ContainerKinds : TCodeItems());
    }
    TCodeItems kinds = container.Kind == ckModule ? TCodeItems{ckProcedure} : filter.Kinds;
    if (container.Kind == ckEnum) kinds = kinds + ckEnumValue;
    if (filter.Types) kinds = kinds + types;
    if (filter.UnhandledTypes) kinds = kinds + ckUnhandledType;
    if (filter.Containers) kinds = kinds + ContainerKinds;
    return kinds;
}

static bool IsImplementation(const TCodeItem& item) {
    auto* routine = dynamic_cast<const TProcItem*>(&item);
    return routine && routine->DeclRef;
}

namespace {
// One filling of the members list.
class TMembersBuilder {
public:
    TMembersBuilder(TCodeItem& container, const TMemberFilter& filter, TDesignerInterface& designer)
        : Container(container), Filter(filter), Designer(designer), Kinds(KindsFor(container, filter)),
          Cache(container.GetLanguageKind()) {}

    TDisplayCache Build();

private:
    TDisplayCache InSourceOrder();
    bool IsShown(TCodeItem&) const;
    void ApplyDesigner();
    void GroupDispatchMethods();
    TCodeItem* DispatchMethodOf(const TCodeItem& event) const;
    void AddLocalProcs();
    void AddSections();
    void GroupCSharpAccessors();

    TCodeItem& Container;
    const TMemberFilter& Filter;
    TDesignerInterface& Designer;
    const TCodeItems Kinds;
    TDisplayCache Cache;
};
}

TDisplayCache TMembersBuilder::Build() {
    auto& options = MainOptions();
    if (auto* type = dynamic_cast<TClassItem*>(&Container)) type->EnsurePropertyLinks();
    if (Filter.Mode != rmOff) return InSourceOrder();
    for (auto& child : Container.Children)
        if (IsShown(*child)) Cache.Add(*child);
    ApplyDesigner();

    Cache.SortMode = options.DetailsSortMode;
    Cache.SortOptions = options.MemberSortOptions;
    Cache.FavoritesFirst = options.FavoritesToTop;
    Cache.ReverseVisibility = Container.Kind == ckModule && !Container.IsCSharp();
    Cache.Sort();
    if (Container.IsCSharp()) {
        if (Filter.Accessors) GroupCSharpAccessors();
        return std::move(Cache);
    }
    GroupDispatchMethods();
    if (Filter.LocalProcs) AddLocalProcs();
    AddSections();
    return std::move(Cache);
}

static bool HasBody(const TCodeItem& item) {
    auto* routine = dynamic_cast<const TProcItem*>(&item);
    return routine && (routine->ImplRef || (item.Kind == ckProcedure && !item.IsPublic()));
}

static int LineOfBody(const TCacheItem& row) {
    auto* routine = static_cast<const TProcItem*>(row.Item);
    return routine->ImplRef ? routine->ImplRef->LineNr : routine->LineNr;
}

TDisplayCache TMembersBuilder::InSourceOrder() {
    for (auto& child : Container.Children)
        if (!IsImplementation(*child) && !Filter.Fixed.Has(child->Kind)) Cache.Add(*child);
    if (Filter.Mode == rmImplementations) {
        std::erase_if(Cache.Rows, [](auto& row) { return !HasBody(*row.Item); });
        std::ranges::stable_sort(Cache.Rows, {}, LineOfBody);
    }
    return std::move(Cache);
}

bool TMembersBuilder::IsShown(TCodeItem& item) const {
    if (IsImplementation(item)) return false;
    if (!Filter.Search.empty() && !MatchesSearch(item.Name, Filter.Search)) return false;
    const bool accessor = ServedProperty(item) != nullptr;
    const bool exclusive = MainOptions().ExclusiveAccessFilter && accessor && Filter.Accessors;
    if (!exclusive && !Kinds.Has(item.Kind)) return false;
    if (accessor && !Filter.Accessors) return false;
    const bool hasVisibilities = bool(Container.GetLanguage().ClassifierOfItemKind(Container.Kind).Visibilities);
    if (hasVisibilities && !ShowsVisibilityOf(item, Filter.Visibilities)) return false;
    return Filter.InRegions || !item.GetModule()->IsInRegion(item);
}

// What the designer keeps has pictures of its own, or is hidden.
void TMembersBuilder::ApplyDesigner() {
    const auto design = Container.Kind == ckClass ? Designer.DesignClassKind(Container.Name) : dkNone;
    if (design == dkNone) return;
    auto* info = dynamic_cast<TDotNetDesignInfo*>(Container.GetModule()->DesignInfo());
    const bool splitControls = info && MainOptions().SplitControls;
    std::erase_if(Cache.Rows, [&](TCacheItem& row) {
        if (auto* field = dynamic_cast<TFieldItem*>(row.Item); field && Designer.IsComponentField(*field)) {
            const bool isControl = splitControls && info->Controls.contains(field->Name);
            row.Picture = isControl ? TPicture::Control : TPicture::Component;
            return isControl ? !Filter.Controls : !Filter.Components;
        }
        if (auto* method = dynamic_cast<TMethodItem*>(row.Item); method && Designer.IsEventHandler(*method)) {
            if (MainOptions().SplitEventHandlers) row.Picture = TPicture::EventHandler;
            return !Filter.EventHandlers;
        }
        return false;
    });
}

// Pascal

// DoClick fires OnClick.
TCodeItem* TMembersBuilder::DispatchMethodOf(const TCodeItem& event) const {
    static constexpr std::wstring_view on = L"On";
    const auto name = StartsText(on, event.Name) ? event.Name.substr(on.size()) : event.Name;
    const std::wstring preferred = PreferencesOf(lanPascal).EventDispatchPrefix;
    for (auto& prefix : {preferred, std::wstring(), std::wstring(L"Do")}) {
        auto* method = dynamic_cast<TMethodItem*>(Container.FindChild(prefix + name, ckMethod));
        if (method && ProcedureMethodKind(method->MethodKind) == mkProcedure) return method;
    }
    return nullptr;
}

void TMembersBuilder::GroupDispatchMethods() {
    if (Cache.SortMode == moCode || !Cache.SortOptions.Has(dsoGroupDispatchMethods)) return;
    std::map<const TCodeItem*, TCodeItem*> methods;   // and their events
    for (auto& row : Cache.Rows) {
        auto* event = dynamic_cast<TEventItem*>(row.Item);
        if (!event || event->HasDirective(prOverride)) continue;
        auto* method = DispatchMethodOf(*event);
        if (method && Cache.IndexOfItem(method) >= 0) methods.emplace(method, event);
    }
    if (methods.empty()) return;

    std::map<const TCodeItem*, TCacheItem> ofEvent;
    std::erase_if(Cache.Rows, [&](TCacheItem& row) {
        auto found = methods.find(row.Item);
        if (found == methods.end()) return false;
        row.Indented = true;
        ofEvent.emplace(found->second, row);
        return true;
    });
    std::vector<TCacheItem> rows;
    for (auto& row : Cache.Rows) {
        rows.push_back(row);
        if (auto found = ofEvent.find(row.Item); found != ofEvent.end()) rows.push_back(found->second);
    }
    Cache.Rows = std::move(rows);
}

static void AddLocalProcsOf(TProcItem& routine, std::vector<TCacheItem>& rows) {
    for (auto& child : routine.ImplOrSelf().Children) {
        auto* local = dynamic_cast<TProcData*>(child.get());
        if (!local || local->DeclRef) continue;
        rows.emplace_back(*local);
        AddLocalProcsOf(*local, rows);
    }
}

void TMembersBuilder::AddLocalProcs() {
    std::vector<TCacheItem> rows;
    for (auto& row : Cache.Rows) {
        rows.push_back(row);
        if (auto* routine = dynamic_cast<TProcItem*>(row.Item)) AddLocalProcsOf(*routine, rows);
    }
    Cache.Rows = std::move(rows);
}

void TMembersBuilder::AddSections() {
    if (!Filter.Search.empty()) return;
    TCodeItems kinds;
    if (Container.Kind == ckModule) kinds = {ckModuleSection, ckUses};
    if (Container.Kind == ckRecord) kinds = ckVariantSection;
    for (auto& child : Container.Children)
        if (kinds.Has(child->Kind)) Cache.Add(*child);
}

// C#: the field behind a property, its getter and its setter stand below it.

void TMembersBuilder::GroupCSharpAccessors() {
    const bool grouped = Cache.SortMode != moCode && Cache.SortOptions.Has(dsoGroupCSFields);
    auto comesWithProperty = [&](const TCodeItem& item) {
        auto* property = ServedProperty(item);
        return item.Kind == ckField && property && (IsShown(*property) || !Kinds.Has(ckField));
    };
    std::vector<TCacheItem> rows;
    for (auto& row : Cache.Rows) {
        if (grouped && comesWithProperty(*row.Item)) continue;
        rows.push_back(row);
        auto* property = dynamic_cast<TPropertyItem*>(row.Item);
        if (!property) continue;
        auto& links = property->GetLinksAs<TCSharpPropertyLinks>();
        auto add = [&](TCodeItem* item) {
            if (!item) return;
            auto& accessor = rows.emplace_back(*item);
            accessor.Indented = true;
            if (item->Kind == ckField) return;
            accessor.Picture = accessor.Info = TPicture::None;
            accessor.NameOnly = true;
            if (item->Visibility == property->Visibility) accessor.Visibility = TPicture::None;
        };
        auto* field = links.StateField;
        const bool showsField = field && (MainOptions().ExclusiveAccessFilter ||
                                          (Kinds.Has(ckField) && Filter.Visibilities.Has(field->Visibility)));
        if (grouped && showsField) add(field);
        for (auto* access : {&links.Read, &links.Write})
            if (access->Item && access->Item->Parent == property) add(access->Item);
    }
    Cache.Rows = std::move(rows);
}

TDisplayCache MembersOf(TCodeItem& container, const TMemberFilter& filter, TDesignerInterface& designer) {
    designer.BeginQuery();
    auto rows = TMembersBuilder(container, filter, designer).Build();
    designer.EndQuery();
    return rows;
}

// The whole module

TDisplayCache FindInModule(TModuleItem& module, const TMemberFilter& filter) {
    TCodeItems kinds = filter.Kinds;
    if (filter.Kinds.Has(ckMethod)) kinds = kinds + ckProcedure;
    if (filter.Types) kinds = kinds + DelegateKinds + TCodeItems{ckEnum};
    if (filter.UnhandledTypes) kinds = kinds + ckUnhandledType;

    std::vector<TCodeItem*> containers;
    module.CollectTypes(containers, ClassKinds);
    if (!module.IsCSharp()) containers.push_back(&module);

    auto matches = [&](const TCodeItem& item) { return MatchesSearch(item.Name, filter.Search); };
    TDisplayCache cache(module.GetLanguageKind());
    for (auto* container : containers) {
        std::vector<TCodeItem*> members;
        for (auto& child : container->Children) {
            const bool wanted = kinds.Has(child->Kind) && ShowsVisibilityOf(*child, filter.Visibilities);
            if (wanted && !IsImplementation(*child) && matches(*child)) members.push_back(child.get());
        }
        const bool shown = !members.empty() || (filter.Containers && matches(*container));
        if (!shown) continue;
        cache.Add(*container);
        SortItems(members, CompareItemNames);
        for (auto* member : members)
            cache.Add(*member).Indented = true;
    }
    return cache;
}
