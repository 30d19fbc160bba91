#include "engine/editor/EntityLines.h"
#include "rtl/text/Format.h"
#include "sourcemodel/languages/KindCaptions.h"
#include "sourcemodel/model/Members.h"
#include <climits>

static std::wstring CaptionOf(const TCodeItem& item) {
    return item.Name.empty() ? std::wstring(KindCaption(item.Kind, item.GetLanguageKind())) : item.Name;
}

static const TCodeItem& RootOf(const TCodeItem& item) { return item.Parent ? RootOf(*item.Parent) : item; }

static bool BeginsIn(const TCodeItem& parent, const TCodeItem& except, int first, int end) {
    return std::any_of(parent.Children.begin(), parent.Children.end(), [&](auto& child) {
        if (child.get() == &except) return false;
        const int line = child->GetFirstLine();
        return (line >= first && line < end) || BeginsIn(*child, except, first, end);
    });
}

TTextRange OwnLines(const TCodeItem& item, const TConditionals& conditionals) {
    const int last = conditionals.LineCount() - 1;
    int first = std::clamp(item.GetFirstLine(), 0, last);
    int end = std::clamp(item.GetEndLine(), first, last) + 1;
    while (auto* cut = conditionals.CutBy(first, end)) {
        const int wholeFirst = std::min(first, cut->First()), wholeEnd = std::max(end, cut->Last() + 1);
        // Of a conditional that begins in the entity it has the other branches, too.
        const int foreign = cut->First() >= item.LineNr ? std::max(end, cut->Last()) : end;
        if (conditionals.HasCode(wholeFirst, first) || conditionals.HasCode(foreign, wholeEnd) ||
            BeginsIn(RootOf(item), item, end, wholeEnd))
            throw EZERavuvException(Format(L"%s and other code share %s", CaptionOf(item), cut->Text));
        first = wholeFirst < first ? conditionals.CommentAbove(wholeFirst) : first;
        end = wholeEnd;
    }
    return {{first, 0}, {end, 0}};
}

static bool EndsInSectionOf(const TCodeItem& container, const TConditionals::TConditional& conditional) {
    constexpr TCodeItems sections{ckModuleSection, ckCodeSection, ckVisibility, ckVariantSection};
    if (container.Kind != ckModule && conditional.First() <= container.LineNr) return false;
    if (conditional.Last() > container.GetEndLine()) return false;
    return std::none_of(container.Children.begin(), container.Children.end(), [&](auto& child) {
        return sections.Has(child->Kind) && child->LineNr >= conditional.First() && child->LineNr <= conditional.Last();
    });
}

static int LineOutside(TDirection direction, const TConditionals::TConditional& conditional) {
    return direction == drUp ? conditional.First() : conditional.Last() + 1;
}

int LineOutside(int line, TDirection direction, const TCodeItem& container, const TConditionals& conditionals) {
    for (auto& branch : conditionals.BranchesAt(line))
        if (EndsInSectionOf(container, *branch.Of)) return LineOutside(direction, *branch.Of);
    return line;
}

int LineForMove(const TCodeItem& item, const TCodeItem& target, TDirection direction,
                const TConditionals& conditionals) {
    const auto there = OwnLines(target, conditionals);
    const int line = direction == drUp ? there.Start.Line : there.End.Line;
    const auto own = conditionals.BranchesAt(OwnLines(item, conditionals).Start.Line);
    const auto around = conditionals.BranchesAt(line);
    const auto [left, entered] = std::mismatch(own.begin(), own.end(), around.begin(), around.end());
    auto refuse = [&](auto& conditional) {
        throw EZERavuvException(Format(L"Cannot move %s past %s", CaptionOf(item), conditional.Text));
    };
    if (left != own.end()) refuse(*left->Of);
    if (entered == around.end()) return line;
    if (!EndsInSectionOf(*target.Parent, *entered->Of)) refuse(*entered->Of);
    return LineOutside(direction, *entered->Of);
}

void MoveColumns(TCodeItem& item, TTextPos from, int endsFrom, TTextPos to) {
    auto move = [&](int& line, int& pos, int firstPos) {
        if (line != from.Line || pos < firstPos) return;
        line = to.Line;
        if (pos < INT_MAX) pos += to.Column - from.Column;   // else its "end" is missing
    };
    move(item.LineNr, item.ItemStartPos, from.Column + 1);
    move(item.HeaderEndLineValue, item.HeaderEndPos, endsFrom);
    move(item.EndLineValue, item.EndPos, endsFrom);
    if (item.BlockPos) {
        move(item.BlockPos->OpenLine, item.BlockPos->OpenColumn, from.Column + 1);
        move(item.BlockPos->CloseLine, item.BlockPos->CloseColumn, endsFrom + 1);
    }
    if (auto* routine = dynamic_cast<TProcItem*>(&item)) {
        move(routine->BeginLineValue, routine->BeginPos, from.Column + 1);
        move(routine->BodyEndLineValue, routine->BodyEndPos, from.Column + 1);
    }
    for (auto& child : item.Children)
        if (child->LineNr <= from.Line && child->GetEndLine() >= from.Line) MoveColumns(*child, from, endsFrom, to);
}
