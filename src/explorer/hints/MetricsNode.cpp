/*
 * Puts together the Live Metrics tree for the front module: the messages of its parse first, then
 * the sorting hints, grouped by category at the end. Sorting hints are kept by module id along
 * with the model they were made from, and are made anew when that model is another one.
 */
#include "explorer/hints/MetricsNode.h"
#include "explorer/hints/SortingHints.h"
#include "session/MetricsOptions.h"
#include "session/TopModuleTracker.h"

void TKnownSortingHints::Forget(const TModuleInfo& module) {
    const auto known = Known.find(module.ModuleId);
    // A state change that keeps the model keeps its hints as well.
    if (known != Known.end() && known->second.Model != &module.ModuleItem()) Known.erase(known);
}

void TKnownSortingHints::AddOfFrontModule(TMessagesItem& hints) {
    auto& model = FrontModule().GetModuleItem();
    const auto module = ModuleCache().FindByFileName(FrontModule().GetFileName());
    THints unknown;
    // A front module that the cache doesn't know gets a local entry, so its hints are worked out
    // on each call.
    auto& known = module ? Known[module->ModuleId] : unknown;
    if (known.Model != &model) {
        TMessagesItem found;
        AddSortingHints(found, model, FrontModule().Designer(), TSortingCheck::AsHints);
        known = {&model, std::move(found.Messages)};
    }
    hints.Messages.insert(hints.Messages.end(), known.Messages.begin(), known.Messages.end());
}

void CollectLiveMetrics(TMessagesItem& hints, TKnownSortingHints& sorting) {
    hints.ClearMessages();
    hints.Assign(FrontModule().GetMetricsMessages());
    hints.Category = LiveMetrics;
    sorting.AddOfFrontModule(hints);
    if (hints.Messages.empty() && LiveMetricsOptions().ForceVisible)
        hints.AddMessage(L"No Live Metrics hints for this module", 0, msgInformation);
    hints.GroupByCategory();
}

bool IsOfLiveMetrics(const TCodeItem& messages) {
    const auto& outer = messages.Parent ? *messages.Parent : messages;
    return static_cast<const TMessagesItem&>(outer).Category == LiveMetrics;
}
