#include "refactoring/DropOptions.h"
#include "ui/Actions.h"

std::optional<int> ChooseDropOption(const std::vector<TDropOption>& options) {
    if (options.empty()) return {};
    if (options.size() == 1) return options.front().Tag;
    std::optional<int> chosen;
    TMenu menu;
    for (auto& option : options) {
        if (option.Caption.empty()) {
            menu.push_back(Line);
            continue;
        }
        menu.emplace_back(Literal(option.Caption), [&chosen, tag = option.Tag] { chosen = tag; });
        menu.back().Action->Enabled = option.Enabled;
    }
    if (auto* action = Desktop->PopupOnScreen({}, menu)) action->Execute();
    return chosen;
}
