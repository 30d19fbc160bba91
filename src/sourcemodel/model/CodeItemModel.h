#pragma once
#include "rtl/system/Services.h"
#include "sourcemodel/services/CachedTypes.h"

enum TTypeSearch : uint8_t { tsByName, tsByAncestor, tsByInterface };

// Answers what one module cannot know alone. The module cache brings the real one; this one knows nothing.
struct TCodeItemModel : TService<TCodeItemModel> {
    virtual ~TCodeItemModel() = default;
    virtual std::unique_ptr<TDelegateItem> FindGlobalDelegate(std::wstring_view /*name*/, TSourceLanguageKind) {
        return nullptr;
    }
    virtual TLines CollectGlobalDelegateNames(TSourceLanguageKind) { return {}; }
    virtual TLines CollectTypeNames(TCodeItems /*kinds*/, TSourceLanguageKind) { return {}; }
    // Adds the methods that a class inherits and that are of the same kind as "method" to "target", as copies.
    virtual void CollectInheritedMethods(const TClassItem& /*item*/, const TMethodItem& /*method*/,
                                         TCodeItem& /*target*/) {}
    // The file that declares a type, or only its bare name; empty when none does.
    virtual std::wstring FindDeclaringModule(TSourceLanguageKind, std::wstring_view /*typeName*/, TCodeItems /*kinds*/,
                                             bool /*bareName*/) {
        return {};
    }
    // The types of that name, or those that name it as their ancestor or among their interfaces.
    virtual TTypeLocationList FindTypes(TSourceLanguageKind, std::wstring_view /*name*/, TCodeItems /*kinds*/,
                                        TTypeSearch) {
        return {};
    }
    // The parameters of each routine of that name in the units that a Pascal module uses.
    virtual TLines CollectUsedRoutines(const TModuleItem&, std::wstring_view /*name*/) { return {}; }
};
inline TCodeItemModel& CodeItemModel() { return TCodeItemModel::Get(); }
