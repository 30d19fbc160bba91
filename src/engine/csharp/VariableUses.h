#pragma once
#include "engine/text/CodeReader.h"

// Where the code of a C# body uses names, and what it does to them.
struct TCSharpUse {
    enum TKind : uint8_t {
        Reads,
        Calls,         // x.Go()
        ChangesPart,   // x.Y = 1, x[0] = 1
        Changes,       // x = 1, x += 1, x++, --x, Read(out x)
    };
    TTextPos Pos;
    std::wstring Name;
    TKind Kind = Reads;
    std::wstring Called;          // the method of x.Go()
    bool IsOfThis = false;        // this.x
    bool SetsAnew = false;        // x = 1, Read(out x), but not x = x + 1
    bool IsByReference = false;   // Read(out x)
};

// A lambda, an anonymous method, or what a query evaluates for each element
struct TCSharpFunction : TTextRange {
    bool RunsAtOnce = false;   // and never later: items.Find(x => x.Id == id)
    TTextRange Loop;           // that it does so for: foreach (Item item in items.Where(x => x.Id > id)) ...
};

class TCSharpUses {
public:
    // "body" is the place of its "{".
    TCSharpUses(const TLines& source, TTextPos body);
    explicit TCSharpUses(const std::wstring& code) : TCSharpUses(SplitLines(code), {}) {}

    std::vector<TCSharpUse> All;
    std::vector<TCSharpFunction> Functions;
    std::vector<TTextRange> Loops;     // what they repeat, and functions, which may run again
    std::vector<TTextRange> Checked;   // where an overflow is noticed
    TTextPos EndOfBlockAt(TTextPos) const;

private:
    struct TToken {
        TTokenKind Kind;
        bool IsOfTypes;   // a comma that ends no value: new Pair<int, Order>(...)
        std::wstring Text;
        TTextRange Range;
        size_t Match = 0;    // of a bracket: the other one
        size_t Around = 0;   // the bracket that is open there
    };
    bool Is(size_t i, std::wstring_view text) const {
        return i < Tokens.size() && Tokens[i].Text == text && !Tokens[i].IsOfTypes;
    }
    bool IsWord(size_t i) const { return i < Tokens.size() && Tokens[i].Kind == tkWord; }
    bool Opens(size_t i) const { return Is(i, L"(") || Is(i, L"[") || Is(i, L"{"); }
    bool Closes(size_t i) const { return Is(i, L")") || Is(i, L"]") || Is(i, L"}"); }
    size_t EndOfValue(size_t i) const;
    size_t EndOfStatement(size_t i) const;
    TTextRange RangeOf(size_t first, size_t last) const;
    bool Assigns(size_t i) const;
    bool NamesMember(size_t i) const;
    bool SetsAnew(size_t name) const;
    void MatchBrackets();
    void ReadUse(size_t i);
    void ReadFunction(size_t i);
    void ReadGoto(size_t i);
    void ReadQuery(size_t i);
    void AddFunction(size_t i, size_t first, size_t last);
    bool IsArrow(size_t i) const;
    bool RunsArguments(size_t open) const;
    size_t RunBy(size_t function) const;

    std::vector<TToken> Tokens;
};
