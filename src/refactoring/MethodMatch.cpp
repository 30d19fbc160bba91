#include "refactoring/MethodMatch.h"
#include "sourcemodel/services/ParamLists.h"
#include <map>

TMethodKey MethodKeyOf(TMemberItem& item) {
    const auto language = item.GetLanguageKind();
    const std::wstring type = L"+" + item.GetDataName();
    if (auto* method = dynamic_cast<TMethodItem*>(&item)) {
        const std::wstring result = std::wstring(MethodKindToText(method->MethodKind)) + type;
        const bool isOperator = method->MethodKind == mkOperator;   // these can differ by their results alone
        return {&item, item.Name, ParamSignature(method->Parameters, language) + (isOperator ? L"+" + result : L""),
                result};
    }
    if (auto* property = dynamic_cast<TPropertyItem*>(&item))
        return {&item, item.Name, ParamSignature(property->IsIndexer() ? property->ArrayStr : L"", language), L""};
    if (auto* clause = dynamic_cast<TResClauseItem*>(&item))
        return {&item, clause->ImplMethod, ParamSignature(L"", language),
                std::wstring(MethodKindToText(clause->MethodKind)) + type};
    return {&item, item.Name, L"", L""};
}

namespace {
// All members of one name
class TMatchGroup {
public:
    TMatchGroup(const TSourceLanguage& language, std::vector<TMethodPair>& pairs) : Language(language), Pairs(pairs) {}
    std::vector<const TMethodKey*> Left, Right;
    bool AreDoubtful = false;   // some were paired only because nothing else was left
    bool AreRepeated() const;   // two of one side have the same parameters
    void Match();

private:
    bool IsTrivial() const { return Left.empty() || Right.empty() || (Left.size() == 1 && Right.size() == 1); }
    void Pair(size_t left, size_t right);
    template <class F> void PairWhere(F isPair);
    void PairTheRest();

    const TSourceLanguage& Language;
    std::vector<TMethodPair>& Pairs;
};
}

bool TMatchGroup::AreRepeated() const {
    for (auto* side : {&Left, &Right})
        for (auto* a : *side)
            for (auto* b : *side)
                if (a != b && Language.SameIdentifier(a->Signature, b->Signature)) return true;
    return false;
}

void TMatchGroup::Pair(size_t left, size_t right) {
    auto take = [](auto& side, size_t i) -> TMemberItem* {
        if (i >= side.size()) return nullptr;
        auto* item = side[i]->Item;
        side.erase(side.begin() + std::ptrdiff_t(i));
        return item;
    };
    auto* item = take(Left, left);
    Pairs.push_back({item, take(Right, right)});
}

template <class F> void TMatchGroup::PairWhere(F isPair) {
    for (size_t left = 0; left < Left.size();) {
        auto right = std::find_if(Right.begin(), Right.end(), [&](auto* key) { return isPair(*Left[left], *key); });
        if (right == Right.end())
            left++;
        else
            Pair(left, size_t(right - Right.begin()));
    }
}

void TMatchGroup::PairTheRest() {
    while (!Left.empty() || !Right.empty())
        Pair(0, 0);
}

void TMatchGroup::Match() {
    if (IsTrivial()) return PairTheRest();
    PairWhere([&](auto& a, auto& b) { return Language.SameIdentifier(a.Signature, b.Signature); });
    if (IsTrivial()) return PairTheRest();
    auto isUnique = [&](auto& side, auto& key) {
        return 1 == std::count_if(side.begin(), side.end(),
                                  [&](auto* other) { return Language.SameIdentifier(other->Result, key.Result); });
    };
    PairWhere([&](auto& a, auto& b) {
        return Language.SameIdentifier(a.Result, b.Result) && isUnique(Left, a) && isUnique(Right, b);
    });
    AreDoubtful = !Left.empty() || !Right.empty();
    PairTheRest();
}

std::vector<TMethodPair> MatchMethods(const std::vector<TMethodKey>& left, const std::vector<TMethodKey>& right,
                                      TSourceLanguageKind languageKind, const TMethodMatchError& onError) {
    auto& language = LanguageOfKind(languageKind);
    auto before = [&](const std::wstring& a, const std::wstring& b) { return language.CompareIdentifiers(a, b) < 0; };
    std::vector<TMethodPair> pairs;
    std::map<std::wstring, TMatchGroup, decltype(before)> groups(before);
    for (auto& key : left)
        groups.try_emplace(key.Name, language, pairs).first->second.Left.push_back(&key);
    for (auto& key : right)
        groups.try_emplace(key.Name, language, pairs).first->second.Right.push_back(&key);
    for (auto& [name, group] : groups) {
        const bool repeated = group.Left.size() + group.Right.size() > 2 && group.AreRepeated();
        group.Match();
        if (onError && repeated) onError(L"Cannot match overloaded methods with identical parameter signatures", name);
        if (onError && group.AreDoubtful) onError(L"Cannot unambiguously match overloaded methods", name);
    }
    return pairs;
}
