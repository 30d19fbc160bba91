#include "sourcemodel/parsers/MissingEnd.h"
#include "rtl/text/Chars.h"
#include <algorithm>

static TLines IndentationsOf(const std::wstring& text) {
    TLines lines = SplitLines(text);
    for (auto& line : lines)
        line.erase(std::ranges::find_if(line, [](wchar_t c) { return !IsA(c, chBlank); }), line.end());
    return lines;
}

// In C# members stand deeper than their type, in Pascal no member stands further to the left. Where tabs and blanks are
// mixed nobody can tell.
static bool IsOutside(std::wstring_view member, std::wstring_view type, bool isCSharp) {
    return type.starts_with(member) && (isCSharp || member.size() < type.size());
}

// Its own "end" was found, or that of what contains it: whatever its layout, it lacks nothing.
static bool IsComplete(const TCodeItem& type) {
    for (const TCodeItem* item = &type; item->Kind != ckModule; item = item->Parent)
        if (item->EndPos == INT32_MAX) return false;
    return true;
}

std::optional<TMissingEnd> FindMissingEnd(const TModuleItem& module, const std::wstring& text) {
    const auto indentations = IndentationsOf(text);
    std::optional<TMissingEnd> first;
    for (auto* type : module.AllItems()) {
        if (!ClassKinds.Has(type->Kind) || type->LineNr < 0 || IsComplete(*type)) continue;
        const auto& indentation = indentations[size_t(type->LineNr)];
        const auto outside = std::ranges::find_if(type->Children, [&](auto& member) {
            return member->LineNr > type->GetHeaderEndLine() &&
                   IsOutside(indentations[size_t(member->LineNr)], indentation, module.IsCSharp());
        });
        if (outside == type->Children.end()) continue;
        const int nextLine = (*outside)->GetFirstLine();
        if (!first || nextLine < first->NextLine) first = {type->LineNr, nextLine};
    }
    return first;
}
