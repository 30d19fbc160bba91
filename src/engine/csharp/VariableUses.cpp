#include "engine/csharp/VariableUses.h"
#include "engine/csharp/Statements.h"
#include "sourcemodel/languages/Languages.h"
#include <algorithm>

TCSharpUses::TCSharpUses(const TLines& source, TTextPos body) {
    TCodeReader reader(source, lanCSharp, body, {tkComment, tkDirective});
    TCSharpTypeArguments types;
    for (int depth = 0; reader.Next() != tkEnd;) {
        const bool isOfTypes = types.Have(reader) && reader.Is(L",");
        Tokens.push_back({reader->TokenKind, isOfTypes, std::wstring(reader.Token()), reader.Range()});
        depth += reader.Is(L"{") - reader.Is(L"}");
        if (reader.Is(L"}") && depth <= 0) break;
    }
    MatchBrackets();
    for (size_t i = 0; i < Tokens.size(); i++) {
        if (Tokens[i].Kind == tkString) continue;
        ReadUse(i);
        ReadFunction(i);
        if (Is(i, L"for")) Loops.push_back(RangeOf(EndOfStatement(i + 2), EndOfStatement(i)));   // behind "int i = 0"
        if (Is(i, L"foreach") || Is(i, L"while") || Is(i, L"do")) Loops.push_back(RangeOf(i, EndOfStatement(i)));
        if (Is(i, L"goto") && IsWord(i + 1)) ReadGoto(i);
        if (Is(i, L"checked") && Opens(i + 1)) Checked.push_back(RangeOf(i + 1, Tokens[i + 1].Match));
    }
}

// Back to a label it makes a loop.
void TCSharpUses::ReadGoto(size_t i) {
    for (size_t label = 0; label < i; label++)
        if (Is(label, Tokens[i + 1].Text) && Is(label + 1, L":")) Loops.push_back(RangeOf(label, i));
}

// One that lacks its partner is taken for one that ends the code.
void TCSharpUses::MatchBrackets() {
    std::vector<size_t> open;
    for (size_t i = 0; i < Tokens.size(); i++) {
        if (Tokens[i].Kind == tkString) continue;
        Tokens[i].Match = Tokens.size() - 1;
        if (!open.empty()) Tokens[i].Around = open.back();
        if (Opens(i)) open.push_back(i);
        if (!Closes(i) || open.empty()) continue;
        Tokens[i].Match = open.back();
        Tokens[open.back()].Match = i;
        open.pop_back();
    }
}

TTextRange TCSharpUses::RangeOf(size_t first, size_t last) const {
    const size_t end = Tokens.size() - 1;
    return {Tokens[std::min(first, end)].Range.Start, Tokens[std::min(last, end)].Range.End};
}

// Before what ends it
size_t TCSharpUses::EndOfValue(size_t i) const {
    while (i < Tokens.size() && !Closes(i) && !Is(i, L",") && !Is(i, L";"))
        i = Opens(i) ? Tokens[i].Match + 1 : i + 1;
    return i;
}

size_t TCSharpUses::EndOfStatement(size_t i) const {
    const bool isDo = Is(i, L"do");
    for (; i < Tokens.size() && !Closes(i) && !Is(i, L";"); i++) {
        if (!Opens(i)) continue;
        const bool isBlock = Is(i, L"{");
        i = Tokens[i].Match;
        const bool goesOn = Is(i + 1, L"else") || Is(i + 1, L"catch") || Is(i + 1, L"finally") ||
                            (isDo && Is(i + 1, L"while"));
        if (isBlock && !goesOn) return i;
    }
    return i;
}

TTextPos TCSharpUses::EndOfBlockAt(TTextPos pos) const {
    size_t i = 0;
    while (i < Tokens.size() && Tokens[i].Range.Start < pos)
        i++;
    while (i < Tokens.size() && !Closes(i))
        i = Opens(i) ? Tokens[i].Match + 1 : i + 1;
    return i < Tokens.size() ? Tokens[i].Range.Start : Tokens.back().Range.End;
}

bool TCSharpUses::IsArrow(size_t i) const {
    return Is(i, L"=") && Is(i + 1, L">") && Tokens[i].Range.End == Tokens[i + 1].Range.Start;
}

bool TCSharpUses::Assigns(size_t i) const {
    if (i >= Tokens.size() || Tokens[i].Kind != tkSymbol || !Tokens[i].Text.ends_with(L'=')) return false;
    return !IsArrow(i) && !Is(i, L"==") && !Is(i, L"!=") && !Is(i, L"<=") && !Is(i, L">=");
}

// new Order { Total = 1, Name = name }   Add(count: 1)
bool TCSharpUses::NamesMember(size_t i) const {
    if (!i) return false;
    if (Is(i + 1, L":")) return Is(i - 1, L"(") || Is(i - 1, L",");
    if (!Is(i + 1, L"=") || (!Is(i - 1, L"{") && !Is(i - 1, L","))) return false;
    size_t last = i;
    while (last < Tokens.size() && Is(last = EndOfValue(last + 1), L",")) {}
    return Is(last, L"}");
}

bool TCSharpUses::SetsAnew(size_t name) const {
    const bool isOut = name && Is(name - 1, L"out");
    if (!isOut && (!Is(name + 1, L"=") || !Assigns(name + 1))) return false;
    size_t end = EndOfValue(name + 1);
    while (isOut && Is(end, L","))
        end = EndOfValue(end + 1);
    for (size_t i = name + 1; i < end; i++)
        if (Is(i, Tokens[name].Text)) return false;
    return true;
}

