#pragma once
#include "rtl/settings/Options.h"
#include "sourcemodel/services/CodeItemSort.h"

enum TDetailsSortOption : uint8_t {
    dsoGroupAccess,
    dsoAccessLast,
    dsoMsgHandlersLast,
    dsoGroupCSFields,
    dsoGroupDispatchMethods
};
using TDetailsSortOptions = TSet<TDetailsSortOption>;
enum TLWQSortingHint : uint8_t { shShowHints, shDesignerClass, shDirectiveClass, shRecords, shModule };
using TLWQSortingHints = TSet<TLWQSortingHint>;
enum TRegionSortPosition : uint8_t { rspRegionsTop, rspRegionsBottom };
enum TLocalVarSortMode : uint8_t { vsmUnsorted, vsmVarName, vsmTypeName };
enum TLocalVarNormalizeMode : uint8_t { vnmUnchangedVars, vnmSplitVars, vnmCombineVars };

enum TSortingChange : uint8_t { sgOrder };   // the order that is expected of members has changed

// How members are sorted in the source.
class TSortingOptionsBase : public TOptionSet<TSortingChange> {
public:
    explicit TSortingOptionsBase(TSourceLanguageKind language) : Language(language) {}
    const TSourceLanguageKind Language;

    OPTION(TRegionSortPosition, RegionPosition, rspRegionsTop, sgOrder);
    OPTION(bool, SortInRegions, false);
    // Where the explorer tells that they are not sorted
    OPTION(TLWQSortingHints, SortingHints, {shShowHints}, sgOrder);

    bool ShowHints() const { return SortingHints->Has(shShowHints); }
    bool HintDesignerClass() const { return SortingHints->Has(shDesignerClass); }
    bool HintDirectiveClass() const { return SortingHints->Has(shDirectiveClass); }
    bool HintRecords() const { return SortingHints->Has(shRecords); }
};

class TPascalSortingOptions : public TSortingOptionsBase {
public:
    TPascalSortingOptions() : TSortingOptionsBase(lanPascal) {}
    OPTION(TMemberOrder, ClassIntfSortMode, moVisibilityKind, sgOrder);
    OPTION(TDetailsSortOptions, ClassIntfSortOptions, {}, sgOrder);
    OPTION(TMemberOrder, ClassImplSortMode, moKind, sgOrder);
    OPTION(TDetailsSortOptions, ClassImplSortOptions, {}, sgOrder);
    OPTION(TMemberOrder, ModuleIntfSortMode, moName, sgOrder);
    OPTION(TMemberOrder, ModuleImplSortMode, moCode, sgOrder);

    OPTION(bool, ForceSingleLineUses, false);
    OPTION(bool, CustomUsesWrapWidth, false);
    OPTION(int, UsesWrapWidth, 80, Between(20, 999));

    OPTION(TLocalVarSortMode, VarSortMode, vsmVarName);
    OPTION(TLocalVarNormalizeMode, VarNormalizeMode, vnmSplitVars);
    OPTION(bool, AlignVarsInColumns, false);
};

class TCSharpSortingOptions : public TSortingOptionsBase {
public:
    TCSharpSortingOptions() : TSortingOptionsBase(lanCSharp) {}
    OPTION(TMemberOrder, SortMode, moKindVisibility, sgOrder);
};

TPascalSortingOptions& PascalSortingOptions();
TCSharpSortingOptions& CSharpSortingOptions();
TSortingOptionsBase& SortingOptionsOf(TSourceLanguageKind);   // Pascal's when undefined

// Hears of changes in both languages.
class TSortingOptionsObserver {
public:
    explicit TSortingOptionsObserver(std::function<void(TSourceLanguageKind)> onChange)
        : OnChange(std::move(onChange)) {}
    bool Enabled = true;

private:
    void Changed(TSourceLanguageKind language) {
        if (Enabled) OnChange(language);
    }
    std::function<void(TSourceLanguageKind)> OnChange;
    TSortingOptionsBase::TObserver Pascal{PascalSortingOptions(), [this](auto) { Changed(lanPascal); }};
    TSortingOptionsBase::TObserver CSharp{CSharpSortingOptions(), [this](auto) { Changed(lanCSharp); }};
};
