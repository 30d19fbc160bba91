#include "dialogs/documentation/DocText.h"
#include "rtl/text/Indents.h"
#include <algorithm>

// Where a line may be wrapped from a place on: at a single blank, for unwrapping gives back exactly one, and not before
// a tag, which would begin a line of its own. Else at its end.
static size_t NextBreak(std::wstring_view line, size_t from) {
    for (size_t at = std::max<size_t>(from, 1); at + 1 < line.size(); at++)
        if (line[at] == L' ' && line[at - 1] > L' ' && line[at + 1] > L' ' && line[at + 1] != L'<') return at;
    return line.size();
}

static std::wstring_view IndentOf(std::wstring_view line) { return line.substr(0, LeadingWhiteSpaceCount(line)); }

static TLines Wrapped(const std::wstring& line, size_t width) {
    const std::wstring indent(IndentOf(line));
    TLines lines;
    std::wstring rest = line;
    while (rest.size() > width) {
        size_t at = NextBreak(rest, indent.size());
        for (size_t next = at; next <= width && next < rest.size(); next = NextBreak(rest, next + 1))
            at = next;
        if (at == rest.size()) break;
        lines.push_back(rest.substr(0, at));
        rest = indent + rest.substr(at + 1);
    }
    lines.push_back(rest);
    return lines;
}

// Lines that follow each other without an empty line or a tag between them.
struct TRun {
    TLines Lines;
    bool IsCode = false;
};

static std::vector<TRun> SplitRuns(const TLines& lines) {
    std::vector<TRun> runs;
    bool inCode = false, ended = true;
    for (auto& line : lines) {
        const auto text = TrimView(line);
        const bool opens = text.find(L"<code") != text.npos;
        inCode |= opens;
        if (ended || opens || text.empty() || text.starts_with(L'<') || inCode != runs.back().IsCode)
            runs.push_back({{}, inCode});
        runs.back().Lines.push_back(line);
        if (text.find(L"</code>") != text.npos) inCode = false;
        ended = text.empty();
    }
    return runs;
}

static std::wstring Joined(const TLines& lines) {
    std::wstring text = TrimRight(lines.front());
    for (size_t i = 1; i < lines.size(); i++)
        text += L" " + Trim(lines[i]);
    return text;
}

// Nobody wraps earlier, so shorter lines were parted on purpose.
static constexpr size_t LeastWrapWidth = 60;

// Every line ends where the next words would not have fitted.
static bool LooksWrapped(const TLines& lines, size_t wrapWidth) {
    size_t width = std::min(LeastWrapWidth, wrapWidth);
    for (auto& line : lines)
        if (NextBreak(line, IndentOf(line).size()) < line.size()) width = std::max(width, line.size());
    for (size_t i = 1; i < lines.size(); i++) {
        const auto indent = IndentOf(lines[i]);
        const size_t words = NextBreak(lines[i], indent.size()) - indent.size();
        if (indent != IndentOf(lines[0]) || lines[i - 1].size() + 1 + words <= width) return false;
    }
    return true;
}

std::vector<TDocLine> LoadDocText(const TLines& source, int wrapWidth) {
    std::vector<TDocLine> text;
    for (auto& run : SplitRuns(source)) {
        if (!run.IsCode && run.Lines.size() > 1 && LooksWrapped(run.Lines, size_t(wrapWidth))) {
            text.push_back({Joined(run.Lines), run.Lines});
            continue;
        }
        for (auto& line : run.Lines)
            text.push_back({line, {line}});
    }
    return text;
}

TLines FullyUnwrapped(const TLines& lines) {
    TLines text;
    for (auto& run : SplitRuns(lines)) {
        if (run.IsCode)
            text.insert(text.end(), run.Lines.begin(), run.Lines.end());
        else
            text.push_back(Trim(Joined(run.Lines)));
    }
    return text;
}

TLines LayOutDocText(const TLines& text, const std::vector<TDocLine>& loaded, int wrapWidth) {
    TLines lines;
    auto add = [&](const TLines& more) { lines.insert(lines.end(), more.begin(), more.end()); };
    for (auto& run : SplitRuns(text)) {
        const bool isParagraph = run.Lines.size() == 1 && !run.IsCode;   // others were laid out by hand
        for (auto& line : run.Lines) {
            auto known = std::ranges::find(loaded, line, &TDocLine::Text);
            if (known != loaded.end())
                add(known->Source);
            else if (isParagraph && wrapWidth > 0)
                add(Wrapped(line, size_t(wrapWidth)));
            else
                lines.push_back(line);
        }
    }
    return lines;
}
