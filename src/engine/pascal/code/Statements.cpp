#include "engine/pascal/code/Statements.h"
#include "rtl/text/Strings.h"
#include <algorithm>

// Statements

bool TStatementReader::Next() {
    Former = Reader.End();
    if (Reader.Next() == tkEnd) return false;
    if (!Open.empty() && Open.back().Part == spDone) {
        Open.pop_back();
        if (Open.empty()) return false;
    }
    if (Close()) return !Open.empty();
    if (std::exchange(Begins, false))
        Begin();
    else
        Continue();
    return true;
}

void TStatementReader::GoOn(TPart part) {
    Open.back().Part = part;
    Open.back().Section++;
    Begins = part != spLabels;
}

// Leaves what stands in the nearest statement of this kind; null: there is none, and nothing changes.
template <class F> TStatementReader::TStatement* TStatementReader::Reopen(F isWanted) {
    const auto found = std::find_if(Open.rbegin(), Open.rend(), isWanted);
    if (found == Open.rend()) return nullptr;
    Open.erase(found.base(), Open.end());
    return &Open.back();
}

static bool HoldsSeveral(const TStatementReader::TStatement& statement) {
    return statement.Part == TStatementReader::spStatements || statement.Is(L"case");
}

void TStatementReader::EndStatement() {
    auto* list = Reopen(HoldsSeveral);
    if (!list) return Open.clear();
    if (list->Part == spBranch) list->Part = spLabels;
    Begins = list->Part == spStatements;
}

bool TStatementReader::Close() {
    if (Open.empty()) return false;
    const bool isInside = Open.back().Depth > 0;   // of "method(A: Integer; B: Integer)", say
    if (Reader.Is(L";")) {
        if (!isInside) EndStatement();
        return true;
    }
    if (Reader.IsWord(L"end")) {
        if (auto* list = Reopen(HoldsSeveral)) list->Part = spDone;
        Begins = false;
        return true;
    }
    if (Reader.IsWord(L"until")) {
        auto* loop = Reopen([](auto& each) { return each.Is(L"repeat") && each.Part == spStatements; });
        if (loop) loop->Part = spHead;
        if (loop) loop->Condition = Reader.Start();
        Begins = false;
        return true;
    }
    if (Reader.IsWord(L"finally") || Reader.IsWord(L"except")) {
        if (Reopen([](auto& each) { return each.Is(L"try"); })) GoOn(spStatements);
        return true;
    }
    if (!Reader.IsWord(L"else") || isInside) return false;
    auto* owner = Reopen([](auto& each) { return HoldsSeveral(each) || (each.Is(L"if") && each.Section == 1); });
    if (owner) GoOn(owner->Is(L"if") ? spBranch : spStatements);
    return true;
}

void TStatementReader::Begin() {
    TStatement statement{std::wstring(Reader.Token()), Reader.Start()};
    statement.IsBranch = !Open.empty() && Open.back().Part == spBranch;
    Open.push_back(std::move(statement));
    for (auto* word : {L"begin", L"try", L"repeat", L"asm"})
        if (Reader.IsWord(word)) return GoOn(spStatements);
    Continue();
}

void TStatementReader::Continue() {
    auto& statement = Open.back();
    statement.TokenCount++;
    if (Reader->IsAny(L"([")) statement.Depth++;
    if (Reader->IsAny(L")]") && statement.Depth) statement.Depth--;
    if (Reader.IsWord(L"begin")) return Begin();   // of an anonymous method
    if (statement.Depth || (statement.Part != spHead && statement.Part != spLabels)) return;
    const bool isLabel = Reader.Is(L":") && (statement.Part == spLabels || statement.TokenCount == 2);
    if (isLabel || Reader.IsWord(L"do") || (Reader.IsWord(L"then") && statement.Is(L"if")))
        GoOn(spBranch);
    else if (Reader.IsWord(L"of") && statement.Is(L"case"))
        GoOn(spLabels);
}

std::vector<TStatementReader::TStatement> StatementsAround(const TLines& source, TTextPos begin, TTextPos pos) {
    TStatementReader reader(source, begin);
    while (reader.Next() && reader.Token().Start() < pos) {}
    auto around = reader.Around();
    std::erase_if(around, [&](auto& each) { return each.Start >= pos; });
    return around;
}

// Jumps

bool EndsStatement(const TCodeReader& token) {
    return token.Is(L";") || token.IsWord(L"end") || token.IsWord(L"else") || token.IsWord(L"until") ||
           token.IsWord(L"finally") || token.IsWord(L"except");
}

// A statement begins here, and runs after what stands in these.
static bool RunsAfter(const TStatementReader& reader, const std::vector<TStatementReader::TStatement>& former) {
    const auto& around = reader.Around();
    if (around.size() < 2 || around.size() - 2 >= former.size() || around.back().Start != reader.Token().Start())
        return false;
    const auto &list = around[around.size() - 2], &before = former[around.size() - 2];
    return list.IsSamePart(before);
}

