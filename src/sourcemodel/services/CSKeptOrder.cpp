#include "sourcemodel/services/CSKeptOrder.h"
#include "sourcemodel/model/CodeItems.h"
#include "sourcemodel/services/CSCodeItemSort.h"
#include "sourcemodel/tokens/CodeText.h"
#include <map>
#include <set>

using TMembers = std::vector<const TCodeItem*>;

static TMembers MembersInSource(const TCodeItem& type) {
    TMembers members;
    for (auto& child : type.Children)
        if (child->LineNr >= 0) members.push_back(child.get());
    std::ranges::stable_sort(members, [](auto* a, auto* b) { return CompareItemPositions(*a, *b) < 0; });
    return members;
}

namespace {
// What an initial value needs of its own type
struct TInitializerNeeds {
    std::set<std::wstring> Fields;
    bool RunsCode = false;   // which may use any field
};

class TInitializerNeedsReader {
public:
    explicit TInitializerNeedsReader(const TCodeItem& type);
    TInitializerNeeds NeedsOf(const std::wstring& initializer) const;

private:
    const std::wstring TypeName;
    std::set<std::wstring> Types, Members;   // names in the type: of what runs code behind "new", and anywhere
};
}

// Color of List<Color> and Color[]
static TLines ElementTypes(const std::wstring& collection) {
    const size_t arguments = collection.find(L'<');
    if (arguments == collection.npos && !collection.ends_with(L']')) return {};
    const auto text = arguments == collection.npos ? collection : collection.substr(arguments);
    TLines names;
    auto tokenizer = CreateCodeTokenizer(text, lanCSharp);
    while (tokenizer->NextToken() != tkEnd)
        if (CSharp().Validator().IsValidIdentifier(tokenizer->TokenText())) names.emplace_back(tokenizer->TokenText());
    return names;
}

// What stands in a list that begins empty may have been added there by its own constructor.
static TLines TypesThatMayAddThemselves(const TCodeItem& member) {
    if (CSItemKindOf(member) != csikStaticField) return {};
    auto& field = static_cast<const TFieldItem&>(member);
    const bool beginsEmpty = !field.Initializer.empty() && field.Initializer.find(L'{') == std::wstring::npos;
    return beginsEmpty ? ElementTypes(field.GetDataName()) : TLines();
}

TInitializerNeedsReader::TInitializerNeedsReader(const TCodeItem& type)
    : TypeName(CSharp().Validator().RemoveGenericSuffix(type.Name)), Types{TypeName} {
    for (auto& child : type.Children) {
        const auto name = CSharp().Validator().RemoveGenericSuffix(child->Name);
        if (ClassKinds.Has(child->Kind)) Types.insert(name);
        if (TCodeItems{ckMethod, ckProperty}.Has(child->Kind)) Members.insert(name);
        for (auto& element : TypesThatMayAddThemselves(*child))
            Types.insert(element);
    }
}

TInitializerNeeds TInitializerNeedsReader::NeedsOf(const std::wstring& initializer) const {
    TInitializerNeeds needs;
    std::wstring last, beforeLast;
    auto tokenizer = CreateCodeTokenizer(initializer, lanCSharp);
    tokenizer->SkipKinds = {tkComment, tkDirective};
    while (tokenizer->NextToken() != tkEnd) {
        const std::wstring word(tokenizer->TokenText());
        const bool isOthers = last == L"." && beforeLast != TypeName;
        const bool isCreated = beforeLast == L"new" && word != L"[";   // an array runs no constructor
        if (isCreated) needs.RunsCode = needs.RunsCode || Types.contains(last);
        if (tokenizer->TokenKind == tkWord && !isOthers && last != L"new") {
            needs.RunsCode = needs.RunsCode || Members.contains(word);
            needs.Fields.insert(word);
        }
        beforeLast = std::exchange(last, word);
    }
    return needs;
}

// A field whose value runs code keeps its place among all others. So those above it need no pair with those below it.
static void AddStaticFields(TCSKeptPairs& pairs, const TMembers& members, const TCodeItem& type) {
    const TInitializerNeedsReader reader(type);
    std::multimap<std::wstring, const TCodeItem*> above;
    TMembers sinceRunning;   // the last of them, and what stands below it
    const TCodeItem* lastRunning = nullptr;
    for (auto* member : members) {
        if (CSItemKindOf(*member) != csikStaticField) continue;
        auto& initializer = static_cast<const TFieldItem&>(*member).Initializer;
        if (initializer.empty()) continue;   // it is the same wherever it stands
        const auto needs = reader.NeedsOf(initializer);
        if (needs.RunsCode) {
            for (auto* field : sinceRunning)
                pairs.emplace_back(field, member);
            sinceRunning.clear();
        } else if (lastRunning)
            pairs.emplace_back(lastRunning, member);
        for (auto& name : needs.Fields)
            for (auto [field, end] = above.equal_range(name); field != end; ++field)
                pairs.emplace_back(field->second, member);
        if (needs.RunsCode) lastRunning = member;
        above.emplace(member->Name, member);
        sinceRunning.push_back(member);
    }
}

