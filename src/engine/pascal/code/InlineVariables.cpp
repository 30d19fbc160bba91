#include "engine/pascal/code/InlineVariables.h"
#include "engine/pascal/code/Statements.h"
#include "sourcemodel/tokens/CodeText.h"

using TStatement = TStatementReader::TStatement;

// "var" declares for what follows in its block, a loop, "on" or "using" for the code in it.
static bool IsKnownIn(const std::vector<TStatement>& around, const std::vector<TStatement>& declaring) {
    const size_t outer = declaring.size() - 1;
    const bool isInBlock = around.size() >= outer &&
                           std::equal(around.begin(), around.begin() + std::ptrdiff_t(outer), declaring.begin(),
                                      [](auto& a, auto& b) { return a.IsSamePart(b); });
    if (!isInBlock) return false;
    const bool isInStatement = around.size() > outer && around[outer].Start == declaring[outer].Start;
    if (declaring[outer].Is(L"var")) return !isInStatement;
    return isInStatement && around[outer].Part == TStatementReader::spBranch;
}

static std::wstring TextUpTo(TCodeReader& reader, std::initializer_list<std::wstring_view> ends) {
    const TCursor from = reader->Start;
    int depth = 0;   // of the brackets around what is read
    auto isEnd = [&] { return std::ranges::any_of(ends, [&](auto each) { return SameText(each, reader.Token()); }); };
    for (; reader->TokenKind != tkEnd && (depth > 0 || !isEnd()); reader.Next()) {
        if (reader->IsAny(L"([")) depth++;
        if (reader->IsAny(L")]")) depth--;
    }
    return OneLine(TextBetween(from, reader->Start), lanPascal);
}

// The names behind its first word are variables of its own when they get a type there, or at least a value.
static std::vector<TInlineVariable> VariablesOf(const TLines& source, const TStatement& statement) {
    TCodeReader reader(source, lanPascal, statement.Start, {tkComment, tkDirective});
    reader.Next();
    bool declares = !statement.Is(L"for");   // "for I := 1" takes a variable that is there already
    for (reader.Next(); reader.IsWord(L"each") || reader.IsWord(L"var"); reader.Next())
        declares = true;
    const bool isTyped = statement.Is(L"var") || (statement.Is(L"for") && declares);
    std::vector<TInlineVariable> variables;
    for (; reader->TokenKind == tkWord; reader.Next()) {
        variables.push_back({std::wstring(reader.Token()), {}, {}, statement.Start});
        reader.Next();
        if (!reader.Is(L",")) break;
    }
    std::wstring type, value;
    if (reader.Is(L":")) {
        reader.Next();
        type = TextUpTo(reader, {L":=", L";", L"do", L"in"});
    }
    if (reader.Is(L":=") && (declares || !type.empty())) {
        reader.Next();
        value = TextUpTo(reader, {L";", L"do", L"to", L"downto", L"end"});
    }
    if (!isTyped && type.empty() && value.empty()) return {};
    for (auto& variable : variables) {
        variable.Type = type;
        variable.Value = value;
    }
    return variables;
}

std::vector<TInlineVariable> InlineVariablesAt(const TLines& source, TTextPos begin, TTextPos pos) {
    static constexpr std::wstring_view words[] = {L"for", L"on", L"using", L"var", L"with"};
    const auto around = StatementsAround(source, begin, pos);
    std::vector<TInlineVariable> found;
    for (TStatementReader reader(source, begin); reader.Next() && reader.Token().Start() < pos;) {
        const auto& open = reader.Around();
        const bool begins = !open.empty() && open.back().Start == reader.Token().Start();
        if (!begins || std::ranges::none_of(words, [&](auto word) { return open.back().Is(word); })) continue;
        if (!IsKnownIn(around, open)) continue;
        for (auto& variable : VariablesOf(source, open.back()))
            found.push_back(std::move(variable));
    }
    return found;
}

bool IsUsedBehind(const TLines& source, TTextPos begin, TTextPos pos, const TInlineVariable& variable) {
    std::vector<TStatement> declaring;
    bool afterDot = false;
    for (TStatementReader reader(source, begin); reader.Next();) {
        const auto& token = reader.Token();
        if (token.Start() == variable.Statement) declaring = reader.Around();
        if (token.Start() >= pos && !IsKnownIn(reader.Around(), declaring)) return false;
        if (token.Start() >= pos && !afterDot && token.IsWord(variable.Name)) return true;
        afterDot = token.Is(L".");
    }
    return false;
}
