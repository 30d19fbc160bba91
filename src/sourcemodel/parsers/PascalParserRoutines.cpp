#include "sourcemodel/parsers/PascalParser.h"
#include "sourcemodel/tokens/CodeText.h"
#include <algorithm>

namespace {
// Chrome's declarations write some
enum TWordUse : uint8_t { wuDirective, wuWrittenDirective, wuConvention, wuHint, wuOther };

struct TRoutineWord {
    std::wstring_view Text;
    TWordUse Use;
    uint8_t Value = 0;
    bool HasArgument = false;
};

// What can follow the heading of a routine.
constexpr TRoutineWord RoutineWords[] = {
    {L"abstract", wuWrittenDirective, pdAbstract},
    {L"async", wuWrittenDirective, pdAsync},
    {L"empty", wuWrittenDirective, pdEmpty},
    {L"external", wuWrittenDirective, pdExternal, true},
    {L"final", wuWrittenDirective, pdSealed},
    {L"forward", wuWrittenDirective, pdForward},
    {L"locked", wuWrittenDirective, pdLocked},
    {L"override", wuWrittenDirective, pdOverride},
    {L"reintroduce", wuWrittenDirective, pdReintroduce},
    {L"unsafe", wuWrittenDirective, pdUnsafe},
    {L"virtual", wuWrittenDirective, pdVirtual},
    {L"delayed", wuDirective, pdDelayed},
    {L"dynamic", wuDirective, pdDynamic},
    {L"inline", wuDirective, pdInline},
    {L"message", wuDirective, pdMessage, true},
    {L"overload", wuDirective, pdOverload},
    {L"static", wuDirective, pdStatic},
    {L"cdecl", wuConvention, ccCDecl},
    {L"export", wuConvention, ccExport},
    {L"far", wuConvention, ccFar},
    {L"pascal", wuConvention, ccPascal},
    {L"register", wuConvention, ccRegister},
    {L"safecall", wuConvention, ccSafeCall},
    {L"stdcall", wuConvention, ccStdCall},
    {L"deprecated", wuHint, hdDeprecated, true},
    {L"experimental", wuHint, hdExperimental},
    {L"library", wuHint, hdLibrary},
    {L"platform", wuHint, hdPlatform},
    {L"assembler", wuOther},
    {L"dispid", wuOther, 0, true},
    {L"implements", wuOther, 0, true},
    {L"iterator", wuOther},
    {L"local", wuOther},
    {L"near", wuOther},
    {L"varargs", wuOther},
    {L"where", wuOther, 0, true},
};

const TRoutineWord* RoutineWordOf(std::wstring_view text) {
    auto* found = std::ranges::find_if(RoutineWords, [=](auto& word) { return SameText(word.Text, text); });
    return found == std::end(RoutineWords) ? nullptr : found;
}

TMethodKind MethodKindOf(TPascalWord word) {
    switch (word) {
    case pwConstructor: return mkConstructor;
    case pwDestructor:
    case pwFinalizer: return mkDestructor;
    case pwFunction: return mkFunction;
    case pwOperator: return mkOperator;
    case pwMethod: return mkMethod;
    default: return mkProcedure;
    }
}

void SetRoutineName(TProcItem& item, TMethodKind kind, const TQualifierPart& name) {
    item.MethodKind = kind;
    item.Name = name.Name + name.GenericText;
    if (name.Arity) item.SetArityName(name.Name, name.Arity);
}
}

bool TPascalParser::IsHintWord() {
    const TRoutineWord* word = TokenKind == tkWord ? RoutineWordOf(TokenText()) : nullptr;
    if (!word || word->Use != wuHint || IsMember()) return false;
    const wchar_t last = Before.At[-1];   // behind an operator it is a name
    return IsIdentChar(last) || std::wstring_view(L")]>^'").find(last) != std::wstring_view::npos;
}

bool TPascalParser::IsRoutineWord() { return TokenKind == tkWord && RoutineWordOf(TokenText()) && !IsName(); }

void TPascalParser::ReadRoutine(const TStart& start, bool ofClass) {
    const bool inStatements = IsIn(paStatements);
    const TMethodKind kind = MethodKindOf(PascalWordOf(TokenText()));
    if (InType()) return void(NextToken());
    NextToken();
    if (inStatements && TokenKind != tkWord) return;   // it has no name, so it is part of a statement
    std::vector<TQualifierPart> name = ReadRoutineName(kind);
    const bool isConstruction = kind == mkConstructor || kind == mkDestructor;
    if (Is('=') && name.size() > 1 && IsIn(paMembers))
        ReadResolution(start, kind, name);
    else if (name.size() > 1)
        ReadMethodImpl(start, ofClass, kind, std::move(name));
    else if (IsIn(paMembers))
        ReadMethod(start, ofClass, kind, name[0]);
    else if (!isConstruction)
        ReadProcedure(start, kind, name[0]);
    else {   // constructor TFoo(a: Integer)
        name.push_back({kind == mkConstructor ? L"Create" : L"Finalize", {}});
        ReadMethodImpl(start, ofClass, kind, std::move(name));
    }
}