TCSKeptPairs CSKeptPairs(const TCodeItem& type) {
    TCSKeptPairs pairs;
    auto* item = dynamic_cast<const TClassItem*>(&type);
    if (!item) return pairs;
    const auto members = MembersInSource(type);
    if (item->Kind == ckRecord || item->Warnings.Has(cwLayout)) {
        const TCodeItem* above = nullptr;
        for (auto* member : members)
            if (item->IsInterface() || CSItemKindOf(*member) == csikInstanceField) {
                if (above) pairs.emplace_back(above, member);
                above = member;
            }
    }
    AddStaticFields(pairs, members, type);
    return pairs;
}

TCSKeptPairs CSBrokenPairs(const TCodeItem& type, const std::vector<TCodeItem*>& members) {
    std::map<const TCodeItem*, size_t> places;
    for (size_t i = 0; i < members.size(); i++)
        places[members[i]] = i;
    auto pairs = CSKeptPairs(type);
    std::erase_if(pairs, [&](auto& pair) {
        const bool isStatic = CSItemKindOf(*pair.second) == csikStaticField;   // then both are
        return !isStatic || places[pair.first] < places[pair.second];
    });
    return pairs;
}

size_t CSPlaceForValue(const TCodeItem& type, const std::vector<TCodeItem*>& members, const TCodeItem& field,
                       size_t wanted) {
    if (CSItemKindOf(field) != csikStaticField) return wanted;
    const auto& initializer = static_cast<const TFieldItem&>(field).Initializer;
    if (initializer.empty()) return wanted;
    const TInitializerNeedsReader reader(type);
    const auto needs = reader.NeedsOf(initializer);
    size_t first = 0, last = members.size();   // what the names tell
    size_t behindCode = 0, beforeCode = members.size();
    for (size_t i = 0; i < members.size(); i++) {
        if (CSItemKindOf(*members[i]) != csikStaticField) continue;
        const auto others = reader.NeedsOf(static_cast<const TFieldItem&>(*members[i]).Initializer);
        if (needs.Fields.contains(members[i]->Name)) first = i + 1;
        if (others.Fields.contains(field.Name)) last = std::min(last, i);
        if (needs.RunsCode) behindCode = i + 1;
        if (others.RunsCode) beforeCode = std::min(beforeCode, i);
    }
    if (needs.RunsCode)
        wanted = std::max(wanted, behindCode);
    else
        wanted = std::min(wanted, beforeCode);
    return std::max(first, std::min(wanted, last));
}

std::vector<size_t> OrderWithPairs(size_t count, const std::vector<std::pair<size_t, size_t>>& pairs) {
    std::vector<size_t> waitsFor(count), order;
    std::multimap<size_t, size_t> behind;
    for (auto [first, second] : pairs) {
        behind.emplace(first, second);
        waitsFor[second]++;
    }
    std::set<size_t> ready;
    for (size_t i = 0; i < count; i++)
        if (!waitsFor[i]) ready.insert(i);
    while (!ready.empty()) {
        const size_t next = ready.extract(ready.begin()).value();
        order.push_back(next);
        const auto [from, to] = behind.equal_range(next);
        for (auto each = from; each != to; ++each)
            if (!--waitsFor[each->second]) ready.insert(each->second);
    }
    for (size_t i = 0; i < count; i++)
        if (waitsFor[i]) order.push_back(i);   // pairs that contradict each other
    return order;
}

void SortMembersOf(const TCodeItem& type, std::vector<TCodeItem*>& members, TMemberOrder order) {
    SortCSMembers(members, order);
    std::map<const TCodeItem*, size_t> places;
    for (size_t i = 0; i < members.size(); i++)
        places[members[i]] = i;
    std::vector<std::pair<size_t, size_t>> pairs;
    for (auto [above, below] : CSKeptPairs(type))
        if (places.contains(above) && places.contains(below)) pairs.emplace_back(places[above], places[below]);
    const auto sorted = members;
    std::ranges::transform(OrderWithPairs(sorted.size(), pairs), members.begin(), [&](size_t i) { return sorted[i]; });
}
