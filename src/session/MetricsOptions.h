#pragma once
#include "rtl/settings/Options.h"
#include <climits>

// What the explorer has a hint about, while it reads a module.
enum TLWQMetric : uint8_t {
    mtLongMethods,
    mtLongParams,
    mtNestedProcs,
    mtLongLines,
    mtMagicNumbers,
    mtHardCodedStrings,
    mtTODOItems,
    mtWrappedDeclaration,
    mtClassInterface,
    mtUnwiredEventhandlers,   // of designed classes; needs a designer that knows the components
    mtWithStatements,
    mtAnonymousMethods
};
using TLWQMetrics = TSet<TLWQMetric>;

struct TMetricsSettings {
    TLWQMetrics Disabled;
    int LongLine, LongMethod, LongParams, NestedProcs;
};

enum TMetricsChange : uint8_t {
    mxHints,   // modules have them after their next parse
    mxDisplay
};

// Observers of the main options hear of what changes the explorer, as mcRebuildContents.
class TLWQLiveMetricsOptions : public TOptionSet<TMetricsChange> {
public:
    TLWQLiveMetricsOptions();

    OPTION(TLWQMetrics, DisabledMetrics, {}, mxHints);
    OPTION(int, LongLine, 128, mxHints, Between(1, INT_MAX));    // in characters; longer lines are too long
    OPTION(int, LongMethod, 50, mxHints, Between(1, INT_MAX));   // in lines; as many are too many
    OPTION(int, LongParams, 6, mxHints, Between(1, INT_MAX));    // as many are too many
    OPTION(int, NestedProcs, 3, mxHints, Between(1, INT_MAX));   // more are too many
    OPTION(bool, ForceVisible, true, mxDisplay);                 // also where there is no hint

    TMetricsSettings Settings() const;   // a copy: parsers read them on any thread

private:
    void Share();
    TMetricsSettings Shared;
    TObserver OwnObserver;
};
TLWQLiveMetricsOptions& LiveMetricsOptions();
