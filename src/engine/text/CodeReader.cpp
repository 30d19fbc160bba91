#include "engine/text/CodeReader.h"

TCodeReader::TCodeReader(const TLines& lines, TTextPos from)
    : FirstLine(std::clamp(from.Line, 0, int(lines.size()))),
      Text(JoinLines({lines.begin() + FirstLine, lines.end()})) {}

TCodeReader::TCodeReader(const TLines& lines, TSourceLanguageKind language, TTextPos from, TTokenKinds skip)
    : TCodeReader(lines, from) {
    Tokenizer = CreateCodeTokenizer(Text, language);
    Tokenizer->SkipKinds = skip;
    Tokenizer->GotoLine(1, from.Column + 1);
}

TCodeReader::TCodeReader(const TLines& lines, TPlainText, TTextPos from) : TCodeReader(lines, from) {
    Tokenizer = std::make_unique<TPlainTextTokenizer>(Text);
    Tokenizer->GotoLine(1, from.Column + 1);
}
