/*
 * Puts what a type or module declares and implements into the order that the user's options ask
 * for, as far as the code allows it. PascalSortOrder picks the options and drives the rest; the
 * sort compares visibility, section word, kind and name, with the source position as the last
 * resort. A type's declarations then pass through TNeeds, a graph of what must stand below what.
 * Routines pass through TRoutineRuns instead, which lets them change places only within a stretch
 * that no other declaration cuts. The lists are rearranged in place and keep their length.
 */
#include "sourcemodel/services/PascalCodeItemSort.h"
#include "rtl/text/Chars.h"
#include "rtl/text/Letters.h"
#include "sourcemodel/languages/Languages.h"
#include "sourcemodel/model/Module.h"
#include "sourcemodel/model/PropertyItems.h"
#include "sourcemodel/model/Types.h"
#include <array>
#include <map>
#include <unordered_set>

TVisibility PlainVisibility(const TCodeItem& item) { return item.GetLanguage().FromPreferences(item.Visibility); }

int RankOfSection(const TCodeItem& section) {
    if (section.Name.empty() && PlainVisibility(section) == section.Visibility) return 0;
    return section.Visibility < scPublic ? -1 : 1;
}

namespace {
TMemberCategory CategoryOfField(const TFieldItem& field) {
    if (field.FieldKind == fkConst) return caConstant;
    return field.FieldKind == fkStatic ? caStaticField : caField;
}

// The options are asked before the kind of method, so a method that is both accessor and message
// handler counts as an accessor when both are set. PropRef must be up to date by then, which
// PascalSortOrder sees to.
TMemberCategory CategoryOfMethod(const TMethodItem& method, TDetailsSortOptions options) {
    if (options.Has(dsoAccessLast) && method.PropRef) return caAccessor;
    if (options.Has(dsoMsgHandlersLast) && method.GetBindingKind() == bkMessage) return caMessageHandler;
    switch (method.MethodKind) {
    case mkConstructor: return caConstructor;
    case mkDestructor: return caDestructor;
    case mkOperator: return caOperator;
    default: return caRoutine;
    }
}

const TCodeItem& DeclarationOf(const TCodeItem& item) {
    if (!TCodeItems{ckProcedure, ckMethod, ckMethodImpl}.Has(item.Kind)) return item;
    auto* declaration = static_cast<const TProcItem&>(item).DeclRef;
    return declaration ? *declaration : item;
}

// Those of one property stand together, the getter first.
int CompareAccessors(const TCodeItem& a, const TCodeItem& b) {
    // Both need a PropRef; Compare makes sure of it by coming here only for two members of
    // category caAccessor. An empty data name compares as true and so goes behind.
    auto& first = static_cast<const TMemberItem&>(a);
    auto& second = static_cast<const TMemberItem&>(b);
    if (const int order = first.PropRef->CompareName(*second.PropRef)) return order;
    return CompareValues(first.GetDataName().empty(), second.GetDataName().empty());
}

using TItemList = std::vector<TCodeItem*>;

// Which of Delphi's words for their visibility the members of types stand below.
class TSectionWords {
public:
    // Reads a type at the first question about one of its members and notes it in Known even when
    // nothing was found, so a long list costs one pass per type.
    int RankOf(const TCodeItem& declaration) {
        if (declaration.Parent && Known.insert(declaration.Parent).second) Read(*declaration.Parent);
        const auto found = Ranks.find(&declaration);
        return found == Ranks.end() ? 0 : found->second;
    }

private:
    void Read(const TCodeItem& type);
    std::unordered_set<const TCodeItem*> Known;
    std::unordered_map<const TCodeItem*, int> Ranks;   // of those that don't stand below the plain word
};

void TSectionWords::Read(const TCodeItem& type) {
    const bool hasOthers = std::ranges::any_of(
        type.Children, [](auto& child) { return child->Kind == ckVisibility && RankOfSection(*child) != 0; });
    if (!hasOthers) return;
    TItemList items;
    for (auto& child : type.Children)
        items.push_back(child.get());
    // A section word holds for what follows it, so the walk needs source order. With strict
    // private, FA, private, FB it stores -1 for FA and nothing for FB, as the second word sets the
    // rank back to 0.
    SortItems(items, CompareItemPositions);
    int rank = 0;
    for (auto* item : items) {
        if (item->Kind == ckVisibility) rank = RankOfSection(*item);
        if (rank) Ranks[item] = rank;
    }
}

struct TSortedMember {
    TCodeItem* Item;
    const TCodeItem* Declaration;
    bool HasVisibility;
    TMemberCategory Category;
    int Word;
};

// The first criterion that differs decides. Members without a visibility lead, and among
// themselves they compare by kind even in an order by name. With moKindVisibility the kind
// outranks the visibility; in the other orders that use both, the visibility and its word come
// first. 0 leaves the decision to the caller.
int Compare(const TSortedMember& a, const TSortedMember& b, TMemberOrder order) {
    if (a.HasVisibility != b.HasVisibility) return a.HasVisibility ? 1 : -1;
    const bool byVisibility = order != moName && order != moKind;
    const bool byCategory = !a.HasVisibility || order >= moKind;
    const int categories = byCategory ? CompareValues(a.Category, b.Category) : 0;
    if (categories && order == moKindVisibility) return categories;
    if (byVisibility) {
        if (const int visibilities = CompareValues(PlainVisibility(*a.Declaration), PlainVisibility(*b.Declaration)))
            return visibilities;
        if (const int words = CompareValues(a.Word, b.Word)) return words;
    }
    if (categories) return categories;
    if (byCategory && a.Category == caAccessor)
        if (const int accessors = CompareAccessors(*a.Declaration, *b.Declaration)) return accessors;
    return CompareItemNames(*a.Item, *b.Item);
}
}

