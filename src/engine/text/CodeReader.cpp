#include "engine/text/CodeReader.h"
#include <climits>

static std::wstring TextFrom(const TLines& lines, int first) {
    constexpr std::wstring_view lineEnd = L"\r\n";
    size_t size = 0;
    for (size_t i = size_t(first); i < lines.size(); i++)
        size += lines[i].size() + lineEnd.size();
    std::wstring text;
    text.reserve(size);
    for (size_t i = size_t(first); i < lines.size(); i++)
        text.append(lines[i]).append(lineEnd);
    return text;
}

static int NumberOf(int column) { return column < INT_MAX ? column + 1 : column; }   // an entity may lack its end

TCodeReader::TCodeReader(const TLines& lines, TTextPos from)
    : FirstLine(std::clamp(from.Line, 0, int(lines.size()))), Text(TextFrom(lines, FirstLine)) {}

TCodeReader::TCodeReader(const TLines& lines, TSourceLanguageKind language, TTextPos from, TTokenKinds skip)
    : TCodeReader(lines, from) {
    Tokenizer = CreateCodeTokenizer(Text, language);
    Tokenizer->SkipKinds = skip;
    Tokenizer->GotoLine(1, NumberOf(from.Column));
}

TCodeReader::TCodeReader(const TLines& lines, TPlainText, TTextPos from) : TCodeReader(lines, from) {
    Tokenizer = std::make_unique<TPlainTextTokenizer>(Text);
    Tokenizer->GotoLine(1, NumberOf(from.Column));
}

int LineBelowComments(const TLines& lines, TSourceLanguageKind language, TTextPos place) {
    TCodeReader reader(lines, language, place);
    int last = place.Line;
    while (reader.Next() == tkComment && reader.Start().Line == last)
        last = reader.End().Line;
    return last + 1;
}

bool HasCode(std::wstring_view text, TSourceLanguageKind language) {
    return TCodeReader(SplitLines(text), language, {}, {tkComment, tkDirective}).Next() != tkEnd;
}
