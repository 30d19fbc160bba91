#include "dialogs/DirectiveWords.h"
#include "sourcemodel/tokens/CodeText.h"
#include <algorithm>

static constexpr THintDirective Hints[] = {hdDeprecated, hdPlatform, hdLibrary, hdExperimental};

namespace {
struct TDirective {
    std::wstring Word;
    size_t Start, End;   // with its arguments and the ";"
};
}

static std::vector<TDirective> DirectivesIn(const std::wstring& words) {
    std::vector<TDirective> found;
    auto tokens = CreateCodeTokenizer(words, lanPascal);
    tokens->SkipKinds = {tkComment, tkDirective};
    for (bool begins = true; tokens->NextToken() != tkEnd; begins = tokens->Is(';')) {
        const std::wstring token(tokens->TokenText());
        const size_t end = tokens->GetTextOffset();
        if (begins) found.push_back({token, end - token.size(), end});
        found.back().End = end;
    }
    return found;
}

static bool IsHint(std::wstring_view word) {
    return std::ranges::any_of(Hints, [=](auto hint) { return SameText(HintDirectiveToText(hint), word); });
}

void SetDirectiveWord(std::wstring& words, std::wstring_view word, bool present) {
    const auto directives = DirectivesIn(words);
    const auto found = std::ranges::find_if(directives, [=](auto& each) { return SameText(each.Word, word); });
    if (present == (found != directives.end())) return;
    if (!present) {
        words.erase(found->Start, found->End - found->Start);
        words = Trim(words);
        return;
    }
    const std::wstring added = std::wstring(word) + L";";
    const auto hint = std::ranges::find_if(directives, [](auto& each) { return IsHint(each.Word); });
    if (!IsHint(word) && hint != directives.end())
        words.insert(hint->Start, added + L" ");   // hints come last
    else
        words += (words.empty() ? L"" : L" ") + added;
}

void SetDirectiveWord(TRareText& words, std::wstring_view word, bool present) {
    std::wstring text = words;
    SetDirectiveWord(text, word, present);
    words = text;
}

void DropSpecifier(TRareText& words, std::wstring_view specifier) {
    static constexpr std::wstring_view specifiers[] = {L"stored", L"default",  L"nodefault", L"implements",
                                                       L"dispid", L"readonly", L"writeonly"};
    const std::wstring text = words;
    std::wstring rest;
    size_t start = 0;
    bool drops = false;
    auto endAt = [&](size_t end) {
        if (!drops) rest += text.substr(start, end - start);
        start = end;
    };
    auto tokens = CreateCodeTokenizer(text, lanPascal);
    while (tokens->NextToken() != tkEnd) {
        const auto token = tokens->TokenText();
        if (std::ranges::none_of(specifiers, [=](auto each) { return SameText(each, token); })) continue;
        endAt(tokens->GetTextOffset() - token.size());
        drops = SameText(token, specifier);
    }
    endAt(text.size());
    words = Trim(rest);
}

std::wstring ArgumentOfDirective(const std::wstring& words, std::wstring_view word) {
    for (auto& directive : DirectivesIn(words))
        if (SameText(directive.Word, word)) {
            const size_t start = directive.Start + directive.Word.size();
            const auto argument = Trim(words.substr(start, directive.End - start));
            return Trim(argument.substr(0, argument.find_last_of(L';')));
        }
    return {};
}

void ChooseOverload(TProcItem& item, bool overload) {
    item.SetOverload(overload);
    SetDirectiveWord(item.WordsAfter, L"overload", overload);
}

void ChooseCallConvention(TProcItem& item, TCallConvention convention) {
    const auto former = std::exchange(item.CallConvention, convention);
    if (former != convention) SetDirectiveWord(item.WordsAfter, CallConventionToText(former), false);
    if (convention != ccDefault) SetDirectiveWord(item.WordsAfter, CallConventionToText(convention), true);
}

void ChooseHintDirectives(TCodeItem& item, THintDirectives hints) {
    item.HintDirectives = hints;
    for (auto hint : Hints)
        SetDirectiveWord(item.WordsAfter, HintDirectiveToText(hint), hints.Has(hint));
}

// Chrome has no words of its own for the last two.
void ChooseBinding(TMethodItem& item, TBindingKind binding, const std::wstring& messageIdentifier) {
    item.SetBindingKind(binding);
    SetDirectiveWord(item.WordsAfter, L"dynamic", binding == bkDynamic);
    SetDirectiveWord(item.WordsAfter, L"message", false);
    if (binding == bkMessage) SetDirectiveWord(item.WordsAfter, L"message " + messageIdentifier, true);
}
