#include "engine/csharp/FirstValues.h"
#include <algorithm>

namespace {
// Reads statement by statement, and knows at each place whether the variable has its value on all ways that lead there.
class TFirstValueReader {
public:
    TFirstValueReader(const TLines& source, const TTextRange& code, std::wstring_view name, const TCSharpUses& uses)
        : Reader(source, lanCSharp, code.Start, {tkComment, tkDirective}), Range(code), Name(name), Uses(uses) {}
    bool Read();

private:
    bool Is(std::wstring_view token) const { return Reader->TokenKind != tkString && Reader.Token() == token; }
    template <class... T> bool IsAny(T... tokens) const { return (Is(tokens) || ...); }
    bool Ends() const { return Reader->TokenKind == tkEnd || Reader.Start() >= Range.End; }
    void Next();
    void NoteUse();

    void Statement();
    void Content();
    void Branch(bool& setsValue);   // one of several, or of none
    void Block();
    void If();
    void Switch();
    void Try();
    void Loop();
    void Jump();
    void Heading();                     // while (...)
    void Code(std::wstring_view end);   // up to that, and behind it

    TCodeReader Reader;
    const TTextRange Range;
    const std::wstring_view Name;
    const TCSharpUses& Uses;
    int Depth = 0;

    bool HasValue = false;     // also behind a "return", where no way leads
    bool LacksValue = false;   // it was needed before that
    bool IsPassedBy = false;   // "break" or "continue" came before that
    bool IsCertain = true;     // the token is evaluated in any case
};
}

bool TFirstValueReader::Read() {
    Reader.Next();
    while (!Ends())
        Statement();
    return HasValue && !LacksValue;
}

void TFirstValueReader::Next() {
    if (Ends()) return;
    if (Reader.Token() == Name) NoteUse();
    Reader.Next();
}

void TFirstValueReader::NoteUse() {
    const auto pos = Reader.Start();
    const auto use = std::ranges::find(Uses.All, pos, &TCSharpUse::Pos);
    if (use == Uses.All.end() || use->IsOfThis) return;
    const bool isInFunction = std::ranges::any_of(Uses.Functions, [&](auto& function) {
        return function.Start >= Range.Start && function.Start <= pos && pos < function.End;
    });
    if (use->SetsAnew && !isInFunction)
        HasValue |= IsCertain;
    else
        LacksValue |= !HasValue;
}

// Statements

void TFirstValueReader::Statement() {
    constexpr int deepest = 500;   // the stack is finite
    if (++Depth > deepest) {
        LacksValue = true;
        Next();
    } else {
        Content();
    }
    Depth--;
}

void TFirstValueReader::Content() {
    if (Is(L"{")) return Block();
    if (Is(L"if")) return If();
    if (Is(L"switch")) return Switch();
    if (Is(L"try")) return Try();
    if (IsAny(L"do", L"for", L"foreach", L"while")) return Loop();
    if (IsAny(L"break", L"continue", L"goto", L"return", L"throw")) return Jump();
    if (IsAny(L"checked", L"fixed", L"lock", L"unchecked", L"unsafe", L"using")) {
        Heading();
        return Statement();
    }
    Code(L";");
}

void TFirstValueReader::Branch(bool& setsValue) {
    const bool hadValue = HasValue;
    Statement();
    setsValue &= HasValue;
    HasValue = hadValue;
}

void TFirstValueReader::Block() {
    Next();
    while (!Ends() && !Is(L"}"))
        Statement();
    Next();
}

void TFirstValueReader::If() {
    bool setsValue = true;
    Heading();
    Branch(setsValue);
    if (!Is(L"else")) return;
    Next();
    Branch(setsValue);
    HasValue |= setsValue;
}

void TFirstValueReader::Switch() {
    Heading();
    const bool hadValue = HasValue, wasPassedBy = std::exchange(IsPassedBy, false);
    bool hasDefault = false;
    Next();
    while (!Ends() && !Is(L"}")) {
        if (IsAny(L"case", L"default")) {
            hasDefault |= Is(L"default");
            HasValue = hadValue;
            Code(L":");
        } else {
            Statement();
        }
    }
    Next();
    HasValue = hadValue || (hasDefault && !IsPassedBy);
    IsPassedBy |= wasPassedBy;
}

void TFirstValueReader::Try() {
    bool setsValue = true;
    Next();
    Branch(setsValue);
    while (Is(L"catch")) {
        Heading();
        Branch(setsValue);
    }
    if (Is(L"finally")) {
        Next();
        Statement();
    }
    HasValue |= setsValue;
}

void TFirstValueReader::Loop() {
    const bool wasPassedBy = std::exchange(IsPassedBy, false);
    if (Is(L"do")) {
        Next();
        Statement();
        LacksValue |= IsPassedBy;
        Code(L";");
    } else {
        bool setsValue = true;   // if it runs at all
        Heading();
        Branch(setsValue);
    }
    IsPassedBy = wasPassedBy;
}

void TFirstValueReader::Jump() {
    const bool endsCode = IsAny(L"goto", L"return"), isThrow = Is(L"throw");
    Code(L";");
    LacksValue |= endsCode && !HasValue;
    IsPassedBy |= !endsCode && !isThrow && !HasValue;
    HasValue = true;
}

void TFirstValueReader::Heading() {
    const bool isFor = Is(L"for");
    Next();
    if (!Is(L"(")) return;
    Next();
    if (isFor) {
        Code(L";");
        Code(L";");
    }
    const bool hadValue = HasValue;
    Code(L")");
    if (isFor) HasValue = hadValue;   // the last part comes after the loop's own code
}

// Expressions

void TFirstValueReader::Code(std::wstring_view end) {
    int depth = 0, guarded = 0;   // the number of brackets around the token, and around the last "&&"
    for (; !Ends() && (depth || !Is(end)); Next()) {
        depth += IsAny(L"(", L"[", L"{") - IsAny(L")", L"]", L"}");
        if (depth < guarded || (depth == guarded && IsAny(L",", L"="))) IsCertain = true;
        if (IsCertain && IsAny(L"&&", L"||", L"??", L"?")) {
            IsCertain = false;
            guarded = depth;
        }
        if (!depth && IsCertain && Is(L":")) break;   // of a label
    }
    IsCertain = true;
    Next();
}

bool CSharpSetsFirst(const TLines& source, const TTextRange& code, std::wstring_view name, const TCSharpUses& uses) {
    return TFirstValueReader(source, code, name, uses).Read();
}
