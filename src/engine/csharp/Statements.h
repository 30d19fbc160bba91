#pragma once
#include "engine/text/CodeReader.h"

// Where an expression stands in a C# body, and what has to happen before it is evaluated.
struct TCSharpExpressionPlace {
    TTextRange Statement;      // the innermost one around it: another one can stand before it
    bool IsEmbedded = false;   // ... when both get braces, because it follows "if (x)" or "else" without any
    TTextPos HeadEnd;          // behind that
    TTextPos Outermost;        // the start of the statement around it that stands in a block
    enum TEvaluation : uint8_t {
        Once,
        InElseIf,     // when the conditions above have failed
        InLoop,       // each time
        InFunction,   // of a lambda or a query: when that is called
    } Evaluation = Once;
    std::wstring Guard;   // "&&", "||", "??" or "?": only when what stands before it says so
};

// "body" is the place of its "{".
TCSharpExpressionPlace CSharpExpressionAt(const TLines& source, TTextPos body, TTextPos expression);

// The start of the statement around a place, before which another one can stand.
inline TTextPos CSharpStatementAt(const TLines& source, TTextPos body, TTextPos pos) {
    return CSharpExpressionAt(source, body, pos).Outermost;
}

// Tells of one token after the other whether it belongs to type arguments, where "<" and "," are no operators:
// Find<IList<int>, Order>(...)
class TCSharpTypeArguments {
public:
    bool Have(TCodeReader&);

private:
    TTextPos End;   // of those that began last
};

// «a + b» * c and a - «b + c»: alone it would have another value.
bool IsPartOfCSharpExpression(const TLines& source, TTextPos body, const TTextRange& selection);

// a == b && c   !found   Its value is true or false, whatever stands around it.
bool IsCSharpCondition(const TLines& source, const TTextRange& expression);

// «a[i», «Close(); }», «else Add(1);», or an "if" without its "else"
bool HasPartOfCSharpBlock(const TLines& source, TTextPos body, const TTextRange& selection);
