#pragma once
#include "rtl/text/Strings.h"
#include "shared/text/TextPlaces.h"
#include "sourcemodel/tokens/CodeText.h"

// Reads a module's lines as tokens from a place on, with places as the engine counts them.
class TCodeReader {
public:
    TCodeReader(const TLines& lines, TSourceLanguageKind language, TTextPos from = {}, TTokenKinds skip = {});
    enum TPlainText { PlainText };
    TCodeReader(const TLines& lines, TPlainText, TTextPos from = {});   // comments and strings are read as words too
    TCodeReader(const TCodeReader&) = delete;

    TTokenKind Next() { return Tokenizer->NextToken(); }   // tkEnd; tkInvalid for what can't be read
    TLWBaseTokenizer* operator->() const { return Tokenizer.get(); }
    std::wstring_view Token() const { return Tokenizer->TokenText(); }
    bool Is(std::wstring_view symbol) const { return Tokenizer->TokenIsSymbol(symbol); }
    bool IsWord(std::wstring_view word) const { return Tokenizer->TokenKind == tkWord && SameText(Token(), word); }

    TTextPos Start() const { return PlaceOf(Tokenizer->Start); }   // of the token
    TTextPos End() const { return PlaceOf(Tokenizer->Here); }      // behind it
    TTextRange Range() const { return {Start(), End()}; }

private:
    TCodeReader(const TLines& lines, TTextPos from);
    TTextPos PlaceOf(const TCursor& cursor) const { return {FirstLine + cursor.Line - 1, cursor.Column() - 1}; }

    const int FirstLine;
    const std::wstring Text;   // from that line on
    std::unique_ptr<TLWBaseTokenizer> Tokenizer;
};

// The first line below a place and below the comments that begin behind it
int LineBelowComments(const TLines&, TSourceLanguageKind, TTextPos);

bool HasCode(std::wstring_view text, TSourceLanguageKind);   // more than blanks, comments and directives
