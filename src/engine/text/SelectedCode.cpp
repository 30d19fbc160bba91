#include "engine/text/SelectedCode.h"

TTextRange TrimmedRange(const TLines& source, TTextRange range, TSourceLanguageKind language) {
    TCodeReader reader(source, language, range.Start);
    reader.Next();
    range.Start = reader.Start();
    TTextPos end = range.End;
    for (; reader->TokenKind != tkEnd && reader.Start() < range.End; reader.Next())
        end = std::min(reader.End(), range.End);
    return {range.Start, end};
}

std::wstring WithSemicolon(std::wstring code, TSourceLanguageKind language) {
    auto tokenizer = CreateCodeTokenizer(code, language);
    tokenizer->SkipKinds = {tkComment, tkDirective};
    size_t end = 0;
    while (tokenizer->NextToken() != tkEnd)
        end = tokenizer->GetTextOffset();
    return code.insert(end, L";");
}
