#pragma once
#include "engine/text/CodeReader.h"

// Reads the body of a routine token by token, and knows which statements stand around each one.
class TStatementReader {
public:
    enum TPart : uint8_t {
        spHead,         // its expressions, up to "then", "do" or "of"; all of an assignment or call
        spBranch,       // the one statement below its head or label
        spStatements,   // any number of them, as between "begin" and "end"
        spLabels,       // of a "case"
        spDone          // behind its "end"
    };
    struct TStatement {
        std::wstring Word;   // with which it begins
        TTextPos Start;
        bool IsBranch = false;   // of the statement around it: no other one can stand before it
        TPart Part = spHead;
        int Section = 0;           // of its branches or lists, of which one runs after the other or instead of it
        TTextPos Condition = {};   // behind "until", which is its head as well
        int Depth = 0;             // of open parentheses
        int TokenCount = 0;
        bool Is(std::wstring_view word) const { return SameText(Word, word); }
        bool IsLoop() const { return Is(L"for") || Is(L"while") || Is(L"repeat"); }
        bool IsSamePart(const TStatement& other) const { return Start == other.Start && Section == other.Section; }
    };

    TStatementReader(const TLines& source, TTextPos begin)   // the body's first word
        : Reader(source, lanPascal, begin, {tkComment, tkDirective}) {}
    bool Next();   // false: the body has ended
    const TCodeReader& Token() const { return Reader; }
    TTextPos FormerEnd() const { return Former; }                    // of the token before
    const std::vector<TStatement>& Around() const { return Open; }   // the outermost first; the last one may begin here

private:
    void Begin();
    void Continue();
    bool Close();   // words that end a statement; false: this is none
    void EndStatement();
    void GoOn(TPart);   // the next statement belongs to this part
    template <class F> TStatement* Reopen(F isWanted);

    TCodeReader Reader;
    std::vector<TStatement> Open;
    TTextPos Former;
    bool Begins = true;   // a statement does, with the next token
};

// Those that hold a place in the body, the outermost first.
std::vector<TStatementReader::TStatement> StatementsAround(const TLines& source, TTextPos begin, TTextPos pos);

bool EndsStatement(const TCodeReader& token);   // the one that stands before it

// The words with which selected code leaves what stands around it; empty: there is none.
struct TPascalJumps {
    std::wstring Impossible;   // from a routine of its own: "goto", or "Break" of a loop around it
    std::wstring Lost;         // "Exit" when other code follows, which it would no longer end
};
TPascalJumps JumpsOutOf(const TLines& source, TTextPos begin, const TTextRange& selection);

// Whether code of the body reads a variable that it hasn't set before.
bool IsReadFirst(const TLines& source, TTextPos begin, const TTextRange& code, const std::wstring& name);
// Whether what runs before that place names a variable, or sets it in the last round of a loop around it.
bool MayBeSetBefore(const TLines& source, TTextPos begin, TTextPos pos, const std::wstring& name);
// Whether what runs behind that code does, also in the next round of a loop around it.
bool IsReadBehind(const TLines& source, TTextPos begin, const TTextRange& code, const std::wstring& name);
