#pragma once
#include "sourcemodel/parsers/ModuleParser.h"

enum TCSharpKeywordKind : uint8_t {
    kwNamespace,
    kwClass,
    kwInterface,
    kwStruct,
    kwEnum,
    kwUsing,
    kwConst,
    kwDelegate,
    kwEvent,
    kwOperator,
    kwModifier
};

// A word that begins a declaration or stands before one.
struct TCSharpKeyword {
    std::wstring_view Word;
    TCSharpKeywordKind Kind;
    TModifier Modifier = TModifier(ModifierCount);   // none
};

// What parsing and editing of C# declarations have in common. As with names, the current token is then the first one
// behind what was read.
class TCSharpDeclarationReader : public TModuleParser<TCSharpTokenizerHelper> {
protected:
    using TModuleParser::TModuleParser;

    const TCSharpKeyword* Keyword() const;   // that the current token is; null for all other tokens
    bool IsWord(std::wstring_view word) const { return TokenKind == tkWord && TokenText() == word; }
    void Expect(wchar_t symbol) {
        if (!Is(symbol)) SyntaxError();
    }

    std::wstring ReadParameters(wchar_t open, wchar_t close);   // in brackets
    std::wstring ReadInitializer(bool ofEnumValue = false);     // from "="
    std::wstring ReadConstraints();                             // "where" clauses, a line each
    void SkipCode(wchar_t open, wchar_t close);                 // from one to the other, which stays current
    bool BeginsDeclaration() const;                             // the current token can't stand between statements

    void Directive() override;
    void CheckIdentifier() override;
    void CheckListIdentifier(wchar_t open) override;
    void CheckBracketedIdentifier() override;

    int Depth = 0;                      // of open scopes
    TCursor LastBrace = {};             // of those that close something in the code read last
    bool BetweenDeclarations = false;   // the token being read begins one, or ends their owner

private:
    void SkipBranches();
    void CheckCodeWord() {   // the closing bracket is missing before it
        if (BeginsDeclaration()) SyntaxError();
    }
    bool BeginsMethod() const;
    void TryTypeArguments();
    std::wstring ReadConstraint();

    std::vector<int> Conditions;   // the depth of each open "#if"; -1: in the midst of a declaration
};
