#pragma once
#include "rtl/settings/Options.h"
#include "shared/EngineDefs.h"

enum THistoryChange : uint8_t {};   // whoever needs these options reads them when he does

// How the places are kept that the user comes back to.
class TLWQHistoryOptions : public TOptionSet<THistoryChange> {
public:
    // The history of navigation
    OPTION(bool, AddSampledMethods, true);                // methods come into it by themselves
    OPTION(int, SamplingThreshold, 5, Between(0, 180));   // once the caret has been in one for so many seconds
    OPTION(TCodeItems, Filter, {}, MethodsWithBodies);    // what comes into it when the explorer goes there
    OPTION(int, HistoryLimit, 200, Between(10, 1000));
    OPTION(int, DropDownCount, 16, Between(1, 40));   // entries in a menu
    OPTION(bool, AutoValidate, true);                 // each menu first forgets what no longer exists
    OPTION(bool, LogNavigation, false);

    OPTION(int, ExpirationDays, 30, Between(0, 180));   // until the favourites of an unused module are forgotten

private:
    static TCodeItems MethodsWithBodies(TCodeItems kinds) {
        constexpr TCodeItems methods{ckMethod, ckMethodImpl};
        return kinds * methods ? kinds + methods : kinds;
    }
};
TLWQHistoryOptions& HistoryOptions();
