#include "sourcemodel/cache/CachedCodeItemModel.h"
#include "shared/files/FileUtil.h"
#include "sourcemodel/services/NamedTypes.h"
#include <set>

// Calls the function for each type of the language that stands in no other type. Those of a namespace count.
template <class F> static void ForTopLevelTypes(TSourceLanguageKind language, TCodeItems kinds, F take) {
    for (auto& [place, module] : ModuleCache().All()) {
        if (module->ModuleItem().GetLanguageKind() != language) continue;
        for (auto* type : module->ModuleItem().AllItems())
            if (kinds.Has(type->Kind) && !type->GetOwnerClass()) take(*type);
    }
}

static TLines LinesOf(const std::set<std::wstring, TNoCase>& names) { return {names.begin(), names.end()}; }

TLines TModCacheCodeItemModel::CollectGlobalDelegateNames(TSourceLanguageKind language) {
    std::set<std::wstring, TNoCase> names;
    ForTopLevelTypes(language, ckDelegate, [&](auto& type) { names.insert(type.Name); });
    return LinesOf(names);
}

TLines TModCacheCodeItemModel::CollectTypeNames(TCodeItems kinds, TSourceLanguageKind language) {
    std::set<std::wstring, TNoCase> names;
    ForTopLevelTypes(language, kinds, [&](auto& type) { names.insert(type.Name); });
    for (auto& [fileName, module] : ModuleCache().KnownModules.Modules(language))
        for (auto& type : module.Types.Items())
            if (kinds.Has(type.Kind)) names.insert(type.Name);
    return LinesOf(names);
}

std::unique_ptr<TDelegateItem> TModCacheCodeItemModel::FindGlobalDelegate(std::wstring_view name,
                                                                          TSourceLanguageKind language) {
    for (auto& module : ModuleCache().FindModulesWithType(name)) {
        if (module->ModuleItem().GetLanguageKind() != language) continue;
        for (auto* type : module->ModuleItem().AllItems())
            if (type->Kind == ckDelegate && SameText(type->Name, name) && !type->GetOwnerClass()) {
                auto copy = std::make_unique<TDelegateItem>();
                copy->SetLanguage(&LanguageOfKind(language));
                copy->Assign(*type);
                return copy;
            }
    }
    return nullptr;
}

static std::wstring FileThatDeclares(TSourceLanguageKind language, std::wstring_view name, TCodeItems kinds) {
    for (auto& module : ModuleCache().FindModulesWithType(name)) {
        auto& item = module->ModuleItem();
        if (item.GetLanguageKind() == language && item.FindItemByArityName(name, kinds)) return module->FileName;
    }
    return ModuleCache().KnownModules.FindDeclaringModule(language, name, kinds);
}

std::wstring TModCacheCodeItemModel::FindDeclaringModule(TSourceLanguageKind language, std::wstring_view name,
                                                         TCodeItems kinds, bool bareName) {
    auto fileName = FileThatDeclares(language, name, kinds);
    return bareName ? ExtractFileNameOnly(fileName) : fileName;
}

static bool Fits(const TCodeItem& type, std::wstring_view name, TTypeSearch search) {
    auto* item = dynamic_cast<const TClassItem*>(&type);
    return item && (search == tsByAncestor ? item->HasAncestor(name) : item->ImplementsInterface(name));
}

TTypeLocationList TModCacheCodeItemModel::FindTypes(TSourceLanguageKind language, std::wstring_view name,
                                                    TCodeItems kinds, TTypeSearch search) {
    TTypeLocationList found;
    kinds = kinds * ClassKinds;
    auto look = [&](const TModuleInfo& module) {
        auto& item = module.ModuleItem();
        if (item.GetLanguageKind() != language) return;
        if (search == tsByName) {
            if (auto* type = item.FindItemByArityName(name, kinds))
                found.push_back({CachedTypeOf(*type), module.FileName});
        } else
            for (auto* type : item.AllItems())
                if (kinds.Has(type->Kind) && Fits(*type, name, search))
                    found.push_back({CachedTypeOf(*type), module.FileName});
    };
    if (search == tsByName)
        for (auto& module : ModuleCache().FindModulesWithType(name))
            look(*module);
    else
        for (auto& [place, module] : ModuleCache().All())
            look(*module);
    ModuleCache().KnownModules.FindTypes(language, name, kinds, search, found);
    return found;
}

TLines TModCacheCodeItemModel::CollectUsedRoutines(const TModuleItem& user, std::wstring_view name) {
    const auto scopes = ScopesUsedBy(user);
    const auto isUsed = [&](const TModuleItem& unit) {
        return !unit.IsCSharp() && std::ranges::any_of(scopes, [&](auto& scope) { return SameText(scope, unit.Name); });
    };
    TLines parameters;
    for (auto& [place, module] : ModuleCache().All()) {
        if (!isUsed(module->ModuleItem())) continue;
        for (auto& child : module->ModuleItem().Children)
            if (child->Kind == ckProcedure && child->IsPublic() && child->SameName(name))
                parameters.push_back(static_cast<const TProcItem&>(*child).Parameters);
    }
    return parameters;
}

// Of several files the first may have lost the type since it was read.
TClassItem* ReadNamedType(const TModuleItem& module, const std::wstring& written, TCodeItems kinds) {
    if (auto* known = FindNamedType(module, written, kinds)) return dynamic_cast<TClassItem*>(known);
    for (auto& place : FindNamedTypeElsewhere(module, written, kinds)) {
        auto other = ModuleCache().FindOrAdd(place.FileName);
        if (!other) continue;
        auto* type = FindTypeIn(ModuleCache().GetParsedModule(*other), place.Name, place.Scope, kinds);
        if (type) return dynamic_cast<TClassItem*>(type);
    }
    return nullptr;
}

void TModCacheCodeItemModel::CollectInheritedMethods(const TClassItem& item, const TMethodItem& method,
                                                     TCodeItem& target) {
    // Looking for an ancestor may parse the module of both: all that is needed of them is copied first.
    auto& language = item.GetLanguage();
    const auto itemKind = item.Kind;
    const auto methodKind = NormalizeMethodKind(method.MethodKind);
    const bool anyName = methodKind == mkConstructor || methodKind == mkDestructor;
    const std::wstring name = method.Name;

    std::set<std::wstring, TNoCase> visited;
    const TClassItem* type = &item;
    for (bool added = false; !added;) {
        const auto ancestor = type->Ancestor;
        auto* module = type->GetModule();
        if (ancestor.empty() || !module || !visited.insert(ancestor).second) return;
        type = ReadNamedType(*module, ancestor, itemKind);
        if (!type) return;
        for (auto& child : type->Children) {
            auto* inherited = dynamic_cast<TMethodItem*>(child.get());
            if (!inherited || NormalizeMethodKind(inherited->MethodKind) != methodKind) continue;
            if (!anyName && !language.SameIdentifier(inherited->Name, name)) continue;
            target.Add<TMethodItem>().Assign(*inherited);
            added = true;
        }
    }
}
