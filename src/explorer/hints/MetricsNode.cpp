#include "explorer/hints/MetricsNode.h"
#include "explorer/hints/SortingHints.h"
#include "session/MetricsOptions.h"
#include "session/TopModuleTracker.h"

void CollectLiveMetrics(TMessagesItem& hints) {
    hints.ClearMessages();
    hints.Assign(FrontModule().GetMetricsMessages());
    hints.Category = LiveMetrics;
    AddSortingHints(hints, FrontModule().GetModuleItem(), FrontModule().Designer(), TSortingCheck::AsHints);
    if (hints.Messages.empty() && LiveMetricsOptions().ForceVisible)
        hints.AddMessage(L"No Live Metrics hints for this module", 0, msgInformation);
    hints.GroupByCategory();
}

bool IsOfLiveMetrics(const TCodeItem& messages) {
    const auto& outer = messages.Parent ? *messages.Parent : messages;
    return static_cast<const TMessagesItem&>(outer).Category == LiveMetrics;
}