TMemberCategory PascalMemberCategory(const TCodeItem& item, TDetailsSortOptions options) {
    switch (item.Kind) {
    case ckUses: return caUses;
    case ckNameSpace: return caNameSpace;
    case ckDelegate:
    case ckFunctionPointer:
    case ckMethodReference: return caDelegate;
    case ckEnum: return caEnum;
    case ckProcedure: return caRoutine;
    case ckField: return CategoryOfField(static_cast<const TFieldItem&>(item));
    case ckMethod:
    case ckMethodImpl: return CategoryOfMethod(static_cast<const TMethodItem&>(DeclarationOf(item)), options);
    case ckProperty: return caProperty;
    case ckEvent: return caEvent;
    case ckResClause: return caResolution;
    default: return ClassKinds.Has(item.Kind) ? caClass : caField;
    }
}

void SortPascalMembers(TItemList& members, TMemberOrder order, TDetailsSortOptions options) {
    if (order == moCode) return SortItems(members, CompareItemPositions);
    TSectionWords words;
    std::vector<TSortedMember> sorted;
    for (auto* item : members) {
        auto& declaration = DeclarationOf(*item);
        // An implementation counts as having a visibility even if its own is scDefault, or it
        // would be put among the members that must lead. Which visibility it is, Compare reads
        // from the declaration.
        const bool hasVisibility = item->Visibility != scDefault || item->Kind == ckMethodImpl;
        sorted.push_back(
            {item, &declaration, hasVisibility, PascalMemberCategory(*item, options), words.RankOf(declaration)});
    }
    // Members that compare equal, such as overloads, fall back to their source positions, so the
    // order of the incoming list has no influence.
    std::ranges::stable_sort(sorted, [=](auto& a, auto& b) {
        const int difference = Compare(a, b, order);
        return difference ? difference < 0 : CompareItemPositions(*a.Item, *b.Item) < 0;
    });
    std::ranges::transform(sorted, members.begin(), &TSortedMember::Item);
}

// What a member names

