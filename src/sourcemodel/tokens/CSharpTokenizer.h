#pragma once
#include "sourcemodel/tokens/LanguageMode.h"
#include "sourcemodel/tokens/Tokenizers.h"

// C#. Keywords are words, "@class" is one word, a directive is the rest of its line.
class TCSharpTokenizer : public TLWBaseTokenizer {
public:
    using TLWBaseTokenizer::TLWBaseTokenizer;
    static constexpr TSourceLanguageKind Language = lanCSharp;

protected:
    int Version = CSharpSyntaxVersion();
    bool HasDoubtfulComment = false;     // another one begins in it: it is switched-off code, or is just being typed
    bool EndsDoubtfulComments = false;   // with their first line; off: where they end for a compiler

private:
    TTokenKind ScanToken() override;
    TTokenKind Number();
    TTokenKind String(wchar_t quote);
    TTokenKind VerbatimString();
};

enum TCSharpNumberType : uint8_t { ntNone, ntInt, ntLong, ntUInt, ntULong, ntDouble, ntFloat, ntDecimal };
TCSharpNumberType CSharpNumberType(std::wstring_view number);   // of the text of a number token
