#include "engine/text/OneBranch.h"
#include "engine/text/Conditionals.h"

TLines OneBranchOfEach(const TLines& source, const TConditionals& conditionals, TTextPos pos) {
    auto lines = source;
    if (!conditionals.AreMatched) return lines;
    for (auto& item : conditionals.Items) {
        auto& directives = item.Directives;
        auto end = std::ranges::upper_bound(directives, pos.Line);   // of the branch that stays
        if (end == directives.begin() || end == directives.end()) end = directives.begin() + 1;
        for (auto next = directives.begin() + 1; next != directives.end(); ++next)
            if (next != end && next[-1] < *next)   // else both stand in one line
                std::fill(lines.begin() + next[-1] + 1, lines.begin() + *next, std::wstring());
    }
    return lines;
}
