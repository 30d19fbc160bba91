#include "indexer/occurrences/IdentifierSearcher.h"
#include "indexer/index/SourceWords.h"
#include "indexer/occurrences/FindIdentifierForm.h"
#include "rtl/text/Format.h"
#include "rtl/text/Letters.h"
#include "rtl/text/Words.h"
#include "session/SearchOptions.h"
#include "shared/settings/InputHistories.h"
#include <algorithm>
#include <set>

static bool SameIdentifier(std::wstring_view a, std::wstring_view b) {
    return IdentifierSearchOptions().CaseSensitive ? a == b : SameLetters(a, b);
}

static void Signal() {
    if (IdentifierSearchOptions().SpeakerBeep)
        Sounds().Tone(440, std::chrono::milliseconds(140));
    else
        Sounds().Signal();
}

TLines IdentifiersOf(const std::wstring& text, TSourceLanguageKind language, const TLines& history) {
    auto before = [cased = *IdentifierSearchOptions().CaseSensitive](const std::wstring& a, const std::wstring& b) {
        const int order = CompareLetters(a, b);
        return order || !cased ? order < 0 : a < b;
    };
    std::set<std::wstring, decltype(before)> others(before);
    ForEachWord(text, language, [&](std::wstring_view word) { others.emplace(word); }, {tkNumber});

    TLines identifiers;
    for (auto& searched : history) {
        others.erase(searched);
        identifiers.push_back(searched);
    }
    identifiers.insert(identifiers.end(), others.begin(), others.end());
    std::erase_if(identifiers, [](auto& word) { return !IsIdentStart(word[0]); });   // numbers
    return identifiers;
}

void TIdentifierSearcher::Search(TEditorInterface& editor, TSourceLanguageKind language, TSearchDirection direction,
                                 bool askFirst) {
    const auto caret = editor.GetCursorPos();
    if (!caret) return;
    const bool ask = askFirst || *caret == TTextPos();
    const TStart start = ask ? AskIdentifier(editor, language, *caret, direction) : ReadIdentifier(editor, *caret);
    AddHistoryEntry(Identifier, History, 30);

    auto& options = IdentifierSearchOptions();
    const std::wstring text = editor.GetModuleCode();
    const auto matches = FindMatches(text, {.Text = Identifier,
                                            .CaseSensitive = options.CaseSensitive,
                                            .Language = options.PlainText ? lanUndefined : language});
    const TMatchStep step = Step(matches, start, direction);
    Boundary = step.Boundary;
    if (Boundary != mbInside) Signal();
    if (step.Index >= 0) SelectMatch(editor, matches[size_t(step.Index)].Pos, int(Identifier.size()));
    if (options.FeedbackStyle == sfsNone) return;
    if (!Feedback) Feedback = std::make_unique<TIdentFindMatchForm>();
    Feedback->ShowStep({Identifier, matches, step}, editor.GetCaretScreenPos());
}

TIdentifierSearcher::TStart TIdentifierSearcher::AskIdentifier(TEditorInterface& editor, TSourceLanguageKind language,
                                                               TTextPos caret, TSearchDirection& direction) {
    TFindIdentifierForm form(IdentifiersOf(editor.GetModuleCode(), language, History));
    if (form.ShowModal() != mrOk) throw EAbort();
    Identifier = form.Identifier.Text;
    direction = form.Direction.ItemIndex == 0 ? sdNext : sdPrevious;
    Boundary = mbInside;
    return {caret};
}

// The identifier that the caret touches, else that of the last search.
TIdentifierSearcher::TStart TIdentifierSearcher::ReadIdentifier(TEditorInterface& editor, TTextPos caret) {
    const auto lines = SplitLines(editor.GetCodeLines(caret.Line, caret.Line));
    const std::wstring_view line = lines.empty() ? std::wstring_view() : lines[0];
    const size_t column = std::min(size_t(caret.Column), line.size());
    const auto [start, word] = WordAt(line, column);
    const bool touches = !word.empty() && start <= column && column <= start + word.size();
    if (!touches) {
        if (Identifier.empty()) throw EZERavuvException(L"No identifier found at cursor position.");
        Boundary = mbInside;
        return {caret};
    }
    const TTextPos place{caret.Line, int(start)};
    if (!SameIdentifier(word, Identifier)) {
        Boundary = mbInside;
        if (const int bookmark = IdentifierSearchOptions().InitialBookmark; bookmark >= 0)
            editor.DropBookmark(place, bookmark);
    }
    Identifier = word;
    return {place, true};
}

TMatchStep TIdentifierSearcher::Step(const TMatches& matches, TStart start, TSearchDirection direction) const {
    if (!start.AtMatch) return FirstMatchFrom(matches, start.Place, direction);
    auto current = std::ranges::find(matches, start.Place, &TIdentifierSearchMatch::Pos);
    if (current != matches.end()) return NextMatch(matches, {int(current - matches.begin()), Boundary}, direction);

    // The caret may be in a comment, which the search leaves out.
    const bool inLine = std::ranges::any_of(matches, [&](auto& match) { return match.Pos.Line == start.Place.Line; });
    if (inLine) return FirstMatchFrom(matches, start.Place, direction);
    throw EZERavuvException(Format(L"Error: Parser could not locate identifier \"%s\" at cursor position %d:%d",
                                   Identifier, start.Place.Line + 1, start.Place.Column + 1));
}
