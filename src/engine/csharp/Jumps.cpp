#include "engine/csharp/Jumps.h"
#include "engine/csharp/Statements.h"
#include "rtl/settings/Enums.h"
#include <algorithm>

namespace {
enum TCatcher : uint8_t { caLoop, caSwitch, caFunction, caHandler };
using TCatchers = TSet<TCatcher>;

// Follows a body token by token, and knows the statements around each that catch jumps.
class TJumpFinder {
public:
    TJumpFinder(const TLines& source, TTextPos body, TTextRange part);
    TCSharpJumps Find();

private:
    struct TAround {
        TCatcher Kind;
        size_t Depth;    // the number of brackets around it
        bool IsInPart;   // it begins there
    };
    struct TToken {
        TTokenKind Kind;
        std::wstring Text;
        TTextPos Start;
    };

    bool Is(size_t i, std::wstring_view text) const { return i < Tokens.size() && Tokens[i].Text == text; }
    bool IsInPart(size_t i) const { return Tokens[i].Start >= Part.Start && Tokens[i].Start < Part.End; }
    void Read(size_t i);
    void EndStatement(size_t next);
    TCatchers CatchersOf(size_t i) const;   // for the jump that begins there
    bool LeadsOut(size_t i) const;          // a jump that begins there
    bool EndsFunction(size_t next) const;   // the part does, behind which this token stands

    std::vector<TToken> Tokens;
    std::vector<TAround> Around;
    size_t Depth = 0;
    const TLines& Source;
    const TTextRange Part;
};
}

TJumpFinder::TJumpFinder(const TLines& source, TTextPos body, TTextRange part) : Source(source), Part(part) {
    TCodeReader reader(source, lanCSharp, body, {tkComment, tkDirective});
    for (size_t depth = 0; reader.Next() != tkEnd;) {
        Tokens.push_back({reader->TokenKind, std::wstring(reader.Token()), reader.Start()});
        depth += reader.Is(L"{");
        if (reader.Is(L"}") && --depth == 0) break;
    }
}

void TJumpFinder::EndStatement(size_t next) {
    if (Is(next, L"else") || Is(next, L"catch") || Is(next, L"finally")) return;
    std::erase_if(Around, [&](auto& statement) { return statement.Depth >= Depth; });
}

void TJumpFinder::Read(size_t i) {
    static const std::pair<const wchar_t*, TCatcher> words[] = {
        {L"catch", caHandler}, {L"delegate", caFunction}, {L"do", caLoop},   {L"for", caLoop},
        {L"foreach", caLoop},  {L"switch", caSwitch},     {L"while", caLoop}};
    for (auto& [word, kind] : words)
        if (Is(i, word)) Around.push_back({kind, Depth, IsInPart(i)});
    if (i > 1 && Is(i, L"{") && Is(i - 1, L">") && Is(i - 2, L"=")) Around.push_back({caFunction, Depth, IsInPart(i)});
    if (Is(i, L"{") || Is(i, L"(") || Is(i, L"[")) Depth++;
    if ((Is(i, L"}") || Is(i, L")") || Is(i, L"]")) && Depth > 0) Depth--;
    if (Is(i, L";") || Is(i, L"}")) EndStatement(i + 1);
}

TCatchers TJumpFinder::CatchersOf(size_t i) const {
    if (i && Is(i - 1, L".")) return {};
    if (Is(i, L"return") || (Is(i, L"yield") && (Is(i + 1, L"return") || Is(i + 1, L"break")))) return caFunction;
    if (Is(i, L"throw") && Is(i + 1, L";")) return caHandler;
    if (Is(i, L"continue")) return caLoop;
    if (Is(i, L"break")) return {caLoop, caSwitch};
    if (Is(i, L"goto") && (Is(i + 1, L"case") || Is(i + 1, L"default"))) return caSwitch;
    return {};
}

bool TJumpFinder::LeadsOut(size_t i) const {
    if (!IsInPart(i)) return false;
    const auto catchers = CatchersOf(i);
    const bool hasLabel = Is(i, L"goto") && !catchers;
    if (hasLabel)
        for (size_t label = 0; label + 1 < Tokens.size(); label++)
            if (IsInPart(label) && Is(label + 1, L":") && Is(i + 1, Tokens[label].Text)) return false;
    const auto around = std::find_if(Around.rbegin(), Around.rend(), [=](auto& a) { return catchers.Has(a.Kind); });
    return hasLabel || (catchers && (around == Around.rend() || !around->IsInPart));
}

bool TJumpFinder::EndsFunction(size_t next) const {
    const auto last = std::find_if(Around.rbegin(), Around.rend(), [](auto& each) { return each.Kind != caHandler; });
    const auto around = last == Around.rend() ? TAround{caFunction, 0, false} : *last;
    if (around.Kind != caFunction) return false;
    if (Is(next, L";")) next++;
    for (size_t depth = Depth; depth > around.Depth; depth--)
        if (!Is(next++, L"}")) return false;
    return true;
}

TCSharpJumps TJumpFinder::Find() {
    TCSharpJumps jumps;
    bool returns = false, returnsValue = false, isEnd = false;
    size_t last = 0;   // in the part
    for (size_t i = 0; i < Tokens.size(); i++) {
        if (IsInPart(i)) last = i;
        if (last && i == last + 1) {
            isEnd = EndsFunction(i);
            jumps.IsInFunction = std::ranges::count(Around, caFunction, &TAround::Kind) > 0;
        }
        if (LeadsOut(i) && Is(i, L"return")) {
            returns = true;
            returnsValue |= !Is(i + 1, L";");
        } else if (LeadsOut(i) && jumps.Impossible.empty()) {
            jumps.Impossible = Tokens[i].Text;
        }
        Read(i);
    }
    const auto statement = CSharpStatementAt(Source, Tokens[0].Start, Tokens[last].Start);
    const bool endsWithReturn = std::ranges::any_of(
        Tokens, [&](auto& token) { return token.Start == statement && token.Text == L"return"; });
    jumps.ReturnsValue = returnsValue && (isEnd || endsWithReturn);
    jumps.LosesReturn = returns && !isEnd && !jumps.ReturnsValue;
    if (jumps.LosesReturn && returnsValue) jumps.Impossible = L"return";
    return jumps;
}

TCSharpJumps CSharpJumpsOutOf(const TLines& source, TTextPos body, TTextRange part) {
    return TJumpFinder(source, body, part).Find();
}
