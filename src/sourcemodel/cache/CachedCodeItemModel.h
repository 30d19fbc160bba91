#pragma once
#include "sourcemodel/cache/ModuleCache.h"

// Answers from the models that the module cache holds, and from what it knows of other modules. Only inherited methods
// are worth a parse.
struct TModCacheCodeItemModel : TCodeItemModel {
    std::unique_ptr<TDelegateItem> FindGlobalDelegate(std::wstring_view name, TSourceLanguageKind) override;
    TLines CollectGlobalDelegateNames(TSourceLanguageKind) override;
    TLines CollectTypeNames(TCodeItems kinds, TSourceLanguageKind) override;
    void CollectInheritedMethods(const TClassItem&, const TMethodItem&, TCodeItem& target) override;
    std::wstring FindDeclaringModule(TSourceLanguageKind, std::wstring_view typeName, TCodeItems kinds,
                                     bool bareName) override;
    TTypeLocationList FindTypes(TSourceLanguageKind, std::wstring_view name, TCodeItems kinds, TTypeSearch) override;
    TLines CollectUsedRoutines(const TModuleItem&, std::wstring_view name) override;
};

// The type that a module names, with its model as it is now: there, or in another file. Null: in none that can be read.
TClassItem* ReadNamedType(const TModuleItem&, const std::wstring& written, TCodeItems kinds);
