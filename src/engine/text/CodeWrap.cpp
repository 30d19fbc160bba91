#include "engine/text/CodeWrap.h"
#include "rtl/text/Indents.h"
#include "sourcemodel/tokens/CodeText.h"

static bool IsBreakChar(wchar_t c) {
    return c <= L' ' || std::wstring_view(L"(,;{").find(c) != std::wstring_view::npos;
}

// 0: nowhere
static size_t BreakPosition(const std::wstring& text, TSourceLanguageKind language, size_t margin) {
    auto tokenizer = CreateCodeTokenizer(text, language);
    tokenizer->NextToken();
    size_t found = 0;
    while (tokenizer->TokenKind != tkEnd && tokenizer->TokenKind != tkInvalid) {
        if (tokenizer->NextToken() == tkComment && tokenizer->TokenText().starts_with(L"//")) break;
        const size_t start = size_t(tokenizer->GetTokenPos() - 1);
        if (tokenizer->TokenKind != tkEnd && IsBreakChar(text[start - 1])) found = start;
        if (found && tokenizer->GetTextOffset() > margin) break;
    }
    return found;
}

TLines WrapCode(std::wstring line, TSourceLanguageKind language, int margin, int continuationIndent, int tabWidth) {
    line = TrimRight(ExpandLeadingTabs(line, tabWidth));
    auto prefix = Spaces(IndentColumns(line, tabWidth) + continuationIndent);
    TLines lines;
    while (line.size() > size_t(margin)) {
        size_t end = BreakPosition(line, language, size_t(margin));
        if (!end || (!lines.empty() && end <= prefix.size())) break;
        lines.push_back(TrimRight(line.substr(0, end)));
        line = prefix + line.substr(end + LeadingWhiteSpaceCount(std::wstring_view(line).substr(end)));
    }
    lines.push_back(line);
    return lines;
}
