#include "refactoring/csharp/MemberSorter.h"
#include "engine/text/Conditionals.h"
#include "rtl/text/Format.h"
#include "rtl/text/Indents.h"
#include "sourcemodel/services/SortingOpts.h"
#include <map>

namespace {
// Lines that move as one
struct TPiece {
    int First, End;    // the members themselves, or a region
    size_t Rank = 0;   // among the members
    const TSourceRegion* Region = nullptr;
    bool IsPlain = false;   // a field or using directive, which needs no empty line around it
    TLines Lines = {};
};

class TCSharpSorter {
public:
    TCSharpSorter(const TModuleEditor& editor, const TCodeItem& container, const TItemList& members,
                  const TCSKeptPairs& pairs)
        : Editor(editor), Container(container), Members(members), Pairs(pairs) {}
    TLines Sort(int first, int end);

private:
    std::vector<TPiece> Pieces(int first, int end) const;
    void AddRegions(std::vector<TPiece>&, const TSourceRegion& parent, int first, int end) const;
    void AddMembers(std::vector<TPiece>&, int first, int end) const;
    TLines RegionLines(const TPiece&);
    std::vector<TPiece> WithPairs(std::vector<TPiece>) const;
    void RefuseCode(int first, int end) const;
    void RenewCommas(std::vector<TPiece>&) const;
    size_t ValueEnd(const TPiece&) const;

    const TModuleEditor& Editor;
    const TCodeItem& Container;
    const TItemList& Members;
    const TCSKeptPairs& Pairs;
};
}

[[noreturn]] static void RefuseRegions() { throw EZERavuvException(L"Sorting aborted: Irregular regions detected."); }

// Those directly in these lines; one inside a member belongs to that.
void TCSharpSorter::AddRegions(std::vector<TPiece>& pieces, const TSourceRegion& parent, int first, int end) const {
    for (auto& region : parent.Regions) {
        const int begin = region->BeginLine, last = region->LastLine();
        if (last < first || begin >= end) continue;
        const bool isInMember = std::any_of(Members.begin(), Members.end(), [=](auto* member) {
            return member->GetFirstLine() <= begin && last <= member->GetEndLine();
        });
        if (begin >= first && last < end && !isInMember)
            pieces.push_back({begin, last + 1, 0, region.get()});
        else if (begin < first && last >= end)
            AddRegions(pieces, *region, first, end);
        else if (!isInMember)
            RefuseRegions();
    }
}

void TCSharpSorter::AddMembers(std::vector<TPiece>& pieces, int first, int end) const {
    const auto regions = pieces;
    std::vector<TPiece> members;
    for (size_t rank = 0; rank < Members.size(); rank++) {
        auto& member = *Members[rank];
        TPiece piece{member.GetFirstLine(), member.GetEndLine() + 1, rank};
        auto take = [&](auto& conditional) {
            piece.First = std::min(piece.First, conditional.First());
            piece.End = std::max(piece.End, conditional.Last() + 1);
        };
        for (auto& branch : Editor.Conditionals().BranchesAt(piece.First))
            if (branch.Of->First() >= first && branch.Of->Last() < end) take(*branch.Of);
        while (auto* cut = Editor.Conditionals().CutBy(piece.First, piece.End))
            take(*cut);
        if (piece.First < first || piece.End > end) continue;
        auto holds = [&](auto& region) { return region.First < piece.First && piece.End < region.End; };
        if (std::any_of(regions.begin(), regions.end(), holds)) continue;
        piece.IsPlain = member.Kind == ckEnumValue ||
                        (TCodeItems{ckUses, ckField}.Has(member.Kind) && !member.HasProlog());
        members.push_back(piece);
    }
    std::stable_sort(members.begin(), members.end(), [](auto& a, auto& b) { return a.First < b.First; });
    for (auto& piece : members) {
        auto* last = pieces.size() > regions.size() ? &pieces.back() : nullptr;
        if (!last || last->End <= piece.First) {
            pieces.push_back(piece);
            continue;
        }
        last->End = std::max(last->End, piece.End);
        last->Rank = std::min(last->Rank, piece.Rank);
        last->IsPlain = last->IsPlain && piece.IsPlain;
    }
}

// What belongs to no member is the rest of one that somebody is typing in.
void TCSharpSorter::RefuseCode(int first, int end) const {
    for (int line = first; line < end; line++)
        if (Editor.Conditionals().HasCode(line, line + 1))
            throw EZERavuvException(
                Format(L"Sorting aborted: No member of %s could be found in line %d.", Container.Name, line + 1));
}

