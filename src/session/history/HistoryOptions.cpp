/*
 * Creates the one shared set of options on first use.
 */
#include "session/history/HistoryOptions.h"

TLWQHistoryOptions& HistoryOptions() {
    static TLWQHistoryOptions options;
    return options;
}
