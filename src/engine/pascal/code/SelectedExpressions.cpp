#include "engine/pascal/code/SelectedExpressions.h"
#include "engine/text/SelectedCode.h"
#include "sourcemodel/languages/Languages.h"

bool IsPartOfBlock(const std::wstring& code) {
    TCodeReader reader(SplitLines(code), lanPascal, {}, NoCode);
    int depth = 0;
    while (reader.Next() != tkEnd && depth >= 0) {
        for (auto* word : {L"begin", L"case", L"try", L"asm", L"repeat"})
            depth += reader.IsWord(word);
        depth -= reader.IsWord(L"end") || reader.IsWord(L"until");
    }
    return depth != 0;
}

bool IsPartOfStatement(const std::wstring& code) {
    static constexpr std::wstring_view needBefore[] = {L"then", L"else", L"do",  L"of",  L"to",  L"downto",
                                                       L"and",  L"or",   L"xor", L"div", L"mod", L"shl",
                                                       L"shr",  L"in",   L"is",  L"as"};
    static constexpr std::wstring_view needBehind[] = {L"if", L"while", L"for", L"with", L"not"};
    TCodeReader reader(SplitLines(code), lanPascal, {}, NoCode);
    auto isOneOf = [&](auto& words) {
        return std::any_of(std::begin(words), std::end(words), [&](auto word) { return reader.IsWord(word); });
    };
    bool isFirst = true, goesOn = false;
    int depth = 0;
    while (reader.Next() != tkEnd && depth >= 0) {
        const bool isOperator = reader.Is(L":=") || reader.Is(L"<>") || reader.Is(L"<=") || reader.Is(L">=") ||
                                reader->IsAny(L"*/=<>.,:");
        if (std::exchange(isFirst, false) && (isOperator || isOneOf(needBefore))) return true;
        goesOn = isOperator || isOneOf(needBefore) || isOneOf(needBehind) || reader->IsAny(L"+-@");
        if (reader->IsAny(L"([")) depth++;
        if (reader->IsAny(L")]")) depth--;
    }
    return goesOn || depth != 0;
}

bool IsExpression(const std::wstring& code) {
    static const TLines statementWords = SplitDelimited(
        L"array asm begin case const do downto else end except finally for goto if raise repeat then to try until var "
        L"while",
        L' ');
    TCodeReader reader(SplitLines(code), lanPascal, {}, NoCode);
    while (reader.Next() != tkEnd) {
        if (reader.Is(L":=") || reader.Is(L";")) return false;
        if (reader->TokenKind == tkWord &&
            std::binary_search(statementWords.begin(), statementWords.end(), std::wstring(reader.Token()), TNoCase()))
            return false;
    }
    return true;
}

// How closely an operator binds; 0: it is none.
static int BindingOf(const TCodeReader& token) {
    static constexpr std::pair<std::wstring_view, int> operators[] = {
        {L"=", 1},   {L"<", 1},   {L">", 1},   {L"<>", 1},  {L"<=", 1},  {L">=", 1}, {L"in", 1}, {L"is", 1},
        {L"+", 2},   {L"-", 2},   {L"or", 2},  {L"xor", 2}, {L"*", 3},   {L"/", 3},  {L"as", 3}, {L"div", 3},
        {L"mod", 3}, {L"and", 3}, {L"shl", 3}, {L"shr", 3}, {L"not", 4}, {L"@", 5},  {L".", 5},  {L"^", 5}};
    const auto found = std::ranges::find_if(operators, [&](auto& each) { return SameText(each.first, token.Token()); });
    return found == std::end(operators) ? 0 : found->second;
}

bool IsPartOfExpression(const TLines& source, TTextPos begin, const TTextRange& selection) {
    int depth = 0, before = 0, loosest = 5;   // of the operators before the selection and in it
    bool canRegroup = false, afterOperand = false;
    TCodeReader reader(source, lanPascal, begin, NoCode);
    while (reader.Next() != tkEnd && reader.Start() < selection.End) {
        const int binding = BindingOf(reader);
        if (reader.Start() < selection.Start) {
            before = binding;
            canRegroup = reader.Is(L"+") || reader.IsWord(L"and") || reader.IsWord(L"or");   // A + (B - C)
            continue;
        }
        if (reader->IsAny(L"([")) depth++;
        if (binding && !depth && afterOperand) loosest = std::min(loosest, binding);
        if (reader->IsAny(L")]")) depth--;
        afterOperand = !binding;
    }
    return BindingOf(reader) > loosest || before > loosest || (before == loosest && !canRegroup);
}

bool IsInParentheses(const std::wstring& text) {
    auto tokenizer = CreateCodeTokenizer(text, lanPascal);
    int depth = 0;
    do {
        tokenizer->NextToken();
        if (tokenizer->Is('(')) depth++;
        if (tokenizer->Is(')')) depth--;
    } while (depth > 0 && tokenizer->TokenKind != tkEnd);
    return text.starts_with(L'(') && !depth && tokenizer->GetTextOffset() == text.size();
}

std::wstring GuardOf(const TLines& source, TTextPos start, TTextPos pos) {
    std::vector<std::wstring> guards(1);   // in each pair of parentheses around the place
    TCodeReader reader(source, lanPascal, start, NoCode);
    while (reader.Next() != tkEnd && reader.Start() < pos) {
        if (reader->IsAny(L"([")) guards.push_back(guards.back());
        if (reader->IsAny(L")]") && guards.size() > 1) guards.pop_back();
        if (reader.Is(L",") && guards.size() > 1) guards.back() = guards[guards.size() - 2];
        if (reader.IsWord(L"and") || reader.IsWord(L"or")) guards.back() = reader.Token();
    }
    return guards.back();
}

TTextRange ExpressionIn(const TLines& source, TTextPos begin, const TTextRange& selection) {
    auto range = RangeOfValue(source, selection, lanPascal);
    TCodeReader reader(source, lanPascal, begin, NoCode);
    bool isCalled = false;
    while (reader.Next() != tkEnd && reader.Start() < range.Start)
        isCalled = reader->IsAny(L")]^") || (reader->TokenKind == tkWord && !Chrome().IsReservedWord(reader.Token()));
    if (isCalled && reader.Is(L"(")) {
        range.Start = reader.End();
        range.End.Column--;
    }
    return range;
}
