#include "ui/toolbars/ActionGroups.h"
#include <algorithm>

static void CheckAll(const TActionGroup& group, bool check) {
    for (auto* action : group)
        action->Checked = check;
}

void ClickFilter(const TActionGroup& group, TAction& clicked) {
    TKey held = Desktop->Held() & (kCtrl | kShift);
    if (held == (kCtrl | kShift))
        CheckAll(group, true);
    else if (held == kCtrl && clicked.Checked)
        CheckOnly(group, clicked);
}

void ShowAllFilters(const TActionGroup& group) {
    if (Desktop->Held() & (kCtrl | kShift)) {
        for (auto* action : group)
            action->Checked = !action->Checked;
        return;
    }
    CheckAll(group, !std::all_of(group.begin(), group.end(),
                                 [](auto* action) { return action->Checked || !action->Visible; }));
}

void CheckOnly(const TActionGroup& group, TAction& checked) {
    for (auto* action : group)
        action->Checked = action == &checked;
}
