#include "engine/text/EvaluationOrder.h"
#include "sourcemodel/languages/Languages.h"

namespace {
// Of one side
struct TEffects {
    TLines Called;    // variables whose methods are called, and routines
    TLines Changed;   // variables: i++, Read(out i)
    TLines Used;
};

struct TEvaluatedToken {
    std::wstring Text;
    bool IsWord;
    bool IsClosed = true;   // else it is a bracket, and what it belongs to is called behind the other side
};
}

static std::vector<TEvaluatedToken> TokensIn(const TLines& source, TSourceLanguageKind language,
                                             const TTextRange& range) {
    std::vector<TEvaluatedToken> tokens;
    std::vector<size_t> open;
    TCodeReader reader(source, language, range.Start, {tkComment, tkDirective});
    while (reader.Next() != tkEnd && reader.Start() < range.End) {
        if (reader->IsAny(L"([")) open.push_back(tokens.size());
        if (reader->IsAny(L")]") && !open.empty()) open.pop_back();
        tokens.push_back({std::wstring(reader.Token()), reader->TokenKind == tkWord});
    }
    for (size_t bracket : open)
        tokens[bracket].IsClosed = false;
    return tokens;
}

static TEffects EffectsOf(const TLines& source, TSourceLanguageKind language, const TTextRange& range,
                          const TNameKinds& names) {
    const auto tokens = TokensIn(source, language, range);
    auto is = [&](size_t i, std::wstring_view text) { return i < tokens.size() && tokens[i].Text == text; };
    auto isCounter = [&](size_t i) { return is(i, L"++") || is(i, L"--"); };
    TEffects effects;
    for (size_t i = 0; i < tokens.size(); i++) {
        if (!tokens[i].IsWord || (i && is(i - 1, L"."))) continue;
        size_t last = i;
        while (is(last + 1, L".") && last + 2 < tokens.size() && tokens[last + 2].IsWord)
            last += 2;
        const bool isOwn = SameText(tokens[i].Text, L"this") || SameText(tokens[i].Text, L"Self");
        const size_t first = isOwn && last != i ? i + 2 : i;
        const auto& name = tokens[first].Text;
        effects.Used.push_back(name);
        if (isCounter(last + 1) || (i && (isCounter(i - 1) || is(i - 1, L"out") || is(i - 1, L"ref"))))
            effects.Changed.push_back(name);

        const bool hasArguments = is(last + 1, L"(");
        const bool isOpen = hasArguments && !tokens[last + 1].IsClosed;
        const bool isResult = is(last + 1, L":=");   // of the function around it
        const bool isRoutine = names.IsRoutine(tokens[last].Text);
        const bool isCall = hasArguments ? !isOpen : isRoutine && language == lanPascal && !isResult;
        if (isCall && ((last == first && isRoutine) || names.IsVariable(name))) effects.Called.push_back(name);
    }
    return effects;
}

TCodeItem* FindInModule(const TCodeItem& module, const std::wstring& name, TCodeItems kinds) {
    std::vector<TCodeItem*> found;
    module.CollectItemsNamed(name, found, kinds, true);
    return found.empty() ? nullptr : found[0];
}

bool DependsOnOrder(const TLines& source, TSourceLanguageKind language, TTextPos statement,
                    const TTextRange& expression, const TNameKinds& names) {
    const auto before = EffectsOf(source, language, {statement, expression.Start}, names);
    const auto selected = EffectsOf(source, language, expression, names);
    auto share = [&](const TLines& left, const TLines& right) {
        return std::ranges::any_of(left, [&](auto& name) {
            return std::ranges::any_of(
                right, [&](auto& other) { return LanguageOfKind(language).SameIdentifier(name, other); });
        });
    };
    return share(before.Called, selected.Called) || share(before.Changed, selected.Used) ||
           share(before.Used, selected.Changed);
}
