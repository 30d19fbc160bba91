#include "refactoring/pascal/code/VariableUses.h"
#include "engine/pascal/code/Statements.h"
#include "sourcemodel/languages/Languages.h"

namespace {
// An expression, as far as it has been read. "A.B[I]" is a place in A that can change, "A + B" and "A^" are none.
struct TPlace {
    std::wstring Callee = {};   // whose argument it is: "Box.Place.Offset"
    size_t Index = 0;           // among the arguments
    std::wstring Name = {};     // with which it begins
    bool IsPlace = true, IsPart = false;
    bool IsStatement = false;   // all of it
    std::wstring Path = {};     // its names: "Box.Place.Offset"
    TTextPos Start = {};
    bool IsCast = false;   // "PByte(P)" is P where a variable is needed: there it can be no call
    bool IsVariable() const { return IsPlace && !Name.empty(); }
};
}

static bool IsOneOf(std::wstring_view name, std::initializer_list<std::wstring_view> names) {
    return std::ranges::any_of(names, [&](auto each) { return SameText(each, name); });
}

// Behind a token
static bool MayBeginStatement(const TCodeReader& token) {
    return token.Is(L";") || token.Is(L":") ||
           IsOneOf(token.Token(), {L"begin", L"do", L"else", L"except", L"finally", L"repeat", L"then", L"try"});
}

// A call may change what it gets. Only of the language's own routines it is known.
static TVariableUse UseByCall(const std::wstring& routine) {
    if (IsOneOf(routine, {L"Assigned", L"High", L"Length", L"Low", L"Ord", L"SizeOf", L"Write", L"WriteLn"}))
        return vuRead;
    return IsOneOf(routine, {L"Read", L"ReadLn"}) ? vuAssigned : vuPassed;
}

bool TVariableUses::RunsMethodOf(const std::wstring& name) const {
    return std::ranges::any_of(
        Calls, [&](auto& call) { return SameText(call.Object, name) || StartsText(name + L".", call.Object); });
}

TVariableUses::TVariableUses(const std::wstring& code, const TSourceLanguage& language) {
    std::vector<TPlace> places(1);   // in the parentheses around each other
    places[0].IsStatement = true;
    TCodeReader reader(SplitLines(code), lanPascal, {}, {tkComment, tkDirective});
    bool afterName = false, afterDot = false, afterOut = false, afterWith = false, afterParenthesis = false;
    TTextPos end;   // of the token before
    auto endArgument = [&] {
        const auto& place = places.back();
        if (place.Callee.empty() || !place.IsVariable()) return;
        Add(place.Name, UseByCall(place.Callee.substr(place.Callee.rfind(L'.') + 1)));
        Arguments.push_back(
            {place.Name, place.IsPart, place.IsCast, place.Callee, place.Index, !reader.Is(L","), {place.Start, end}});
    };
    auto addCall = [&] {
        const auto& place = places.back();
        const size_t dot = place.Path.rfind(L'.');
        if (dot != place.Path.npos) Calls.push_back({place.Path.substr(0, dot), place.IsStatement});
    };
    while (reader.Next() != tkEnd) {
        auto& place = places.back();
        if (afterParenthesis && reader->IsAny(L".([")) place.IsPlace = false;   // TItem(P).Size is of another object
        const bool isVariable = reader.IsWord(L"Self") || reader.IsWord(L"Result");
        const bool isName = isVariable || (reader->TokenKind == tkWord && !language.IsReservedWord(reader.Token()));
        const std::wstring token(reader.Token());
        if (afterOut && isName) Add(token, vuAssigned);
        if (afterWith && isName && !afterDot) Add(token, vuFilled);   // with R do Left := 1
        afterWith = reader.IsWord(L"with") || (afterWith && !reader.IsWord(L"do"));
        if (isName) place.Path = afterDot ? place.Path + L"." + token : token;
        if (isName && place.Name.empty() && place.IsPlace) {
            place.Name = token;
            place.Start = reader.Start();
        } else if (isName && !afterDot)
            place.IsPlace = false;
        else if (reader.Is(L"."))
            place.IsPart = true;
        else if (reader.Is(L"^"))
            place.IsPlace = false;
        else if (reader.Is(L"(") || reader.Is(L"[")) {
            place.IsCast = reader.Is(L"(") && place.IsPlace && !place.IsPart && UseByCall(place.Name) != vuRead;
            place.IsPart = true;
            if (reader.Is(L"(")) place.IsPlace = false;
            if (reader.Is(L"(")) addCall();
            places.push_back({reader.Is(L"(") && afterName ? place.Path : L""});
        } else if (reader.Is(L")") || reader.Is(L"]")) {
            endArgument();
            const auto inside = place;
            if (places.size() > 1) places.pop_back();
            auto& outer = places.back();
            if (outer.IsCast && inside.IsVariable() && !inside.Index) {
                outer.Name = inside.Name;
                outer.IsPart = inside.IsPart;
                outer.IsPlace = true;
            }
        } else if (reader.Is(L",")) {
            endArgument();
            place = {place.Callee, place.Index + 1};
        } else if (reader.Is(L":=")) {
            if (place.IsVariable()) Add(place.Name, place.IsPart ? vuFilled : vuAssigned);
            place = {place.Callee, place.Index};
        } else if (!isName) {
            if (place.IsStatement && EndsStatement(reader)) addCall();
            const bool begins = reader->IsAny(L":;") || reader->TokenKind == tkWord;   // another expression
            place = {place.Callee, place.Index, {}, begins};
            place.IsStatement = MayBeginStatement(reader);
        }
        afterOut = reader.Is(L"@") || reader.IsWord(L"out") || reader.IsWord(L"var");   // Chrome: Find(Name, out P)
        afterDot = reader.Is(L".");
        afterParenthesis = reader.Is(L")");
        afterName = isName;
        end = reader.End();
    }
}