// extension method String.Shout: it belongs to the module, not to a class there.
void TPascalParser::ReadExtension(const TStart& start) {
    NextToken();
    const TMethodKind kind = MethodKindOf(PascalWordOf(TokenText()));
    NextToken();
    const std::vector<TQualifierPart> name = ReadRoutineName(kind);
    CloseAll();
    ReadProcedure(start, kind, {JoinQualifier(name), {}}, L"extension");
}

std::vector<TQualifierPart> TPascalParser::ReadRoutineName(TMethodKind kind) {
    if (TokenKind != tkWord || IsReserved(PascalWordOf(TokenText()))) {
        if (TokenKind == tkWord || (kind != mkConstructor && kind != mkDestructor)) SyntaxError();
        return {{kind == mkConstructor ? L"Create" : L"Finalize", {}}};
    }
    std::vector<TQualifierPart> name{ReadPart()};
    while (Is('.')) {
        ReadIdentifier();
        name.push_back(ReadPart());
    }
    return name;
}

void TPascalParser::ReadResolution(const TStart& start, TMethodKind kind, const std::vector<TQualifierPart>& name) {
    auto& item = Make<TResClauseItem>(*CurrentItem, start);
    item.Name = JoinQualifier(name);
    item.MethodKind = kind;
    item.Visibility = Scope().Visibility;
    ReadRest(item, [&] {
        item.ImplMethod = ReadIdentifier();
        NextToken();
        if (!Is(';')) SyntaxError();
        NextToken();
    });
}

void TPascalParser::ReadMethod(const TStart& start, bool ofClass, TMethodKind kind, const TQualifierPart& name) {
    auto& item = Make<TMethodItem>(*CurrentItem, start);
    SetRoutineName(item, kind, name);
    item.SetDirective(pdClassMethod, ofClass);
    item.Visibility = Scope().Visibility;
    ReadRest(item, [&] { ReadHeading(item, pdForward, L"Unexpected directive"); });
    while (PassConditionalWords(item)) {}
    const bool isOfCom = item.CallConvention == ccSafeCall || item.CallConvention == ccStdCall;
    if (auto* type = CurrentClass(); type && type->IsInterface() && isOfCom) type->SetWarning(cwLayout, true);
}

void TPascalParser::ReadMethodImpl(const TStart& start, bool ofClass, TMethodKind kind,
                                   std::vector<TQualifierPart> name) {
    CloseAll();
    if (Module.ImplLineNr < 0) Module.ImplLineNr = start.At.Line - 1;
    auto& item = Make<TMethodImplItem>(Module, start);
    item.IsConditional = start.Conditionals > 0;
    SetRoutineName(item, kind, name.back());
    name.pop_back();
    item.BaseClass = JoinQualifier(name);
    item.RefBaseClass = JoinArityQualifier(name);
    item.SetDirective(pdClassMethod, ofClass);
    ReadRest(item, [&] { ReadHeading(item, {pdForward, pdExternal}, L"Unexpected directive"); });
    OpenRoutine(item, paLocals, start.Conditionals);
}

void TPascalParser::ReadProcedure(const TStart& start, TMethodKind kind, const TQualifierPart& name,
                                  std::wstring_view wordsBefore) {
    static constexpr TMethodDirectives illegal{pdVirtual, pdDynamic,     pdAbstract, pdMessage, pdOverride,
                                               pdStatic,  pdReintroduce, pdSealed,   pdEmpty};
    if (IsIn(paStatements) || Scopes.size() > MaxNesting) CloseAll();
    if (IsIn(paLocals) && Scope().InOtherBranch) {   // both headings have one body
        if (!WithVariables) MoveOutRoutines(*CurrentItem);
        Close();
    }
    if (TokenKind == tkEnd) SyntaxError();
    if (BeginsOtherBody()) {   // with a routine of its own
        OpenRoutine(*Branched.Item, paLocals, Branched.Conditionals);
        Scope().IsOtherBody = true;
    }
    auto& item = Make<TProcData>(*CurrentItem, start);
    SetRoutineName(item, kind, name);
    item.WordsBefore = std::wstring(wordsBefore);
    ReadRest(item, [&] { ReadHeading(item, illegal, L"Illegal procedure directives"); });
    while (PassConditionalWords(item)) {}
    Unsure = nullptr;
    Branched = {};
    BeginBelow(item);
    if (item.HasDirective(pdForward) || item.HasDirective(pdExternal)) return;
    if (Module.ImplLineNr >= 0)
        OpenRoutine(item, paLocals, start.Conditionals);
    else if (Module.IntfLineNr < 0)
        Unsure = &item;
}

void TPascalParser::ReadParameters(std::wstring& parameters) {
    if (!Is('(')) return;
    SkipBalanced('(', ')');
    parameters = TextInside();
    NextToken();
}

