#include "controls/spelling/SpelledMemo.h"
#include "rtl/text/Chars.h"

TSpelledMemo::TSpelledMemo(TControl& owner, std::wstring label) : TMemo(owner, std::move(label)) {
    Rich = true;
    Mistakes = [this](int start, int end) { return Underlined(start, end); };
    OnMenu = [this] { FillMenu(); };
    OnExit = [this] { FinishWord(); };
}

std::vector<TSpelledMemo::TMistake> TSpelledMemo::FindMistakes(size_t from, size_t to) const {
    if (!Types()) return {};
    auto found = SpellChecker().FindMistakes(*Text, from, to);
    std::erase_if(found, [this](auto& mistake) {
        return Ignored.contains(std::wstring_view(*Text).substr(mistake.Start, mistake.End - mistake.Start));
    });
    return found;
}

std::vector<TTextControl::TSelection> TSpelledMemo::Underlined(int start, int end) const {
    std::vector<TSelection> underlined;
    if (!SpellChecker().Options.LiveSpelling) return underlined;
    for (auto& mistake : FindMistakes(size_t(start), size_t(end)))
        if (int(mistake.End) != Unfinished) underlined.push_back({int(mistake.Start), int(mistake.End)});
    return underlined;
}

void TSpelledMemo::Changed(TAspect aspect) {
    TMemo::Changed(aspect);
    if (IsTyping()) return;
    if (aspect == TAspect::Text) Ignored.clear();
    if (aspect == TAspect::Selection && Selection->End != Unfinished) FinishWord();
}

void TSpelledMemo::FinishWord() {
    if (std::exchange(Unfinished, -1) >= 0) Changed(TAspect::Color);
}

bool TSpelledMemo::Char(wchar_t typed) {
    const bool endsWord = typed == L'\r' || (typed >= L' ' && !IsIdentChar(typed) && typed != L'\'');
    if (endsWord && Types() && SpellChecker().Options.LiveSpelling) CorrectWord();
    return TMemo::Char(typed);
}

void TSpelledMemo::CorrectWord() {
    const auto [start, end] = *Selection;
    size_t wordStart = std::min(size_t(start), Text->size());
    while (wordStart > 0 && IsIdentChar((*Text)[wordStart - 1]))
        wordStart--;
    const auto by = SpellChecker().Correction(std::wstring_view(*Text).substr(wordStart, size_t(start) - wordStart));
    if (start == end && !by.empty()) Replace({wordStart, size_t(start), false}, by);
}

// The menu

void TSpelledMemo::FillMenu() {
    const auto [start, end] = *Selection;
    Menu = TextMenu;
    if (!SpellChecker().Options.LiveSpelling) return;
    for (auto& mistake : FindMistakes(size_t(start), size_t(end) + 1))
        if (int(mistake.Start) <= start && end <= int(mistake.End)) Menu = MistakeMenu(mistake);
}

// An entry for each suggestion in a menu of its own.
TItem TSpelledMemo::Suggested(const std::wstring& word, const TLines& suggestions, const wchar_t* caption,
                              void (TSpelledMemo::*take)(const std::wstring&, const std::wstring&)) {
    TMenu menu;
    for (auto& by : suggestions)
        menu.push_back({Literal(by), [=, this] { (this->*take)(word, by); }});
    TItem item(
        caption, [] {}, menu);
    item.Action->Enabled = !menu.empty();
    return item;
}

TMenu TSpelledMemo::MistakeMenu(TMistake mistake) {
    const auto word = Text->substr(mistake.Start, mistake.End - mistake.Start);
    const TItem ignore(L"&Ignore", [=, this] { Ignore(word); }), check(L"&Spelling...", [this] { OnCheck(); }),
        options(L"Spelling &Options...", [this] { OnOptions(); });
    if (mistake.IsRepeated)
        return {{L"&Delete Repeated Word", [=, this] { Replace(mistake, {}); }}, Line, ignore, Line, check, options};

    TMenu menu;
    const auto suggestions = SpellChecker().Suggestions(word);
    for (auto& by : suggestions)
        menu.push_back({Literal(by), [=, this, first = suggestions[0]] {
                            if (by != first) SpellChecker().Learn(word, by);
                            Replace(mistake, by);
                        }});
    if (menu.empty()) {
        menu.push_back({L"(no suggestions)", [] {}});
        menu.back().Action->Enabled = false;
    }
    menu.insert(menu.end(), {Line,
                             Suggested(word, suggestions, L"&Change All", &TSpelledMemo::ReplaceAll),
                             Suggested(word, suggestions, L"Auto-Co&rrect", &TSpelledMemo::CorrectAlways),
                             Line,
                             ignore,
                             {L"I&gnore All", [=] { SpellChecker().IgnoreAll(word); }},
                             {L"&Add", [=] { SpellChecker().Add(word); }},
                             Line,
                             check,
                             options});
    return menu;
}

void TSpelledMemo::Replace(TMistake mistake, const std::wstring& by) {
    Selection = {int(mistake.CorrectedFrom(*Text)), int(mistake.End)};
    Insert(by);
}

void TSpelledMemo::ReplaceAll(const std::wstring& word, const std::wstring& by) {
    std::wstring text = Text;
    auto found = FindMistakes(0, text.size());
    for (auto mistake = found.rbegin(); mistake != found.rend(); mistake++)
        if (text.compare(mistake->Start, mistake->End - mistake->Start, word) == 0)
            text.replace(mistake->Start, word.size(), by);
    Type(text);
}

void TSpelledMemo::CorrectAlways(const std::wstring& word, const std::wstring& by) {
    SpellChecker().AutoCorrect(word, by);
    ReplaceAll(word, by);
}

void TSpelledMemo::Ignore(const std::wstring& word) {
    Ignored.insert(word);
    Changed(TAspect::Color);
}
