#include "engine/pascal/code/InlineVariables.h"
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
static std::vector<TInlineVariable> VariablesOf(const std::wstring& head, TTextPos statement) {
    TCodeReader reader({head}, lanPascal);
    reader.Next();
    const bool isLoop = reader.IsWord(L"for"), isVar = reader.IsWord(L"var");
    bool declares = !isLoop;   // "for I := 1" takes a variable that is there already
    for (reader.Next(); reader.IsWord(L"each") || reader.IsWord(L"var"); reader.Next())
        declares = true;
    const bool isTyped = isVar || (isLoop && declares);
    std::vector<TInlineVariable> variables;
    for (; reader->TokenKind == tkWord; reader.Next()) {
        variables.push_back({std::wstring(reader.Token()), {}, {}, statement});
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

void TInlineVariableReader::MoveTo(TTextPos pos) {
    for (; IsInBody && Statements.Token().Start() < pos; IsInBody = Statements.Next())
        TakeToken();
}

void TInlineVariableReader::TakeToken() {
    static constexpr std::wstring_view words[] = {L"for", L"on", L"using", L"var", L"with"};
    if (Around().empty()) return;
    const auto& token = Statements.Token();
    const auto& statement = Around().back();
    const bool begins = statement.Start == token.Start();
    if (begins && std::ranges::any_of(words, [&](auto word) { return statement.Is(word); }))
        Declarations.push_back({Around(), {}, {}});
    if (statement.Part != TStatementReader::spHead || Declarations.empty()) return;
    auto& [around, head, variables] = Declarations.back();
    if (around.back().Start != statement.Start) return;
    if (!begins && token.Start() != Statements.FormerEnd()) head += L' ';
    head += token.Token();
}

std::wstring TInlineVariableReader::HeadOf(const TStatement& statement) const {
    for (auto declaration = Declarations.rbegin(); declaration != Declarations.rend(); ++declaration)
        if (declaration->Around.back().Start == statement.Start) return declaration->Head;
    return {};
}

const std::vector<TInlineVariable>& TInlineVariableReader::KnownFrom(TDeclaration& declaration) {
    static const std::vector<TInlineVariable> none;
    if (!IsKnownIn(Around(), declaration.Around)) return none;
    if (!declaration.Variables) declaration.Variables = VariablesOf(declaration.Head, declaration.Around.back().Start);
    return *declaration.Variables;
}

std::vector<TInlineVariable> TInlineVariableReader::Known() {
    std::vector<TInlineVariable> known;
    for (auto& declaration : Declarations) {
        auto& variables = KnownFrom(declaration);
        known.insert(known.end(), variables.begin(), variables.end());
    }
    return known;
}

const TInlineVariable* TInlineVariableReader::Find(std::wstring_view name) {
    for (auto declaration = Declarations.rbegin(); declaration != Declarations.rend(); ++declaration)
        for (auto& variable : KnownFrom(*declaration))
            if (SameText(variable.Name, name)) return &variable;
    return nullptr;
}

std::vector<TInlineVariable> InlineVariablesAt(const TLines& source, TTextPos begin, TTextPos pos) {
    TInlineVariableReader reader(source, begin);
    reader.MoveTo(pos);
    return reader.Known();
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
