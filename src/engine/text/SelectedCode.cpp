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

TTextRange RangeOfValue(const TLines& source, TTextRange range, TSourceLanguageKind language) {
    range = TrimmedRange(source, range, language);
    TCodeReader reader(source, language, range.Start, {tkComment});   // its last branch belongs to it: 1 {$ENDIF};
    TTextPos former = range.Start, end = range.End;
    while (reader.Next() != tkEnd && reader.Start() < range.End) {
        end = reader.Is(L";") ? former : range.End;
        former = reader.End();
    }
    return {range.Start, end};
}

void RefuseNoCode(const TLines& source, TTextPos from, TTextRange range, TSourceLanguageKind language) {
    constexpr TTokenKinds noCode{tkComment, tkDirective, tkInvalid};
    constexpr TTokenKinds wholeOnly = noCode + tkString;
    TCodeReader reader(source, language, from);
    bool hasCode = false, isCut = false;
    while (reader.Next() != tkEnd && reader.Start() < range.End) {
        if (reader.End() <= range.Start) continue;
        const bool isWhole = range.Start <= reader.Start() && reader.End() <= range.End;
        isCut = isCut || (!isWhole && wholeOnly.Has(reader->TokenKind));
        hasCode = hasCode || !noCode.Has(reader->TokenKind);
    }
    if (isCut || !hasCode) throw EZERavuvException(L"The selection is no code: it lies in a comment or string");
}

void RefuseCutWord(const TLines& source, const TTextRange& range, TSourceLanguageKind language) {
    const auto cuts = [](const TCodeReader& token, TTextPos pos) { return token.Start() < pos && pos < token.End(); };
    TCodeReader reader(source, language);
    while (reader.Next() != tkEnd && reader.Start() < range.End)
        if (cuts(reader, range.Start) || cuts(reader, range.End))
            throw EZERavuvException(L"The selection has only a part of: " +
                                    SplitLines(std::wstring(reader.Token()))[0]);
}

std::wstring WithSemicolon(std::wstring code, TSourceLanguageKind language) {
    auto tokenizer = CreateCodeTokenizer(code, language);
    tokenizer->SkipKinds = {tkComment, tkDirective};
    size_t end = 0;
    while (tokenizer->NextToken() != tkEnd)
        end = tokenizer->GetTextOffset();
    return code.insert(end, L";");
}