template <class F> static void ForEachName(std::wstring_view code, F take) {
    // Hands over each name in lower case, so callers can compare with ==. A run that starts with a
    // digit is passed over whole: "FLeft, 10" yields only fleft. The last step skips a character
    // that belongs to no name; without it the loop would not end.
    for (size_t at = 0; at < code.size();) {
        const size_t start = at;
        while (at < code.size() && IsIdentChar(code[at]))
            at++;
        if (at > start && IsIdentStart(code[start])) take(LowerLetters(std::wstring(code.substr(start, at - start))));
        if (at == start) at++;
    }
}

static std::array<const std::wstring*, 5> TextsOf(const TPropertyItem& property) {
    return {&property.ReadSpec, &property.WriteSpec, &property.IndexStr, &property.StorageStr, &property.DefaultStr};
}

// One name in common is enough: a field declared as "FLeft, FTop" is named by a property that
// reads FTop.
bool NamesMember(const TPropertyItem& property, const TCodeItem& member) {
    bool found = false;
    ForEachName(member.Name, [&](auto name) {   // a field may have several
        for (auto* text : TextsOf(property))
            ForEachName(*text, [&](auto each) { found = found || each == name; });
    });
    return found;
}

namespace {
// Waiting holds the edges between groups, Missing counts those still open. KeepLayout and
// FindNames add edges; Order uses the counts up, so it comes last and runs once.
class TNeeds {
public:
    explicit TNeeds(const std::vector<TItemList>& groups);
    void KeepLayout(const TClassItem& type, const TItemList& wanted);
    void FindNames();
    std::vector<size_t> Order();

private:
    struct TMember {
        const TCodeItem* Item;
        size_t Group;
    };
    struct TGroup {
        std::vector<size_t> Waiting;   // groups that need this one
        int Missing = 0;               // of those that this one needs
        bool IsReached = false;
    };
    using TNames = std::unordered_multimap<std::wstring, const TMember*>;
    void Need(const TMember& member, const TMember& needed);
    void NeedNames(const TMember& member, std::wstring_view code, const TNames& names);
    void Take(size_t group);

    // KeepLayout and the name tables point into this vector, so it must not grow after the
    // constructor.
    std::vector<TMember> Members;
    std::vector<TGroup> Groups;
    std::vector<size_t> Taken;
};
}

TNeeds::TNeeds(const std::vector<TItemList>& groups) : Groups(groups.size()) {
    for (size_t group = 0; group < groups.size(); group++)
        for (auto* item : groups[group])
            Members.push_back({item, group});
}

// Where no word says what a member is, it stays above all others.
void TNeeds::Need(const TMember& member, const TMember& needed) {
    // A group moves as a whole, so needs within it don't count. A pair may be entered twice, as by
    // a property that reads and writes one field: Waiting and Missing both grow by two, and Take
    // counts both down again.
    const bool mustLead = member.Item->Visibility == scDefault && needed.Item->Visibility != scDefault;
    if (member.Group == needed.Group || mustLead) return;
    Groups[needed.Group].Waiting.push_back(member.Group);
    Groups[member.Group].Missing++;
}

void TNeeds::NeedNames(const TMember& member, std::wstring_view code, const TNames& names) {
    if (names.empty()) return;
    ForEachName(code, [&](auto name) {
        const auto [first, last] = names.equal_range(name);
        for (auto named = first; named != last; ++named)
            Need(member, *named->second);
    });
}

static bool IsField(const TCodeItem& item, TFieldKind kind) {
    return item.Kind == ckField && static_cast<const TFieldItem&>(item).FieldKind == kind;
}

// Others know the fields of some types by their places in memory, and the methods of some interfaces by their numbers.
void TNeeds::KeepLayout(const TClassItem& type, const TItemList& wanted) {
    const bool isKnown = type.Kind == ckRecord || type.Kind == ckObject || type.Warnings.Has(cwLayout);
    if (!isKnown) return;
    std::vector<const TMember*> kept;
    for (auto& member : Members)
        if (type.IsInterface() || IsField(*member.Item, fkInstance)) kept.push_back(&member);
    std::ranges::sort(kept, [](auto* a, auto* b) { return CompareItemPositions(*a->Item, *b->Item) < 0; });
    std::unordered_map<const TCodeItem*, size_t> places;
    for (auto* item : wanted)
        places.emplace(item, places.size());
    // Linking neighbours is enough, the chain holds the rest. A member that wanted doesn't list
    // reads as place 0, so an empty wanted binds each pair. If the source has A, B and wanted has
    // B, A, the places are 1 and 0, the test fails and the two may swap.
    for (size_t i = 1; i < kept.size(); i++)
        if (places[kept[i - 1]->Item] <= places[kept[i]->Item]) Need(*kept[i], *kept[i - 1]);
}

