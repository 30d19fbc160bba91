#include "sourcemodel/services/NamedTypes.h"
#include "shared/files/FileUtil.h"
#include "sourcemodel/languages/Languages.h"
#include "sourcemodel/model/Module.h"
#include <algorithm>

std::wstring ScopeOf(const TCodeItem& type) {
    const auto name = type.GetFullArityName();
    const size_t own = type.GetArityName().size();
    if (name.size() > own) return name.substr(0, name.size() - own - 1);
    const auto* module = type.GetModule();
    return module && !module->IsCSharp() ? module->Name : std::wstring();
}

// "Collections.Stack" is System.Collections.Stack, but not My.Stack.
static bool IsIn(const std::wstring& scope, const std::wstring& qualifier, const TSourceLanguage& language) {
    if (qualifier.empty() || language.SameIdentifier(scope, qualifier)) return true;
    const size_t length = qualifier.size() + 1;
    return scope.size() > length && language.SameIdentifier(scope.substr(scope.size() - length), L"." + qualifier);
}

TCodeItem* FindTypeIn(const TModuleItem& module, std::wstring_view arityName, const std::wstring& endOfScope,
                      TCodeItems kinds) {
    if (arityName.empty()) return nullptr;   // some type may have no name yet
    auto& language = module.GetLanguage();
    for (auto* type : module.AllItems())
        if (kinds.Has(type->Kind) && language.SameIdentifier(type->GetArityName(), arityName) &&
            IsIn(ScopeOf(*type), endOfScope, language))
            return type;
    return nullptr;
}

TCodeItem* FindNamedType(const TModuleItem& module, std::wstring_view written, TCodeItems kinds) {
    auto& names = module.GetLanguage().Validator();
    return FindTypeIn(module, names.UnqualifiedArityName(written), names.SplitQualifiedName(written).Qualifier, kinds);
}

TClassItem* AncestorOf(const TClassItem& type) {
    auto* ancestor = dynamic_cast<TClassItem*>(FindNamedType(*type.GetModule(), type.Ancestor, type.Kind));
    return ancestor == &type ? nullptr : ancestor;
}

static void AddScopes(const TCodeItem& item, TLines& own, TLines& used) {
    for (auto& child : item.Children) {
        if (child->Kind == ckNameSpace) {
            AddScopes(*child, own, used);
            auto name = child->GetFullName();
            own.push_back(name);
            for (size_t dot = name.rfind(L'.'); dot != name.npos; dot = name.rfind(L'.')) {
                name.resize(dot);
                own.push_back(name);
            }
        }
        auto* clause = dynamic_cast<const TUsesClause*>(child.get());
        if (!clause || !clause->Name.empty()) continue;
        for (auto unit = clause->Units.rbegin(); unit != clause->Units.rend(); ++unit)
            used.push_back(unit->Name);
    }
}

TLines ScopesUsedBy(const TModuleItem& module) {
    TLines scopes, used;
    AddScopes(module, scopes, used);
    scopes.insert(scopes.end(), used.begin(), used.end());
    return scopes;
}

// using Forms = System.Windows.Forms;
static std::wstring WithoutAlias(const TModuleItem& module, const std::wstring& qualifier) {
    for (auto& child : module.Children)
        if (auto* clause = dynamic_cast<const TUsesClause*>(child.get()); clause && clause->Name == qualifier)
            return clause->UsesList;
    return qualifier;
}

TTypeLocationList FindNamedTypeElsewhere(const TModuleItem& module, std::wstring_view written, TCodeItems kinds) {
    auto& language = module.GetLanguage();
    const auto name = language.Validator().UnqualifiedArityName(written);
    auto places = CodeItemModel().FindTypes(module.GetLanguageKind(), name, kinds, tsByName);
    places.RemoveDuplicateModules(false);
    places.RemoveModule(module.FileName);

    auto qualifier = language.Validator().SplitQualifiedName(written).Qualifier;
    if (module.IsCSharp() && !qualifier.empty()) qualifier = WithoutAlias(module, qualifier);
    std::erase_if(places, [&](auto& place) { return !place.Scope.empty() && !IsIn(place.Scope, qualifier, language); });

    const auto scopes = ScopesUsedBy(module);
    const auto rankOf = [&](const TTypeLocationItem& place) {
        const auto isMeant = [&](auto& scope) {
            return language.SameIdentifier(scope, place.Scope) ||
                   (!module.IsCSharp() && SameText(scope, ExtractFileNameOnly(place.FileName)));
        };
        return std::ranges::find_if(scopes, isMeant) - scopes.begin();
    };
    std::ranges::stable_sort(places, std::less(), rankOf);
    return places;
}
