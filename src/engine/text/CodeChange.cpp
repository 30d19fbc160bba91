#include "engine/text/CodeChange.h"
#include "engine/text/CodeOrder.h"
#include "sourcemodel/languages/Languages.h"
#include "sourcemodel/tokens/CodeText.h"

bool IsDirectiveWord(std::wstring_view word) {
    static constexpr std::wstring_view words[] = {
        L"abstract", L"add",        L"cdecl",    L"default",  L"deprecated",  L"dynamic",  L"external", L"forward",
        L"index",    L"inline",     L"message",  L"name",     L"nodefault",   L"overload", L"override", L"pascal",
        L"platform", L"read",       L"readonly", L"register", L"reintroduce", L"remove",   L"safecall", L"static",
        L"stdcall",  L"stored",     L"virtual",  L"write",    L"assembler",   L"dispid",   L"export",   L"far",
        L"final",    L"implements", L"near",     L"sealed",   L"unsafe",      L"varargs",  L"writeonly"};
    return std::any_of(std::begin(words), std::end(words), [=](auto other) { return SameText(word, other); });
}

namespace {
struct TToken {
    // What it says, also of a comment, however that is written; and what stands before it
    std::wstring_view Text, Gap;
    TTokenKind Kind;
    TCursor Start, End;
};
using TTokens = std::vector<TToken>;

std::wstring_view CommentText(std::wstring_view text) {
    constexpr std::wstring_view frame = L" \t\r\n/*(){}";
    size_t start = text.find_first_not_of(frame);
    return start == text.npos ? L"" : text.substr(start, text.find_last_not_of(frame) - start + 1);
}

TTokens ReadTokens(const std::wstring& text, TSourceLanguageKind language) {
    TTokens tokens;
    for (auto tokenizer = CreateCodeTokenizer(text, language); tokenizer->NextToken() != tkEnd;) {
        auto word = tokenizer->TokenKind == tkComment ? CommentText(tokenizer->TokenText()) : tokenizer->TokenText();
        tokens.push_back({word, {}, tokenizer->TokenKind, tokenizer->Start, tokenizer->Here});
    }
    return tokens;
}

// Delphi's, which Chrome's parser takes for names
bool IsReservedInDelphi(std::wstring_view word) { return SameText(word, L"destructor") || SameText(word, L"object"); }

struct TSameToken {
    const TSourceLanguage& Language;
    bool operator()(const TToken& a, const TToken& b) const {
        if (a.Kind != b.Kind) return false;
        if (a.Text == b.Text) return true;
        return Language.SameIdentifier(a.Text, b.Text) &&
               (Language.IsReservedWord(a.Text) || IsDirectiveWord(a.Text) || IsReservedInDelphi(a.Text));
    }
};

// Without the comments that the wanted code does not know: these are part of the gaps, and stay.
TTokens ReadWritten(const std::wstring& text, const TTokens& wanted, const TSameToken& same) {
    auto tokens = ReadTokens(text, same.Language.Kind);
    std::erase_if(tokens, [&](auto& token) {
        return token.Kind == tkComment &&
               std::none_of(wanted.begin(), wanted.end(), [&](auto& other) { return same(token, other); });
    });
    return tokens;
}

void SetGaps(TTokens& tokens, const std::wstring& text) {
    const wchar_t* from = text.data();
    for (auto& token : tokens) {
        token.Gap = {from, size_t(token.Start.At - from)};
        from = token.End.At;
    }
}

// For each place in both the number of tokens that the rest of them has in common.
std::vector<std::vector<int>> CommonCounts(const TTokens& a, const TTokens& b, const TSameToken& same) {
    std::vector<std::vector<int>> counts(a.size() + 1, std::vector<int>(b.size() + 1));
    for (size_t i = a.size(); i--;)
        for (size_t j = b.size(); j--;)
            counts[i][j] = same(a[i], b[j]) ? counts[i + 1][j + 1] + 1 : std::max(counts[i + 1][j], counts[i][j + 1]);
    return counts;
}
}

// The blanks before what was removed go with it, unless they indent a line.
static void TrimGap(std::wstring& code) {
    size_t end = code.find_last_not_of(L' ') + 1;
    if (end && code[end - 1] != L'\n') code.erase(end);
}

