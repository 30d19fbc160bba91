#pragma once
#include "sourcemodel/cache/ModuleCache.h"
#include "sourcemodel/services/SortingOpts.h"
#include <map>

inline constexpr wchar_t LiveMetrics[] = L"Live Metrics";   // the category above all others

// Classes have to be sorted to know whether they are: once for each parse of a module, and for each order.
class TKnownSortingHints {
public:
    void AddOfFrontModule(TMessagesItem&);

private:
    void Forget(const TModuleInfo&);   // what is known of a model that has been replaced
    struct THints {
        const TModuleItem* Model = nullptr;
        std::vector<TMessageDetails> Messages;
    };
    std::map<int, THints> Known;   // by the ids of their modules
    TSubject<TModuleInfo&>::TObserver ModuleObserver{ModuleCache().OnModuleStateChange,
                                                     [this](auto& module) { Forget(module); }};
    TSortingOptionsObserver OrderObserver{[this](auto) { Known.clear(); }};
};

// The hints about the front module, in a group for each category, as the explorer's tree shows them.
void CollectLiveMetrics(TMessagesItem&, TKnownSortingHints&);
bool IsOfLiveMetrics(const TCodeItem& messages);   // or of one of these groups
