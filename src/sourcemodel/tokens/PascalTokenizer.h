#pragma once
#include "sourcemodel/tokens/Tokenizers.h"

// Object Pascal. Keywords are words, "&end" is one word, and a string is one token with its #13#10.
class TPascalTokenizer : public TLWBaseTokenizer {
public:
    using TLWBaseTokenizer::TLWBaseTokenizer;
    static constexpr TSourceLanguageKind Language = lanPascal;

protected:
    bool PassOperators();   // those behind the current token; false: there are none

private:
    TTokenKind ScanToken() override;
    TTokenKind Comment(size_t opener, std::wstring_view closer);
    TTokenKind Number();
    TTokenKind String();
};