// Everybody can use a constant, and a property its field and its methods.
void TNeeds::FindNames() {
    // Both tables are filled before any text is searched, since a name may be declared below its
    // use.
    TNames all, constants;
    for (auto& member : Members)
        if (TCodeItems{ckField, ckMethod}.Has(member.Item->Kind))
            ForEachName(member.Item->Name, [&](auto name) {
                all.emplace(name, &member);
                if (IsField(*member.Item, fkConst)) constants.emplace(name, &member);
            });
    for (auto& member : Members) {
        if (auto* property = dynamic_cast<const TPropertyItem*>(member.Item))
            for (auto* text : TextsOf(*property))
                NeedNames(member, *text, all);
        if (constants.empty()) continue;
        NeedNames(member, static_cast<const TMemberItem*>(member.Item)->GetDataName(), constants);
        if (auto* field = dynamic_cast<const TFieldItem*>(member.Item))
            NeedNames(member, field->Initializer, constants);
        if (auto* method = dynamic_cast<const TMethodItem*>(member.Item))
            NeedNames(member, method->Parameters, constants);
    }
}

// Releases the groups that waited only for this one, but just those that Order has already come
// to. The others keep their own turn, which holds the result close to the given order.
void TNeeds::Take(size_t group) {
    Taken.push_back(group);
    for (size_t next : Groups[group].Waiting) {
        Groups[next].Missing--;
        if (!Groups[next].Missing && Groups[next].IsReached) Take(next);
    }
}

// If group 0 of three needs group 2, it is held back, 1 and 2 are taken, and 2 releases 0: the
// result is 1, 2, 0.
std::vector<size_t> TNeeds::Order() {
    for (size_t i = 0; i < Groups.size(); i++) {
        Groups[i].IsReached = true;
        if (!Groups[i].Missing) Take(i);
    }
    // Groups in a circle, and those that wait for one, never get down to 0. They follow in the
    // given order, so the result still has each index once.
    for (size_t i = 0; i < Groups.size(); i++)   // those that need each other
        if (Groups[i].Missing) Taken.push_back(i);
    return Taken;
}

std::vector<size_t> OrderBelowNeeds(const std::vector<TItemList>& groups, const TItemList& wanted) {
    TNeeds needs(groups);
    // The first member speaks for all, so the groups must come from one type. If the first group
    // is empty, only names count and no layout is kept.
    const auto* owner = groups.empty() || groups[0].empty() ? nullptr : groups[0][0]->Parent;
    if (auto* type = dynamic_cast<const TClassItem*>(owner)) needs.KeepLayout(*type, wanted);
    needs.FindNames();
    return needs.Order();
}

static void PutBelowNeeds(TItemList& members) {
    std::vector<TItemList> groups;
    for (auto* member : members)
        groups.push_back({member});
    const auto order = OrderBelowNeeds(groups);
    std::ranges::transform(order, members.begin(), [&](size_t place) { return groups[place][0]; });
}

// Runs

static bool IsDeclaredAbove(const TCodeItem& item) {
    // What is declared elsewhere can be called from above its body, so moving the body cuts nobody
    // off. A procedure without DeclRef is known only to what stands below it.
    return item.Kind == ckMethodImpl || (item.Kind == ckProcedure && static_cast<const TProcItem&>(item).DeclRef);
}

static bool EndsRun(const TCodeItem& item) {
    auto* routine = dynamic_cast<const TProcItem*>(&item);
    return routine && routine->EndsRun;
}

