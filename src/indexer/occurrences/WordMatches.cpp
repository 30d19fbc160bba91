#include "indexer/occurrences/WordMatches.h"
#include "indexer/index/SourceWords.h"
#include "ui/Desktop.h"

// Goes through a text once, line by line.
class TLineFinder {
    const std::wstring_view Text;

public:
    explicit TLineFinder(std::wstring_view text) : Text(text), Current(text.substr(0, EndFrom(0))) {}

    int Line = 0;
    std::wstring_view Current;

    void GoTo(const wchar_t* place) {
        while (place > Current.data() + Current.size())
            NextLine();
    }

private:
    size_t EndFrom(size_t start) const { return std::min(Text.find_first_of(L"\r\n", start), Text.size()); }
    void NextLine() {
        size_t start = size_t(Current.data() - Text.data()) + Current.size();
        start += Text.substr(start, 2) == L"\r\n" ? 2 : 1;
        Current = Text.substr(start, EndFrom(start) - start);
        Line++;
    }
};

std::vector<TIdentifierSearchMatch> FindMatches(const std::wstring& text, const TWordSearch& search) {
    const TBusy busy;
    const TIdentifierSearchComparer comparer(search.Text, search.Mode, search.CaseSensitive);
    std::vector<TIdentifierSearchMatch> matches;
    TLineFinder lines(text);
    ForEachWord(text, search.Language, [&](std::wstring_view word) {
        const auto offset = comparer.Find(word);
        if (!offset) return;
        const wchar_t* const place = word.data() + *offset;
        lines.GoTo(place);
        matches.push_back({{lines.Line, int(place - lines.Current.data())}, lines.Current});
    });
    return matches;
}

std::vector<TMatchingLine> MatchingLines(const std::wstring& text, const TWordSearch& search) {
    std::vector<TMatchingLine> lines;
    for (auto& [place, inLine] : FindMatches(text, search)) {
        const auto shown = TrimView(inLine);
        if (lines.empty() || lines.back().First.Line != place.Line) {
            auto& line = lines.emplace_back(TMatchingLine{place, std::wstring(shown), {}});
            for (wchar_t& c : line.Text)
                c = std::max(c, L' ');
        }
        lines.back().Columns.push_back(place.Column - int(shown.data() - inLine.data()));
    }
    return lines;
}