// In the order of the source. Each has what stands between it and the one before.
std::vector<TPiece> TCSharpSorter::Pieces(int first, int end) const {
    std::vector<TPiece> pieces;
    AddRegions(pieces, Editor.GetModule().RootRegion, first, end);
    AddMembers(pieces, first, end);
    std::stable_sort(pieces.begin(), pieces.end(), [](auto& a, auto& b) { return a.First < b.First; });
    int next = first;
    for (auto& piece : pieces) {
        if (piece.First < next) RefuseRegions();   // a member stands across the border of a region
        RefuseCode(next, piece.First);
        piece.Lines = Editor.CopyLines(next, piece.First);
        const auto above = std::find_if(piece.Lines.begin(), piece.Lines.end(),
                                        [](auto& line) { return !IsBlank(line); });
        piece.Lines.erase(piece.Lines.begin(), above);
        piece.IsPlain = piece.IsPlain && piece.Lines.empty();
        const auto own = Editor.CopyLines(piece.First, piece.End);
        piece.Lines.insert(piece.Lines.end(), own.begin(), own.end());
        next = piece.End;
    }
    return pieces;
}

TLines TCSharpSorter::RegionLines(const TPiece& piece) {
    auto lines = piece.Lines;
    const size_t above = lines.size() - size_t(piece.End - piece.First);
    if (!SortingOptionsOf(lanCSharp).SortInRegions) return lines;
    const auto content = Sort(piece.First + 1, piece.End - 1);
    const auto last = lines.back();
    lines.resize(above + 1);
    lines.insert(lines.end(), content.begin(), content.end());
    lines.push_back(last);
    return lines;
}

// Where a value ends in the last line of its piece; a comma that it has is part of it.
size_t TCSharpSorter::ValueEnd(const TPiece& piece) const {
    int column = 0;
    for (auto& child : Container.Children)
        if (child->GetEndLine() == piece.End - 1) column = std::max(column, child->EndPos);
    return std::min(piece.Lines.back().size(), size_t(column));
}

// The last value of an enumeration has none, unless its author wrote one.
void TCSharpSorter::RenewCommas(std::vector<TPiece>& pieces) const {
    auto hasComma = [this](const TPiece& piece) {
        const size_t end = ValueEnd(piece);
        return end > 0 && piece.Lines.back()[end - 1] == L',';
    };
    auto lastInSource = std::max_element(pieces.begin(), pieces.end(),
                                         [](auto& a, auto& b) { return a.First < b.First; });
    const bool endsWithComma = hasComma(*lastInSource);
    for (auto& piece : pieces) {
        const bool needsComma = endsWithComma || &piece != &pieces.back();
        if (hasComma(piece) == needsComma) continue;
        auto& line = piece.Lines.back();
        const size_t end = ValueEnd(piece);
        needsComma ? line.insert(end, 1, L',') : line.erase(end - 1, 1);
    }
}

std::vector<TPiece> TCSharpSorter::WithPairs(std::vector<TPiece> pieces) const {
    std::map<int, size_t> places;   // of the pieces, by their last lines
    for (size_t i = 0; i < pieces.size(); i++)
        places[pieces[i].End - 1] = i;
    auto indexOf = [&](const TCodeItem* member) {
        const auto piece = places.lower_bound(member->LineNr);
        const bool isFound = piece != places.end() && pieces[piece->second].First <= member->LineNr;
        return isFound ? piece->second : pieces.size();
    };
    std::vector<std::pair<size_t, size_t>> pairs;
    for (auto [above, below] : Pairs) {
        const size_t first = indexOf(above), second = indexOf(below);
        if (first != second && std::max(first, second) < pieces.size()) pairs.emplace_back(first, second);
    }
    std::vector<TPiece> ordered;
    for (size_t i : OrderWithPairs(pieces.size(), pairs))
        ordered.push_back(std::move(pieces[i]));
    return ordered;
}

TLines TCSharpSorter::Sort(int first, int end) {
    auto all = Pieces(first, end);
    const int behind = all.empty() ? first : all.back().End;
    RefuseCode(behind, end);
    const auto rest = Editor.CopyLines(behind, end);
    std::vector<TPiece> regions, members;
    for (auto& piece : all)
        (piece.Region ? regions : members).push_back(std::move(piece));
    std::stable_sort(members.begin(), members.end(), [](auto& a, auto& b) { return a.Rank < b.Rank; });
    if (Container.Kind == ckEnum && !members.empty()) RenewCommas(members);
    for (auto& region : regions)
        region.Lines = RegionLines(region);
    const bool regionsOnTop = SortingOptionsOf(lanCSharp).RegionPosition == rspRegionsTop;
    members.insert(regionsOnTop ? members.begin() : members.end(), regions.begin(), regions.end());
    members = WithPairs(std::move(members));

    TLines lines;
    bool wasPlain = false;
    for (auto& piece : members) {
        if (!lines.empty() && !(wasPlain && piece.IsPlain)) lines.emplace_back();
        lines.insert(lines.end(), piece.Lines.begin(), piece.Lines.end());
        wasPlain = piece.IsPlain;
    }
    lines.insert(lines.end(), rest.begin(), rest.end());
    return lines;
}

TLines SortCSharpMembers(const TModuleEditor& editor, const TCodeItem& container, const TItemList& members, int first,
                         int end, const TCSKeptPairs& pairs) {
    return TCSharpSorter(editor, container, members, pairs).Sort(first, end);
}