static std::wstring Changed(const std::wstring& written, const std::wstring& wanted, TSourceLanguageKind language) {
    const TSameToken same{LanguageOfKind(language)};
    auto now = ReadTokens(wanted, language), old = ReadWritten(written, now, same);
    if (std::equal(old.begin(), old.end(), now.begin(), now.end(), same)) return written;
    constexpr size_t mostWork = 1'000'000;   // so much is no declaration
    if (old.size() * now.size() > mostWork) return wanted;
    SetGaps(now, wanted);
    SetGaps(old, written);
    const auto common = CommonCounts(old, now, same);

    std::wstring code;
    enum { Kept, Added, Removed, Replaced } last = Kept;
    auto add = [&](std::wstring_view gap, const TToken& token) {
        code.append(gap).append(TextBetween(token.Start, token.End));
    };
    for (size_t i = 0, j = 0; i < old.size() || j < now.size();) {
        if (i < old.size() && j < now.size() && same(old[i], now[j])) {
            if (last == Removed && old[i].Gap.empty() && now[j].Gap.empty()) TrimGap(code);
            auto gap = old[i].Gap;
            const bool needsGap = !now[j].Gap.empty() && !code.empty() && code.back() > L' ';
            if (last == Removed && IsBlank(gap) && !needsGap) gap = {};   // it is there already
            const bool isQualified = now[j].Gap.empty() && old[i].Kind == tkWord &&
                                     gap == L" ";   // now: "TFoo." is new
            if (last == Added && (gap.empty() || isQualified)) gap = now[j].Gap;
            add(gap, old[i]);
            last = Kept;
            i++;
            j++;
        } else if (i < old.size() && (j == now.size() || common[i + 1][j] >= common[i][j + 1])) {
            if (last == Kept || !IsBlank(old[i].Gap)) code += old[i].Gap;
            last = Removed;
            i++;
        } else {
            if (last == Removed && now[j].Text == L";") TrimGap(code);
            add(last == Removed ? L"" : now[j].Gap, now[j]);
            last = last == Removed || last == Replaced ? Replaced : Added;
            j++;
        }
    }
    if (last == Removed) code.erase(code.find_last_not_of(L" \t\r\n") + 1);
    auto result = ReadWritten(code, now, same);   // a gap with a line comment may have been taken apart
    return std::equal(result.begin(), result.end(), now.begin(), now.end(), same) ? code : wanted;
}

static TLines DirectivesIn(const std::wstring& code, TSourceLanguageKind language) {
    TLines directives;
    for (auto& token : ReadTokens(code, language))
        if (token.Kind == tkDirective) directives.emplace_back(token.Text);
    return directives;
}

void RefuseDirectives(std::wstring_view directives) {
    throw EZERavuvException(L"Cannot change a declaration that contains compiler directives: " +
                            std::wstring(directives));
}

// "Run()" says no more than "Run".
static std::wstring WithWrittenParentheses(const std::wstring& wanted, const std::wstring& written) {
    auto nameEnd = [](const std::wstring& code) {
        auto tokenizer = CreateCodeTokenizer(code, lanPascal);
        tokenizer->SkipKinds = {tkComment, tkDirective};
        size_t end = 0;
        while (tokenizer->NextToken() != tkEnd && !tokenizer->IsAny(L"(<:;="))
            end = tokenizer->GetTextOffset();
        return end;
    };
    const auto behind = Trim(written.substr(nameEnd(written)));
    const size_t end = nameEnd(wanted);
    const bool areEmpty = behind.starts_with(L'(') && Trim(behind.substr(1)).starts_with(L')');
    const bool hasNone = wanted.compare(end, 1, L":") == 0 || wanted.compare(end, 1, L";") == 0;
    return areEmpty && hasNone ? wanted.substr(0, end) + L"()" + wanted.substr(end) : wanted;
}

std::wstring ChangeCode(const std::wstring& written, const std::wstring& wanted, TSourceLanguageKind language) {
    auto said = InWrittenOrder(wanted, written, language);
    if (language == lanPascal) said = WithWrittenParentheses(said, written);
    auto code = Changed(written, said, language);
    const auto directives = DirectivesIn(written, language);
    if (DirectivesIn(code, language) != directives) RefuseDirectives(JoinStrings(directives, L" "));
    return code;
}
