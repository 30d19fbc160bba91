#include "engine/csharp/Statements.h"

namespace {
// Reads a body and knows in which statement it is.
class TStatementFinder {
public:
    TStatementFinder(const TLines& source, TTextPos body) : Reader(source, lanCSharp, body, {tkComment, tkDirective}) {}
    TTextPos StatementAt(TTextPos pos);

private:
    enum TContent : uint8_t {
        ctStatements,
        ctSections,     // of a "switch"
        ctExpressions   // in parentheses, brackets or an initializer
    };
    struct TBlock {
        TContent Content = ctStatements;
        TTextPos Around;           // the statement that the block belongs to
        bool IsFunction = false;   // of an expression, which goes on behind it
        // What has been read in it
        int Dos = 0;                                                   // without their "while"
        bool IsInLabel = false;                                        // behind "case"
        bool HasNew = false, HasSwitch = false, HasDelegate = false;   // the statement, so far
    };

    bool ContinuesStatement();
    void ReadWord();
    void ReadSymbol();
    void Open();
    void Close();
    TBlock& Innermost() { return Blocks.back(); }

    TCodeReader Reader;
    std::vector<TBlock> Blocks{TBlock{}};
    std::wstring Before, Last;   // the two tokens that were read before
    TTextPos Start;              // of the statement
    bool Begins = false;         // a statement, with the next token
};
}

TTextPos TStatementFinder::StatementAt(TTextPos pos) {
    while (Reader.Next() != tkEnd && Reader.Start() <= pos) {
        if (std::exchange(Begins, false) && !ContinuesStatement()) {
            auto& block = Innermost();
            const bool isLabel = block.Content == ctSections && (Reader.IsWord(L"case") || Reader.IsWord(L"default"));
            Start = isLabel ? block.Around : Reader.Start();
            block.IsInLabel = isLabel;
            block.HasNew = block.HasSwitch = block.HasDelegate = false;
        }
        if (Reader->TokenKind == tkWord) ReadWord();
        if (Reader->TokenKind == tkSymbol) ReadSymbol();
        Before = std::exchange(Last, Reader.Token());
    }
    return Start;
}

bool TStatementFinder::ContinuesStatement() {
    if (Reader.IsWord(L"while") && Innermost().Dos > 0) {
        Innermost().Dos--;
        return true;
    }
    return Reader.IsWord(L"else") || Reader.IsWord(L"catch") || Reader.IsWord(L"finally");
}

void TStatementFinder::ReadWord() {
    auto& block = Innermost();
    if (Reader.IsWord(L"do")) block.Dos++;
    if (Reader.IsWord(L"new")) block.HasNew = true;
    if (Reader.IsWord(L"switch")) block.HasSwitch = true;
    if (Reader.IsWord(L"delegate")) block.HasDelegate = true;
}

void TStatementFinder::ReadSymbol() {
    if (Reader.Is(L"{")) return Open();
    if (Reader.Is(L"}") || Reader.Is(L")") || Reader.Is(L"]")) return Close();
    if (Reader.Is(L"(") || Reader.Is(L"[")) return Blocks.push_back({ctExpressions, Start});
    auto& block = Innermost();
    const bool endsLabel = Reader.Is(L":") && std::exchange(block.IsInLabel, false);
    Begins = endsLabel || (Reader.Is(L";") && block.Content != ctExpressions);
}

void TStatementFinder::Open() {
    auto& outer = Innermost();
    TBlock block{ctStatements, Start, Before + Last == L"=>" || outer.HasDelegate};
    if (!block.IsFunction && outer.HasSwitch)
        block.Content = ctSections;
    else if (!block.IsFunction && (outer.Content == ctExpressions || outer.HasNew || Last == L"="))
        block.Content = ctExpressions;
    outer.HasSwitch = outer.HasDelegate = false;
    Begins = block.Content != ctExpressions;
    Blocks.push_back(block);
}

void TStatementFinder::Close() {
    if (Blocks.size() == 1) return;   // the source isn't complete
    const auto block = Innermost();
    Blocks.pop_back();
    Start = block.Around;
    Begins = block.Content != ctExpressions && !block.IsFunction;
}

TTextPos CSharpStatementAt(const TLines& source, TTextPos body, TTextPos pos) {
    return TStatementFinder(source, body).StatementAt(pos);
}