void TCSharpUses::ReadUse(size_t i) {
    const bool isThis = Is(i, L"this");
    if (!IsWord(i) || (!isThis && CSharp().IsReservedWord(Tokens[i].Text))) return;
    if (i && (Is(i - 1, L".") || Is(i - 1, L"->") || Is(i - 1, L"::"))) return;
    if (NamesMember(i)) return;
    const size_t name = isThis && Is(i + 1, L".") && IsWord(i + 2) ? i + 2 : i;
    size_t last = name;
    while (Is(last + 1, L".") && IsWord(last + 2))
        last += 2;
    const bool isIndexed = Is(last + 1, L"[");
    const size_t end = isIndexed ? Tokens[last + 1].Match : last;
    TCSharpUse use{Tokens[name].Range.Start, Tokens[name].Text, TCSharpUse::Reads, {}, name != i};
    use.IsByReference = i && (Is(i - 1, L"ref") || Is(i - 1, L"out"));
    const bool isPrefixed = use.IsByReference || (i && (Is(i - 1, L"++") || Is(i - 1, L"--")));
    const bool isPointer = i && Is(i - 1, L"*");        // *x = 1
    const bool isOfOther = isIndexed && last != name;   // x.Items[0] = 1
    const bool isChanged = isPrefixed || (Assigns(end + 1) && !isPointer) || Is(end + 1, L"++") || Is(end + 1, L"--");
    if (isChanged && !isOfOther) {
        use.Kind = end == name ? TCSharpUse::Changes : TCSharpUse::ChangesPart;
        use.SetsAnew = use.Kind == TCSharpUse::Changes && SetsAnew(name);
    } else if (last != name && Is(last + 1, L"(")) {
        use.Kind = TCSharpUse::Calls;
        use.Called = Tokens[last].Text;
    }
    All.push_back(std::move(use));
}

void TCSharpUses::ReadFunction(size_t i) {
    if (Is(i, L"delegate")) {
        const size_t block = Is(i + 1, L"(") ? Tokens[i + 1].Match + 1 : i + 1;
        if (Is(block, L"{")) AddFunction(i, block, Tokens[block].Match);
    }
    if (i && IsArrow(i) && i + 2 < Tokens.size()) {
        const size_t parameters = Closes(i - 1) ? Tokens[i - 1].Match : i - 1;
        AddFunction(parameters, i + 2, Is(i + 2, L"{") ? Tokens[i + 2].Match : EndOfValue(i + 2) - 1);
    }
    if (Is(i, L"from") && IsWord(i + 1)) ReadQuery(i);
}

// Only its source is evaluated at once.
void TCSharpUses::ReadQuery(size_t i) {
    static const TLines clauses{L"from", L"group", L"join", L"let", L"orderby", L"select", L"where"};
    const size_t query = i;
    size_t first = 0;
    for (i++; i < Tokens.size() && !Closes(i) && !Is(i, L";"); i = Opens(i) ? Tokens[i].Match + 1 : i + 1)
        if (!first && std::ranges::binary_search(clauses, Tokens[i].Text)) first = i;
    if (first) AddFunction(query, first, i - 1);
}

void TCSharpUses::AddFunction(size_t i, size_t first, size_t last) {
    const size_t call = RunBy(i);
    auto& function = Functions.emplace_back(TCSharpFunction{RangeOf(first, last), call > 0});
    if (call && Is(call - 1, L"foreach")) function.Loop = RangeOf(call - 1, EndOfStatement(call - 1));
    Loops.push_back(RangeOf(i, last));
}

// Whether functions among these arguments have run when the code goes on: Find(...)   Throws<Error>(...)   Where(...).ToList()
bool TCSharpUses::RunsArguments(size_t open) const {
    static const TLines running = SplitDelimited(
        L"AddRange Aggregate All Any Average Contains ConvertAll Count DoesNotThrow Exists Find FindAll FindIndex "
        L"FindLast FindLastIndex First FirstOrDefault ForEach Invoke Last LastOrDefault Max Min RemoveAll Single "
        L"SingleOrDefault Sort Sum Throws ToArray ToDictionary ToList ToLookup TrueForAll foreach",
        L' ');
    size_t called = open - 1;
    while (Is(open - 1, L">") && called && !Is(called + 1, L"<"))
        called--;
    while (!std::ranges::binary_search(running, Tokens[called].Text)) {
        const size_t end = Tokens[open].Match;
        if (!Is(end + 1, L".") || !Is(end + 3, L"(")) return false;
        called = end + 2;
        open = end + 3;
    }
    return true;
}

// The bracket of a call around it, within its statement and the function that it stands in; 0: it may run later
size_t TCSharpUses::RunBy(size_t function) const {
    for (size_t i = function; i > 1;) {
        i--;
        if (Is(i, L";") || Is(i, L"{") || IsArrow(i)) return 0;
        if (Closes(i))
            i = std::min(i, Tokens[i].Match);
        else if (Is(i, L","))
            i = Tokens[i].Around + 1;   // the other arguments say nothing
        else if (Is(i, L"(") && RunsArguments(i))
            return i;
    }
    return 0;
}
