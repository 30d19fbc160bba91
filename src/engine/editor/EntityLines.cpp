#include "engine/editor/EntityLines.h"
#include "rtl/text/Format.h"
#include "sourcemodel/languages/KindCaptions.h"
#include "sourcemodel/model/Members.h"
#include <climits>
#include <map>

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

TSharedConditions::TSharedConditions(const TItemList& items, const TConditionals& conditionals)
    : Conditionals(conditionals), Items(items), OtherCode(size_t(conditionals.LineCount()) + 1) {
    std::vector<bool> isOwn(OtherCode.size());
    for (auto* item : items)
        for (int line = std::max(item->GetFirstLine(), 0); line <= item->GetEndLine() && line < int(isOwn.size());
             line++)
            isOwn[size_t(line)] = true;
    for (int line = 0; line < conditionals.LineCount(); line++) {
        const bool isOther = !isOwn[size_t(line)] && conditionals.HasCode(line, line + 1) &&
                             !conditionals.HasOnlyTypeWord(line);
        OtherCode[size_t(line) + 1] = OtherCode[size_t(line)] + isOther;
    }
}

bool TSharedConditions::IsShared(const TConditionals::TConditional& conditional) const {
    const bool hasOwnLines = std::ranges::none_of(conditional.Directives,
                                                  [&](int line) { return Conditionals.HasCode(line, line + 1); });
    return hasOwnLines && OtherCode[size_t(conditional.Last())] == OtherCode[size_t(conditional.First())];
}

static TSharedConditions::TBranches AllBranches(const TCodeItem& item, const TConditionals& conditionals) {
    if (item.LineNr < 0) return {};
    return conditionals.BranchesAt(OwnLines(item, conditionals).Start.Line);
}

TSharedConditions::TBranches TSharedConditions::Of(const TCodeItem& item) const {
    auto branches = AllBranches(item, Conditionals);
    std::erase_if(branches, [&](auto& branch) { return !IsShared(*branch.Of); });
    return branches;
}

bool TSharedConditions::Loses(const TCodeItem& item, const std::wstring& directive) const {
    return std::ranges::any_of(AllBranches(item, Conditionals), [&](auto& branch) {
        return !IsShared(*branch.Of) && SameText(branch.Of->Text, directive);
    });
}

void TSharedConditions::CheckKeeps(const TCodeItem& body, const std::wstring& directive) const {
    if (Loses(body, directive))
        throw EZERavuvException(Format(L"The implementation of %s shares %s with other code, and would lose it",
                                       CaptionOf(body), directive));
}

TSharedConditions::TDirectives TSharedConditions::Around(const TCodeItem& item, const TLines& source) const {
    TDirectives directives;
    for (auto& [conditional, number] : Of(item)) {
        for (int i = 0; i < number; i++)
            directives.Above.push_back(source[size_t(conditional->Directives[size_t(i)])]);
        directives.Below.insert(directives.Below.begin(), source[size_t(conditional->Last())]);
    }
    return directives;
}

TLines TSharedConditions::TDirectives::Around(const TLines& lines) const {
    auto all = Above;
    all.insert(all.end(), lines.begin(), lines.end());
    all.insert(all.end(), Below.begin(), Below.end());
    return all;
}

TTextRange TSharedConditions::LinesOf(const TCodeItem& item) const {
    const auto branches = Of(item);
    if (branches.empty()) return OwnLines(item, Conditionals);
    return {{branches.front().Of->First(), 0}, {branches.front().Of->Last() + 1, 0}};
}

bool TSharedConditions::GoesAlong(const TCodeItem& item) const {
    const auto own = Of(item);
    if (own.empty()) return false;
    const auto end = std::ranges::find(Items, &item);
    return std::any_of(Items.begin(), end, [&](auto* other) {
        const auto branches = Of(*other);
        return !branches.empty() && branches.front().Of == own.front().Of;
    });
}

void TSharedConditions::CheckBranches() const {
    std::map<const TConditionals::TConditional*, std::pair<int, const TCodeItem*>> known;
    for (auto* item : Items) {
        for (auto& branch : AllBranches(*item, Conditionals)) {
            if (IsShared(*branch.Of)) continue;
            const auto& [number, other] = known.try_emplace(branch.Of, branch.Number, item).first->second;
            if (number == branch.Number) continue;
            const auto first = CaptionOf(*other), second = CaptionOf(*item);
            const auto both = first == second ? L"The implementations of " + first : first + L" and " + second;
            throw EZERavuvException(
                Format(L"%s stand in different branches of %s, which holds other code, too", both, branch.Of->Text));
        }
    }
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
    const int outside = LineOutside(direction, *entered->Of);
    const bool isInEntity = std::ranges::any_of(target.Parent->Children, [=](auto& child) {   // {$ENDIF} begin ... end;
        return child->LineNr < outside && child->GetEndLine() >= outside;
    });
    if (isInEntity || !EndsInSectionOf(*target.Parent, *entered->Of)) refuse(*entered->Of);
    return outside;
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
