#include "session/MetricsOptions.h"
#include "session/MainOptions.h"
#include "sourcemodel/tokens/LanguageMode.h"

TLWQLiveMetricsOptions& LiveMetricsOptions() {
    static TLWQLiveMetricsOptions options;
    return options;
}

TLWQLiveMetricsOptions::TLWQLiveMetricsOptions()
    : OwnObserver(*this, [this](TChanges changes) {
          if (changes.Has(mxHints)) Share();
          if (changes.Has(mxDisplay)) MainOptions().Changed(mcRebuildContents);
      }) {
    Share();
}

TMetricsSettings TLWQLiveMetricsOptions::Settings() const {
    std::lock_guard lock(ParsingLock());
    return Shared;
}

void TLWQLiveMetricsOptions::Share() {
    std::lock_guard lock(ParsingLock());
    Shared = {DisabledMetrics, LongLine, LongMethod, LongParams, NestedProcs};
}