TPascalJumps JumpsOutOf(const TLines& source, TTextPos begin, const TTextRange& selection) {
    const auto outer = StatementsAround(source, begin, selection.Start);
    const bool isInLoop = std::ranges::any_of(outer, [](auto& each) { return each.IsLoop(); });
    TPascalJumps jumps;
    std::wstring exit;
    bool afterDot = false, afterExit = false, afterRaise = false;
    for (TStatementReader reader(source, begin); reader.Next();) {
        const auto& token = reader.Token();
        if (token.Start() < selection.Start) {
            afterDot = token.Is(L".");
            continue;
        }
        if (std::exchange(afterRaise, false) && EndsStatement(token)) {   // it raises what the old routine has caught
            jumps.Impossible = L"raise";
            return jumps;
        }
        if (token.Start() >= selection.End) {
            if (exit.empty() || !jumps.Lost.empty()) return jumps;
            if (RunsAfter(reader, outer)) jumps.Lost = exit;
            continue;
        }
        const bool hasResult = std::exchange(afterExit, false) && !EndsStatement(token);
        if (hasResult) jumps.Lost = exit;
        const bool isMember = std::exchange(afterDot, token.Is(L"."));
        if (isMember) continue;
        auto isLoopHere = [&](auto& each) { return each.IsLoop() && each.Start >= selection.Start; };
        const bool leavesLoop = (token.IsWord(L"Break") || token.IsWord(L"Continue")) &&
                                std::ranges::none_of(reader.Around(), isLoopHere);
        if (leavesLoop || token.IsWord(L"goto")) {   // whose label is declared in the old routine
            jumps.Impossible = token.Token();
            return jumps;
        }
        auto isHandlerHere = [&](auto& each) {
            return each.Is(L"try") && each.Section > 1 && each.Start >= selection.Start;
        };
        afterRaise = token.IsWord(L"raise") && std::ranges::none_of(reader.Around(), isHandlerHere);
        if (!token.IsWord(L"Exit")) continue;
        afterExit = true;
        exit = token.Token();
        if (isInLoop) jumps.Lost = exit;
    }
    return jumps;
}

// Where the value of a variable goes

namespace {
struct TVariableUse {
    TTextPos Pos;
    std::vector<TStatementReader::TStatement> Around;   // the innermost last
    bool Sets = false;                                  // and reads nothing
    bool CanRelyOn(const TVariableUse& setting) const;
    bool IsIn(const TStatementReader::TStatement& statement) const {
        return std::ranges::any_of(Around, [&](auto& each) { return each.Start == statement.Start; });
    }
};
}

// Whether that one has set the variable, if it comes before this one at all
bool TVariableUse::CanRelyOn(const TVariableUse& setting) const {
    const auto& others = setting.Around;
    size_t count = others.size() - 1;   // of the statements around the setting one
    const bool isInSetting = Around.size() > count && Around[count].Start == others[count].Start;
    if (isInSetting) return Around[count].Part == TStatementReader::spBranch;   // not in "I := I + 1"
    auto alwaysRuns = [](auto& each) { return each.Is(L"begin") || each.Is(L"repeat") || each.Is(L"with"); };
    while (count > 1 && alwaysRuns(others[count - 1]))
        count--;
    return Around.size() >= count && std::equal(others.begin(), others.begin() + std::ptrdiff_t(count), Around.begin(),
                                                [](auto& a, auto& b) { return a.IsSamePart(b); });
}

static std::vector<TVariableUse> UsesOf(const TLines& source, TTextPos begin, const std::wstring& name) {
    std::vector<TVariableUse> uses;
    bool afterDot = false, afterFor = false, mayBeSet = false;
    for (TStatementReader reader(source, begin); reader.Next();) {
        const auto& token = reader.Token();
        if (mayBeSet && token.Is(L":=")) uses.back().Sets = true;
        const bool isUse = !afterDot && token.IsWord(name) && !reader.Around().empty();
        if (isUse) uses.push_back({token.Start(), reader.Around(), afterFor});
        mayBeSet = isUse && reader.Around().back().Start == token.Start();
        afterFor = token.IsWord(L"for") || (afterFor && (token.IsWord(L"each") || token.IsWord(L"var")));
        afterDot = token.Is(L".");
    }
    return uses;
}

static bool BeginWithRead(const std::vector<TVariableUse>& uses) {   // in the order in which they run
    for (auto use = uses.begin(); use != uses.end(); ++use) {
        auto isSetBy = [&](auto& former) { return former.Sets && use->CanRelyOn(former); };
        if (!use->Sets && std::none_of(uses.begin(), use, isSetBy)) return true;
    }
    return false;
}

bool IsReadFirst(const TLines& source, TTextPos begin, const TTextRange& code, const std::wstring& name) {
    auto uses = UsesOf(source, begin, name);
    std::erase_if(uses, [&](auto& use) { return use.Pos < code.Start || use.Pos >= code.End; });
    return BeginWithRead(uses);
}

bool MayBeSetBefore(const TLines& source, TTextPos begin, TTextPos pos, const std::wstring& name) {
    const auto around = StatementsAround(source, begin, pos);
    return std::ranges::any_of(UsesOf(source, begin, name), [&](auto& use) {
        auto isLoopAround = [&](auto& loop) { return loop.IsLoop() && use.IsIn(loop); };
        return use.Pos < pos || (use.Sets && std::ranges::any_of(around, isLoopAround));
    });
}

bool IsReadBehind(const TLines& source, TTextPos begin, const TTextRange& code, const std::wstring& name) {
    const auto uses = UsesOf(source, begin, name);
    const auto behind = std::ranges::find_if(uses, [&](auto& use) { return use.Pos >= code.End; });
    if (BeginWithRead({behind, uses.end()})) return true;
    return std::ranges::any_of(StatementsAround(source, begin, code.Start), [&](auto& loop) {
        if (!loop.IsLoop()) return false;
        auto round = std::vector(behind, uses.end());
        round.insert(round.end(), uses.begin(), behind);
        std::erase_if(round, [&](auto& use) { return !use.IsIn(loop); });
        return BeginWithRead(round);
    });
}