TRoutineRuns::TRoutineRuns(const TModuleItem& module) {
    TItemList items;
    for (auto& child : module.Children)
        if (child->LineNr >= 0) items.push_back(child.get());
    SortItems(items, CompareItemPositions);
    size_t interruptions = 0;
    for (auto* item : items) {
        Places.emplace(item, Places.size());
        Interruptions.push_back(interruptions);
        // An item is counted after its own entry is written, so each entry has only the
        // interruptions above it. A method body, a constant and another body get 0, 0 and 1.
        if (!IsDeclaredAbove(*item) || EndsRun(*item)) interruptions++;
    }
}

std::vector<TItemList> TRoutineRuns::Of(const TItemList& routines) const {
    std::map<size_t, const TCodeItem*> wanted;   // by their places
    for (auto* routine : routines)
        if (const auto place = Places.find(routine); place != Places.end()) wanted.emplace(place->second, routine);

    std::unordered_map<const TCodeItem*, size_t> runs;
    size_t run = 0, next = 0;   // interruptions above the next one of this run
    for (auto [place, routine] : wanted) {
        // A different count means that something foreign stands in between. A wanted procedure
        // without a declaration adds its own 1 to next, so the routine behind it stays in the run.
        // One with EndsRun adds nothing although the constructor counted it, so a new run starts
        // behind it.
        if (Interruptions[place] != next) run++;
        runs[routine] = run;
        const bool isInterruption = !IsDeclaredAbove(*routine) && !EndsRun(*routine);   // not to others that are wanted
        next = Interruptions[place] + isInterruption;
    }
    // Run 0 stays empty when something already interrupts above the first routine, hence the
    // erasing below. Filling from routines, not from wanted, keeps the order of the list within
    // each run.
    std::vector<TItemList> found(run + 1);
    for (auto* routine : routines)
        if (const auto own = runs.find(routine); own != runs.end()) found[own->second].push_back(routine);
    std::erase_if(found, [](auto& each) { return each.empty(); });
    return found;
}

static void SortImplementations(const TModuleItem* module, TItemList& routines, TMemberOrder order,
                                TDetailsSortOptions options, const TRoutineRuns* known) {
    const auto former = routines;
    SortPascalMembers(routines, order, options);
    if (!module || routines == former) return;
    TItemList sorted;
    // Runs follow each other as in the source, each sorted inside. Routines without a place are
    // missing from them; the shorter list is then not taken over, so none gets lost.
    for (auto& run : known ? known->Of(routines) : TRoutineRuns(*module).Of(routines))
        sorted.insert(sorted.end(), run.begin(), run.end());
    if (sorted.size() == routines.size()) routines = sorted;
}

TPascalListsSorted PascalSortOrder(TCodeItem& container, TItemList& declarations, TItemList& implementations,
                                   const TRoutineRuns* known) {
    auto& options = PascalSortingOptions();
    TMemberOrder intfOrder = options.ModuleIntfSortMode, implOrder = options.ModuleImplSortMode;
    TDetailsSortOptions intfOptions, implOptions;
    auto* type = dynamic_cast<TClassItem*>(&container);
    if (type) {
        intfOrder = options.ClassIntfSortMode;
        implOrder = options.ClassImplSortMode;
        intfOptions = options.ClassIntfSortOptions;
        implOptions = options.ClassImplSortOptions;
        // The categories depend on PropRef, so the links are renewed before either list is sorted.
        if ((intfOptions + implOptions).Has(dsoAccessLast)) type->UpdatePropertyLinks();
    }
    if (intfOrder != moCode && !type)
        SortImplementations(container.GetModule(), declarations, intfOrder, intfOptions, known);
    if (intfOrder != moCode && type) {
        // The sort comes first, as it knows nothing of needs and would undo what PutBelowNeeds has
        // arranged.
        SortPascalMembers(declarations, intfOrder, intfOptions);
        PutBelowNeeds(declarations);
    }
    if (implOrder != moCode) SortImplementations(container.GetModule(), implementations, implOrder, implOptions, known);
    return {intfOrder != moCode, implOrder != moCode};
}