void TPascalParser::ReadHeading(TProcItem& item, TMethodDirectives illegal, const wchar_t* message) {
    const int outside = Conditionals;
    std::optional<TOneBranch> conditional;   // from its parameters on
    if (TokenKind == tkDirective && TokenAhead() == L"(") {
        conditional.emplace(*this, item);
        NextToken();
    }
    ReadParameters(item.Parameters);
    if (Is(':')) {
        if (!item.HasResult()) SyntaxError();
        const TOneBranch result(*this, item);
        item.SetDataName(NextMemberType());
    }
    if (TokenKind == tkSymbol && !Is(';')) SyntaxError();
    if (Is(';')) {
        PassOtherEnds(item, outside);
        NextToken();
    }
    do
        while (Is(';'))
            NextToken();
    while (ReadRoutineWord(item, illegal, message));
}

// {$IFDEF UNIX} cdecl; {$ELSE} stdcall; {$ENDIF}
bool TPascalParser::PassConditionalWords(TProcItem& item) {
    if (TokenKind != tkDirective || !OpensConditional(DirectiveText())) return false;
    const TTokenPlace place = *this;
    int depth = 0;
    bool hasWord = false;
    for (int count = 0; count < 50; count++, ReadToken()) {
        const bool isWord = IsRoutineWord();
        hasWord = hasWord || isWord;
        if (isWord || Is(';') || TokenKind == tkComment) continue;
        if (TokenKind != tkDirective) break;
        if (OpensConditional(DirectiveText())) depth++;
        if (ClosesConditional(DirectiveText())) depth--;
        if (depth > 0) continue;
        if (!hasWord) break;
        SetItemEnd(item, Here);
        CountConditional(DirectiveText());
        NextToken();
        return true;
    }
    GoBack(place);
    return false;
}

bool TPascalParser::ReadRoutineWord(TProcItem& item, TMethodDirectives illegal, const wchar_t* message) {
    const TRoutineWord* word = TokenKind == tkWord ? RoutineWordOf(TokenText()) : nullptr;
    if (!word || IsName()) return false;
    const bool isDirective = word->Use <= wuWrittenDirective;
    if (isDirective && illegal.Has(TMethodDirective(word->Value))) SyntaxError(message);
    if (isDirective) item.SetDirective(TMethodDirective(word->Value), true);
    if (word->Use == wuConvention) item.CallConvention = TCallConvention(word->Value);
    if (word->Use == wuHint) item.HintDirectives = item.HintDirectives + THintDirective(word->Value);

    const TCursor from = Start, argument = Here;
    NextToken();
    if (word->Text == L"where") PassConstraints();
    while (word->HasArgument && !Is(';') && TokenKind != tkEnd && !IsReserved(Keyword()))
        NextToken();
    if (word->Value == pdExternal && isDirective) item.ExternalSpec = WordsSince(argument);
    if (word->Use != wuWrittenDirective) AddWords(item.WordsAfter, WordsSince(from) + L";");
    return true;
}

bool TPascalParser::ReadLooseWord(TCodeItem& item) {
    static constexpr std::wstring_view more[] = {L"pinned", L"volatile"};   // of fields
    if (TokenKind != tkWord || IsName()) return false;
    const TRoutineWord* word = RoutineWordOf(TokenText());
    const bool known = word ? word->Use > wuWrittenDirective || word->Value == pdStatic
                            : std::ranges::any_of(more, [&](auto text) { return IsWord(text); });
    const bool isAlone = TokenAhead() == L";" || (word && word->Use == wuHint && IsIdentifierAhead());
    if (!known || (!isAlone && !(word && word->HasArgument))) return false;
    TCursor from = Start;
    for (; !Is(';') && TokenKind != tkEnd && !IsReserved(Keyword()); NextToken()) {
        word = TokenKind == tkWord ? RoutineWordOf(TokenText()) : nullptr;
        if (!word || word->Use != wuHint) continue;
        item.HintDirectives = item.HintDirectives + THintDirective(word->Value);
        const bool isAnother = Start.At != from.At;
        if (item.Kind == ckField && isAnother) {   // each for itself, as behind a routine
            AddWords(item.WordsAfter, WordsSince(from) + L";");
            from = Start;
        }
    }
    AddWords(item.WordsAfter, WordsSince(from) + L";");
    if (!Is(';')) SyntaxError();
    NextToken();
    return true;
}

bool TPascalParser::ExtensionFollows() {
    if (!IsWord(L"extension")) return false;
    const TPascalWord next = PascalWordOf(TokenAhead());
    return next == pwMethod || next == pwFunction || next == pwProcedure || next == pwOperator;
}

bool TPascalParser::HeadingFollows() {
    const TPascalWord word = PascalWordOf(TokenText());
    if (!IsReserved(word) && !(BeginsLine() && LineBefore().ends_with(L';'))) return false;
    if (InType()) return false;
    if (!IsIdentifierAhead()) return false;
    const TPascalWord following = PascalWordOf(TokenAhead());
    if (word == pwClass) return following == pwProcedure || following == pwFunction || following == pwConstructor;
    return !IsReserved(following);
}
