#pragma once
#include "engine/pascal/code/Statements.h"
#include <optional>

// A variable that a statement declares: "var List := TList.Create;", "for each Name: string in Names do", "on E: Exception do".
struct TInlineVariable {
    std::wstring Name;
    std::wstring Type;    // empty: that of the value
    std::wstring Value;   // empty: it gets none here
    TTextPos Statement;   // that declares it
};

// Reads the body of a routine once, and knows at each place which of them code can use there.
class TInlineVariableReader {
public:
    using TStatement = TStatementReader::TStatement;
    TInlineVariableReader(const TLines& source, TTextPos begin)   // the body's first word
        : Statements(source, begin), IsInBody(Statements.Next()) {}
    void MoveTo(TTextPos);   // no place above the last one

    const std::vector<TStatement>& Around() const { return Statements.Around(); }
    std::wstring HeadOf(const TStatement&) const;          // of a "with" around the place: "with First, Second"
    std::vector<TInlineVariable> Known();                  // the innermost last
    const TInlineVariable* Find(std::wstring_view name);   // null: none is called so

private:
    struct TDeclaration {
        std::vector<TStatement> Around;   // the declaring one last
        std::wstring Head;                // its text without comments, up to "do"
        std::optional<std::vector<TInlineVariable>> Variables;
    };
    void TakeToken();
    const std::vector<TInlineVariable>& KnownFrom(TDeclaration&);   // of those that it declares

    TStatementReader Statements;
    bool IsInBody;
    std::vector<TDeclaration> Declarations;
};

// Those that code at a place of a body can use.
std::vector<TInlineVariable> InlineVariablesAt(const TLines& source, TTextPos begin, TTextPos pos);
// Whether code behind that place uses a variable.
bool IsUsedBehind(const TLines& source, TTextPos begin, TTextPos pos, const TInlineVariable&);
