#include "sourcemodel/tokens/CodeText.h"
#include "rtl/text/Format.h"
#include "sourcemodel/tokens/CSharpTokenizer.h"
#include "sourcemodel/tokens/PascalTokenizer.h"
#include <algorithm>

std::unique_ptr<TLWBaseTokenizer> CreateCodeTokenizer(const std::wstring& text, TSourceLanguageKind language) {
    std::unique_ptr<TLWBaseTokenizer> tokenizer;
    if (language == lanCSharp)
        tokenizer = std::make_unique<TCSharpTokenizer>(text);
    else
        tokenizer = std::make_unique<TPascalTokenizer>(text);
    tokenizer->SeparateNumbers = tokenizer->AllowInvalid = true;
    return tokenizer;
}

static bool IsBlankChar(wchar_t c) { return IsA(c, chBlank | chStop); }
static bool HasLineBreak(std::wstring_view text) { return text.find_first_of(L"\r\n") != text.npos; }

static void ReplaceAll(std::wstring& text, std::wstring_view old, std::wstring_view now) {
    for (size_t at = text.find(old); at != text.npos; at = text.find(old, at + now.size()))
        text.replace(at, old.size(), now);
}

// "// x" as a comment behind which code may follow.
static std::wstring ClosedComment(std::wstring_view comment, TSourceLanguageKind language) {
    std::wstring text(comment.substr(2));
    while (!text.empty() && IsBlankChar(text.back()))
        text.pop_back();
    if (text.starts_with(L'$')) text.insert(0, 1, L' ');   // not a directive
    if (language == lanCSharp) {
        ReplaceAll(text, L"*/", L"* /");
        return L"/*" + text + L" */";
    }
    if (text.find(L'}') == text.npos) return L"{" + text + L" }";
    ReplaceAll(text, L"*)", L"* )");
    return L"(*" + text + L" *)";
}

static std::wstring ClosedToken(const TLWBaseTokenizer& tokenizer, TSourceLanguageKind language) {
    auto token = tokenizer.TokenText();
    bool open = tokenizer.TokenKind == tkComment && token.starts_with(L"//");
    return open ? ClosedComment(token, language) : std::wstring(token);
}

static std::wstring JoinTokens(const std::wstring& text, TSourceLanguageKind language, bool compress) {
    std::wstring line;
    bool endsLine = false;   // the last token must
    for (auto tokenizer = CreateCodeTokenizer(text, language); tokenizer->NextToken();) {
        bool directive = tokenizer->TokenKind == tkDirective && language == lanCSharp;
        auto gap = TextBetween(tokenizer->Before, tokenizer->Start);
        if (!line.empty() && HasLineBreak(gap))
            line += directive || endsLine ? L"\r\n" : L" ";
        else if (!line.empty())
            line += compress ? gap.substr(0, 1) : gap;
        line += ClosedToken(*tokenizer, language);
        endsLine = directive || tokenizer->TokenKind == tkInvalid;
    }
    return line;
}

static std::wstring OneLine(std::wstring_view code, TSourceLanguageKind language, bool compress) {
    while (!code.empty() && IsBlankChar(code.front()))
        code.remove_prefix(1);
    while (!code.empty() && IsBlankChar(code.back()))
        code.remove_suffix(1);
    auto needsWork = [=](wchar_t a, wchar_t b) {
        return a == '\r' || a == '\n' || (a == '/' && b == '/') || (compress && IsBlankChar(a) && IsBlankChar(b));
    };
    if (std::adjacent_find(code.begin(), code.end(), needsWork) == code.end()) return std::wstring(code);
    return JoinTokens(std::wstring(code), language, compress);
}

std::wstring OneLine(std::wstring_view code, TSourceLanguageKind language) { return OneLine(code, language, false); }
std::wstring CompressText(std::wstring_view code, TSourceLanguageKind language) {
    return OneLine(code, language, true);
}

std::wstring NormalizeCode(const std::wstring& text, TSourceLanguageKind language) {
    const auto needsWork = [](wchar_t c) { return IsBlankChar(c) || c == '{' || c == '*' || c == '/'; };
    if (std::none_of(text.begin(), text.end(), needsWork)) return text;
    auto group = [](TTokenKind kind) { return kind == tkNumber ? tkWord : kind; };
    std::wstring code;
    TTokenKind last = tkEnd;
    auto tokenizer = CreateCodeTokenizer(text, language);
    tokenizer->SkipKinds = {tkComment};
    while (tokenizer->NextToken() && tokenizer->TokenKind != tkInvalid) {
        TTokenKind kind = group(tokenizer->TokenKind);
        if (kind == last && (kind == tkWord || kind == tkString)) code += L' ';
        code += tokenizer->TokenText();
        last = kind;
    }
    return code;
}

std::wstring TidyName(std::wstring_view name, TSourceLanguageKind language) {
    if (std::none_of(name.begin(), name.end(), IsBlankChar)) return std::wstring(name);
    std::wstring text(name), tidy;
    for (auto tokenizer = CreateCodeTokenizer(text, language); tokenizer->NextToken();) {
        bool apart = !tidy.empty() &&
                     (IsIdentChar(tidy.back()) || std::wstring_view(L",;:").find(tidy.back()) != tidy.npos);
        if (apart && tokenizer->TokenKind == tkWord && tokenizer->Start.At != tokenizer->Before.At) tidy += L' ';
        tidy += ClosedToken(*tokenizer, language);
    }
    return tidy;
}

std::wstring FaultInDeclaration(const std::wstring& text, TSourceLanguageKind language) {
    const bool isPascal = language != lanCSharp;
    const auto fault = [&](const wchar_t* message) { return Format(message, text); };
    int depth = 0;
    for (auto tokens = CreateCodeTokenizer(text, language); tokens->NextToken() != tkEnd;) {
        if (tokens->TokenKind == tkInvalid) return fault(L"\"%s\" is not complete");
        if (tokens->IsAny(L"([{") || (isPascal && SameText(tokens->TokenText(), L"record"))) depth++;
        if (tokens->IsAny(L")]}") || (isPascal && SameText(tokens->TokenText(), L"end"))) depth--;
        if (depth < 0) return fault(L"\"%s\" is not complete");
        if (depth == 0 && tokens->Is(';')) return fault(L"\"%s\" would end the declaration at its \";\"");
    }
    if (depth) return fault(L"\"%s\" is not complete");
    const bool endsInLineComment = OneLine(text, language) != Trim(text);
    return endsInLineComment ? fault(L"\"%s\" would make a comment of what follows it") : std::wstring();
}

bool SameTokens(TLWBaseTokenizer& a, TLWBaseTokenizer& b, bool caseSensitive) {
    while (a.NextToken() == b.NextToken()) {
        if (a.TokenKind == tkEnd) return true;
        bool exact = caseSensitive || (a.TokenKind != tkWord && a.TokenKind != tkNumber);
        if (exact ? a.TokenText() != b.TokenText() : !SameText(a.TokenText(), b.TokenText())) return false;
    }
    return false;
}

bool SameCode(const std::wstring& a, const std::wstring& b, TSourceLanguageKind language) {
    return SameTokens(*CreateCodeTokenizer(a, language), *CreateCodeTokenizer(b, language), language == lanCSharp);
}
