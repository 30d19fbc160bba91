#include "engine/text/CodeWrap.h"
#include "rtl/text/Indents.h"
#include "sourcemodel/tokens/CodeText.h"

// 0: nowhere. In parentheses a parameter stays whole where that is possible.
static size_t BreakPosition(const std::wstring& text, TSourceLanguageKind language, size_t margin) {
    auto tokenizer = CreateCodeTokenizer(text, language);
    tokenizer->NextToken();
    size_t found = 0, foundInside = 0;
    int depth = 0;
    while (tokenizer->TokenKind != tkEnd && tokenizer->TokenKind != tkInvalid) {
        if (tokenizer->IsAny(L"([")) depth++;
        if (tokenizer->IsAny(L")]")) depth--;
        const bool isBehindComma = tokenizer->Is(L','), isBehindColon = tokenizer->Is(L':');
        const bool isBehindSeparator = isBehindComma || tokenizer->IsAny(L"(;{");
        if (tokenizer->NextToken() == tkComment && tokenizer->TokenText().starts_with(L"//")) break;
        if (tokenizer->TokenKind == tkEnd) break;
        if (isBehindComma && tokenizer->IsAny(L",]")) continue;   // int[,]
        const size_t start = size_t(tokenizer->GetTokenPos() - 1);
        const bool isBehindBlank = text[start - 1] <= L' ';
        if (isBehindSeparator || (isBehindBlank && depth <= 0))
            found = start;
        else if (isBehindBlank && !isBehindColon)
            foundInside = start;
        if ((found || foundInside) && tokenizer->GetTextOffset() > margin) break;
    }
    return found ? found : foundInside;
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
