#include "sourcemodel/parsers/PascalParser.h"
#include "sourcemodel/tokens/CodeText.h"
#include <climits>

bool TPascalParser::ReadModule(bool fragment, bool implementationOnly, std::optional<TMissingEnd> missingEnd) {
    if (implementationOnly) Module.ImplLineNr = 0;
    Open(Module, fragment ? paMembers : paModule);
    NextToken();
    while (TokenKind == tkDirective)
        NextToken();
    if (!fragment && !implementationOnly) ReadHeader();
    while (TokenKind != tkEnd) {
        if (missingEnd && Start.Line > missingEnd->NextLine && IsIn(paMembers)) CloseAll();
        if (missingEnd && Start.Line > missingEnd->NextLine) missingEnd.reset();
        if (IsStuck()) NextToken();
        ReadNext();
    }
    EndModule(implementationOnly);
    return !LacksEnd;
}

void TPascalParser::ReadLocals(TProcItem& routine) {
    WithVariables = true;
    Module.ImplLineNr = 0;
    routine.ClearChildren();
    Open(Module, paModule);
    Open(routine, paLocals);
    Scope().Section = cskUndefined;
    GotoLine(routine.HeaderEndLineValue + 1, routine.HeaderEndPos + 1);
    NextToken();
    auto atBegin = [&] {
        return Scopes.size() == 2 && !BeginsOtherBody() && (Keyword() == pwBegin || Keyword() == pwAsm);
    };
    while (TokenKind != tkEnd && Scopes.size() > 1 && !atBegin())
        ReadNext();
}

void TPascalParser::ReadHeader() {
    static constexpr std::pair<std::wstring_view, TModuleType> words[] = {{L"namespace", mtUnit},
                                                                          {L"unit", mtUnit},
                                                                          {L"program", mtProgram},
                                                                          {L"library", mtLibrary},
                                                                          {L"package", mtPackage}};
    Module.ModuleType = mtUnknown;
    for (auto& [word, type] : words) {
        if (!IsWord(word)) continue;
        Module.ModuleType = type;
        Module.SetLanguage(word == L"namespace" ? &Chrome() : &Delphi());
        if (type != mtUnit) Module.ImplLineNr = 0;
        Module.LineNr = Start.Line - 1;
        Module.SetStartPos(Start.Column());
        Module.PrologLine = PrologLine();
        ReadRest(Module, [&] { Module.Name = ReadDottedName(); });
        Module.EndLineValue = 0;   // not yet known
        return;
    }
}

void TPascalParser::ReadNext() try {
    if (IsIn(paStatements)) PassStatements();
    ReadDeclaration();
} catch (const ETokenError&) {
    PassDeclaration();
}

void TPascalParser::ReadDeclaration() {
    const TStart start = StartHere();
    const TPascalWord word = Keyword();
    if (TokenKind == tkDirective) FollowBranch();
    if (!WithVariables) FollowRoutine(word);
    if (HasFields() && ReadSection(start, word)) return;
    if (IsIn(paMembers) && ReadMember(start, word)) return;
    switch (word) {
    case pwBegin: return ReadBegin();
    case pwEnd: return ReadEnd();
    case pwUses: return ReadUses(start);
    case pwInterface: return ReadModuleSection(start, msInterface);
    case pwImplementation: return ReadModuleSection(start, msImplementation);
    case pwInitialization: return ReadModuleSection(start, msInitialization);
    case pwFinalization: return ReadModuleSection(start, msFinalization);
    case pwClass: return ReadClassMember(start);
    case pwConstructor:
    case pwProcedure:
    case pwFunction:
    case pwMethod:
    case pwDestructor:
    case pwFinalizer: return ReadRoutine(start, false);
    case pwOperator:
        if (!IsIdentifierAhead()) break;
        return ReadRoutine(start, false);
    case pwRecord: return PassRecord();
    case pwPrivate:
    case pwProtected:
    case pwPublic:
    case pwPublished:
    case pwStrict:
    case pwAssembly:
        if (IsIn(paLocals)) break;
        return ReadVisibility(start);
    case pwAsm:
        if (BeginsOtherBody()) return ReadBegin();
        if (!IsIn(paLocals)) break;
        static_cast<TProcItem*>(CurrentItem)->IsPureAsmProc = true;
        return ReadBegin();
    case pwRequire:
    case pwEnsure:
        if (IsIn(paLocals)) return PassConditions();
        [[fallthrough]];
    case pwType:
        if (!IsIn(paLocals)) CloseAll();   // they stand in no class: the end of the last one is missing
        break;
    default:
        if (ExtensionFollows()) return ReadExtension(start);
        if (Is('[')) return PassAttribute();
        if (Is('.') && IsIn(paModule) && Before.Line == Module.EndLineValue + 1) return PassNotes();
        if (TokenKind == tkWord && !IsReserved(word)) return HasFields() ? ReadField(start) : ReadType(start);
    }
    NextToken();
}

static bool BeginsDeclarations(TPascalWord word) {
    switch (word) {
    case pwConst:
    case pwLabel:
    case pwResourceString:
    case pwThreadVar:
    case pwType:
    case pwVar: return true;
    default: return false;
    }
}

static bool BeginsHeading(TPascalWord word) {   // of a routine, or of a part of the module
    switch (word) {
    case pwClass:
    case pwConstructor:
    case pwDestructor:
    case pwFinalization:
    case pwFinalizer:
    case pwFunction:
    case pwImplementation:
    case pwInitialization:
    case pwInterface:
    case pwMethod:
    case pwOperator:
    case pwProcedure:
    case pwUses: return true;
    default: return false;
    }
}

// While somebody types, a routine lacks its "begin" or has an "end" too many. What stands below it, up to the next heading,
// is its own all the same.
void TPascalParser::FollowRoutine(TPascalWord word) {
    if (!BehindDirective) CodeEnd = Before;
    BehindDirective = TokenKind == tkDirective;
    if (BehindDirective) return FollowDirective();
    const bool endsModule = word == pwEnd && *Here.At == '.';
    const bool isNext = BeginsHeading(word) || IsWord(L"operator") || endsModule || Is('[');
    if (IsIn(paLocals) && isNext && CurrentItem->Children.empty()) SetItemEnd(*CurrentItem, CodeEnd);
    if (!Above || Scopes.size() > 1) return;

    const bool declares = (BeginsDeclarations(word) || IsWord(L"exports")) && !BeginsNextBody();
    const bool isBelowBodies = AboveGoesOn && Above->IsConditional && IsBelowDirective() && !Conditionals;
    const bool beginsModule = word == pwBegin && isBelowBodies && !IndentOf(Start);   // or the routine goes on
    if (!isNext && !declares && !beginsModule && !Is('.')) {
        AboveGoesOn = true;
        return;
    }
    const bool isOuters = Above->Parent != &Module;                                   // which lacks its "end"
    const bool isOwn = AboveGoesOn && !isOuters && !Is('.') && Above->BeginPos > 0;   // and not the module's "begin"
    if (isOwn && CodeEnd.Line < Start.Line) SetItemEnd(*Above, CodeEnd);
    Above->EndsRun = Above->EndsRun || declares;
    Above = nullptr;
}

// {$IFDEF X} begin ... end; {$ENDIF} {$IFDEF Y} var b: T; begin ... end; {$ENDIF}
bool TPascalParser::BeginsNextBody() {
    if (!Above->IsConditional || !Conditionals || !(IsBelowDirective() || AboveGoesOn)) return false;
    const TTokenPlace place = *this;
    constexpr int enough = 500;   // or many sections would take forever
    bool begins = false;
    for (int count = 0; count < enough && !begins && ReadToken() != tkEnd; count++) {
        const TPascalWord word = Keyword();
        if (BeginsHeading(word) || IsConditional()) break;
        begins = word == pwBegin || word == pwAsm;
    }
    GoBack(place);
    return begins;
}

// A switch counts for the routines below it, and an include file can hold anything: the body of a heading, or declarations.
void TPascalParser::FollowDirective() {
    const std::wstring_view text = DirectiveText();
    const bool includes = StartsText(L"I ", text) || StartsText(L"INCLUDE", text);
    if (IsIn(paLocals) && includes) BehindDirective = false;
    if (Above && Scopes.size() == 1 && !IsConditional() && !StartsText(L"REGION", text)) Above->EndsRun = true;
}

void TPascalParser::FollowBranch() {
    if (IsIn(paLocals) && Scope().IsOtherBody && Scope().Conditionals == Conditionals) {   // its "begin" is missing
        if (!WithVariables) MoveOutRoutines(*CurrentItem);
        Close();
    }
    if (!StartsText(L"ELSE", DirectiveText())) return;
    const bool isAroundHeading = Conditionals > 0 && Scope().Conditionals == Conditionals;
    if (isAroundHeading) Scope().InOtherBranch = true;
    if (Branched.Item) Branched.InOtherBranch = true;
}

bool TPascalParser::ReadSection(const TStart& start, TPascalWord word) {
    switch (word) {
    case pwVar: OpenSection(start, cskVar); break;
    case pwConst: OpenSection(start, cskConst); break;
    case pwType:
        if (!IsIn(paLocals)) return false;
        OpenSection(start, cskType);
        break;
    case pwResourceString:
        if (IsIn(paLocals))
            OpenSection(start, cskResourceString);
        else
            PassDeclaration();
        break;
    case pwLabel:
    case pwThreadVar: PassDeclaration(); break;
    default: return false;
    }
    return true;
}

bool TPascalParser::ReadMember(const TStart& start, TPascalWord word) {
    switch (word) {
    case pwProperty: ReadProperty(start, false); break;
    case pwEvent: ReadEvent(start, false); break;
    case pwCase: ReadVariantPart(start); break;
    case pwInvariants: ReadInvariants(start); break;
    case pwType:
        if (IndentOf(start.At) < Scope().LeastIndent) return false;
        OpenSection(start, cskType);
        break;
    default: return false;
    }
    return true;
}

// Only words matter in statements, so operators needn't become tokens. Those in brackets do: "[" may begin an attribute,
// and its end is counted.
void TPascalParser::NextInStatement() {
    if (!InBrackets() && PassOperators()) ClearProlog();
    NextToken();
}

// The end of the statements, or a word that stands in none.
void TPascalParser::PassStatements() {
    for (int& blocks = Scope().Blocks; TokenKind != tkEnd; NextInStatement()) {
        if (TokenKind != tkWord) continue;
        TPascalWord word = PascalWordOf(TokenText());
        if (word == pwNone || IsMember()) continue;
        switch (word) {
        case pwBegin:
        case pwCase:
        case pwTry: blocks++; break;
        case pwEnd:
            if (!blocks || EndsModule()) return;
            blocks--;
            Scope().LastEnd = Start;
            break;
        case pwAsm:
            if (BeginsLine() && (IsIdentifierAhead() || TokenAhead().starts_with(L'@'))) blocks++;
            break;
        case pwUses:
        case pwImplementation:
        case pwInitialization:
        case pwFinalization: return;
        case pwType:
        case pwClass:
        case pwConstructor:
        case pwProcedure:
        case pwFunction:
        case pwDestructor:
        case pwFinalizer:
        case pwMethod:
            if (HeadingFollows()) return;
            break;
        default: break;
        }
    }
}

bool TPascalParser::BeginsMember() {
    if (!BeginsLine()) return false;
    switch (Keyword()) {
    case pwConstructor:
    case pwDestructor:
    case pwFunction:
    case pwPrivate:
    case pwProcedure:
    case pwProperty:
    case pwProtected:
    case pwPublic:
    case pwPublished:
    case pwStrict: return true;
    default: return false;
    }
}

void TPascalParser::PassDeclaration() {
    for (; TokenKind != tkEnd && !IsReserved(Keyword()); NextToken()) {
        if (Is(';')) return void(NextToken());
        if (BeginsNext() || (HasFields() && BeginsMember())) return;
    }
}

void TPascalParser::PassRecord() {
    for (int depth = 0; TokenKind != tkEnd; NextToken()) {
        const TPascalWord word = Keyword();
        if (word == pwBegin || word == pwImplementation || word == pwUses) return;
        if (IsIn(paMembers) && BeginsMember()) return;
        if (word == pwRecord) depth++;
        if (word != pwEnd) continue;
        depth--;
        if (!depth) return void(NextToken());
    }
}

void TPascalParser::PassConditions() {
    do
        NextToken();
    while (TokenKind != tkEnd && !IsReserved(Keyword()));
}

void TPascalParser::PassAttribute() {
    TClassItem* item = CurrentClass();
    if (item) item->SetWarning(cwAttribute, true);
    const bool isGuid = item && item->IsInterface() && item->Children.empty() && TokenAhead().starts_with(L'\'');
    const TCursor from = Here;
    SkipBracketed();
    if (IsLayoutAttribute(TextBetween(from, Start))) LayoutLine = from.Line - 1;
    if (isGuid) {
        item->TypeText = Trim(TextBetween(from, Start));
        ClearProlog();   // it is not the first member's
    }
    NextToken();
}

int TPascalParser::LastLine() const {
    const bool behindLast = TokenKind == tkEnd && Start.At == Start.LineStart && Start.Line > 1;
    return Start.Line - (behindLast ? 2 : 1);
}

void TPascalParser::EndModule(bool implementationOnly) {
    const bool isOpen = Scopes.size() > 1 || CurrentRegion->Parent;
    CloseAll();
    int& end = Module.EndLineValue;
    if (isOpen || implementationOnly || !end) end = LastLine();
    for (auto& child : Module.Children)
        end = std::max(end, child->GetEndLine());
    if (!Module.RootRegion.Regions.empty()) end = std::max(end, Module.RootRegion.Regions.back()->LastLine());
    CloseRegions();
    AddMetaDataHints();
}

// Scopes

void TPascalParser::Open(TCodeItem& item, TPart part) {
    Scopes.push_back({&item, part});
    Scope().Conditionals = Conditionals;
    CurrentItem = &item;
    Unsure = nullptr;
    Branched = {};
}

void TPascalParser::OpenRoutine(TCodeItem& routine, TPart part, int conditionals) {
    Open(routine, part);
    Scope().Conditionals = std::min(conditionals, Conditionals);
}

void TPascalParser::Close() {
    Scopes.pop_back();
    CurrentItem = Scope().Item;
    CurrentBody = nullptr;
    ClearProlog();
}

// Routines between the heading of another one and a "begin" belong to it. Without a "begin" they stand for themselves.
void TPascalParser::MoveOutRoutines(TCodeItem& routine) {
    std::vector<std::unique_ptr<TCodeItem>> routines;
    while (TCodeItem* last = routine.GetLastChild()) {
        if (last->LineNr < routine.EndLineValue) break;   // it belongs to a body in another branch
        routines.push_back(routine.RemoveChild(*last));
    }
    for (; !routines.empty(); routines.pop_back())
        routine.Parent->AddChild(std::move(routines.back()));
}

void TPascalParser::CloseAll() {
    for (size_t i = 1; i < Scopes.size() && !WithVariables; i++)
        if (Scopes[i].Part == paLocals) MoveOutRoutines(*Scopes[i].Item);
    for (; Scopes.size() > 1; Close()) {
        if (IsIn(paLocals) || CurrentItem == &Module || Scope().IsStray) continue;
        LacksEnd = LacksEnd || IsIn(paMembers);
        CloseUnfinished();
    }
}

// The last "end" was meant for it, though it belongs to a "begin" that has just been typed, or to one of two branches.
void TPascalParser::CloseUnfinished() {
    const TCursor& end = Scope().LastEnd;
    if (end.At) {
        const int lastLetter = end.Column() + 2;
        return SetItemEnd(*CurrentItem, end.Line - 1, lastLetter + (end.At[3] == ';'), end.Column());
    }
    int line = std::max(LastLine() - 1, CurrentItem->GetHeaderEndLine());
    if (TCodeItem* last = CurrentItem->GetLastChild()) line = std::max(line, last->GetEndLine());
    SetItemEnd(*CurrentItem, line, INT_MAX, INT_MAX);
}

void TPascalParser::SetItemEnd(TCodeItem& item, int line, int pos, int bodyPos) {
    item.EndLineValue = line;
    item.EndPos = pos;
    if (!CurrentBody) return;
    CurrentBody->BodyEndLineValue = std::max(line, CurrentBody->BeginLineValue);
    CurrentBody->BodyEndPos = bodyPos;
}

void TPascalParser::SetItemEnd(TCodeItem& item, const TCursor& end) {
    item.EndLineValue = end.Line - 1;
    item.EndPos = end.Column() - 1;
}

void TPascalParser::ReadBegin() {
    if (BeginsOtherBody()) {
        OpenRoutine(*Branched.Item, paStatements, Branched.Conditionals);
        return void(NextToken());
    }
    if (IsIn(paMembers)) {
        Scopes.push_back({CurrentItem, paStatements});
        Scope().IsStray = true;
    } else if (IsIn(paLocals))
        Scope().Part = paStatements;
    else if (Unsure) {
        Module.ImplLineNr = Unsure->LineNr;
        Open(*Unsure, paStatements);
    } else
        Open(Module, paStatements);

    auto* routine = dynamic_cast<TProcItem*>(CurrentItem);
    if (routine && !Scope().IsOtherBody) {
        routine->BeginLineValue = Start.Line - 1;
        routine->BeginPos = Start.Column();
        CurrentBody = routine;
    }
    NextToken();
}

// "end." ends no routine and no type, whatever that lacks.
bool TPascalParser::EndsModule() const { return *Here.At == '.' && CurrentItem != &Module; }

void TPascalParser::ReadEnd() {
    if (IsIn(paModule)) Module.EndLineValue = Start.Line - 1;
    if (IsIn(paLocals) || Scopes.size() == 1) return void(NextToken());

    if (EndsModule()) {
        const bool isProgram = Module.ModuleType != mtUnit;
        if (isProgram && !Scope().Blocks && dynamic_cast<TProcItem*>(CurrentItem)) {   // its "begin" was the module's
            Scope().Part = paLocals;
            if (CurrentBody) CurrentBody->BeginLineValue = CurrentBody->BeginPos = 0;
            AboveGoesOn = false;
        }
        return CloseAll();
    }
    const bool isStray = Scope().IsStray;
    TCodeItem& item = *CurrentItem;
    if (!isStray) {
        CheckProlog(StartHere());
        SetItemEnd(item, Start.Line - 1, Here.Column() - 1, Start.Column());
    }
    auto* routine = isStray ? nullptr : dynamic_cast<TProcItem*>(&item);
    if (routine && Scope().Conditionals != Conditionals) routine->IsConditional = true;
    Branched = {};
    if (routine && Scope().Conditionals < Conditionals)
        Branched = {.Item = routine, .Conditionals = Scope().Conditionals};
    Close();   // what follows is no longer part of it
    NextToken();
    if (isStray) return;
    if (routine) BeginBelow(*routine);
    if (ClassKinds.Has(item.Kind) && IsRoutineWord())   // end deprecated 'why';
        while (!Is(';') && TokenKind != tkEnd && !IsReserved(Keyword()))
            NextToken();
    if (!Is(';')) return;
    item.EndLineValue = Start.Line - 1;
    item.EndPos = Start.Column();
    NextToken();
}

// Whatever stands behind the last "end." is no code.
void TPascalParser::PassNotes() {
    bool isLast = false;
    if (NextEnd < Here.At) {
        const TTokenPlace place = *this;
        while (ReadToken() != tkEnd && !(IsWord(L"end") && *Here.At == '.')) {}
        isLast = TokenKind == tkEnd;
        NextEnd = Here.At;
        GoBack(place);
    }
    do
        NextToken();
    while (isLast && TokenKind != tkEnd);
}

// Words

std::wstring_view TPascalParser::TokenAhead() {
    const TTokenPlace place = *this;
    while (ReadToken() == tkComment || TokenKind == tkDirective) {}
    std::wstring_view text = TokenText();
    GoBack(place);
    return text;
}

bool TPascalParser::IsIdentifierAhead() {
    const std::wstring_view next = TokenAhead();
    return !next.empty() && IsIdentStart(next[0]);
}

TPascalWord TPascalParser::Keyword() {
    if (TokenKind != tkWord) return pwNone;
    TPascalWord word = PascalWordOf(TokenText());
    if (word == pwNone || IsMember()) return pwNone;
    return IsReserved(word) || !IsName() ? word : pwNone;
}

bool TPascalParser::IsName() {
    std::wstring_view next = TokenAhead();
    return !next.empty() && std::wstring_view(L":,=<.").find(next[0]) != next.npos;
}

bool TPascalParser::InType() {
    std::wstring_view before = LineBefore();
    auto word = before.substr(before.size() - std::min<size_t>(before.size(), 3));
    const bool typeFollows = before.ends_with(L':') || before.ends_with(L'^') ||
                             (word.size() == 3 && word[0] <= ' ' &&
                              (SameText(word.substr(1), L"of") || SameText(word.substr(1), L"to")));
    return typeFollows && !NamesNextRoutine();
}

bool TPascalParser::TypeFollows() {
    if (TokenAhead() != L"=") return false;
    const TTokenPlace place = *this;
    while (!Is('='))
        ReadToken();
    const TPascalWord word = PascalWordOf(TokenAhead());
    GoBack(place);
    return IsReserved(word) || word == pwPacked || word == pwObject;
}

bool TPascalParser::NamesNextRoutine() {
    static constexpr std::wstring_view ofType[] = {L"of", L"cdecl", L"safecall", L"stdcall"};
    if (!BeginsLine() || !IsIdentifierAhead()) return false;
    const std::wstring_view next = TokenAhead();
    return std::ranges::none_of(ofType, [=](auto word) { return SameText(next, word); });
}

bool TPascalParser::TypeParamsFollow() {
    const TTokenPlace place = *this;
    bool follow = false;
    int depth = 0;
    // A long one is no list, or nonsense would take forever.
    for (int count = 0; count < 100; count++, ReadToken()) {
        if (TokenKind == tkWord || TokenKind == tkComment) continue;
        if (TokenKind != tkSymbol || std::wstring_view(L"<>,;:.[]").find(*Start.At) == std::wstring_view::npos) break;
        if (Is('<')) depth++;
        if (*Start.At != '>') continue;
        depth--;
        if (depth) continue;
        Here.At = Start.At + 1;   // in ">=" stand two
        while (ReadToken() == tkComment) {}
        follow = Is('=');
        break;
    }
    GoBack(place);
    return follow;
}

// "<" in "function IFoo<TBar<T>>.Run = DoRun"; no parameters have some of their own
bool TPascalParser::TypeArgumentsFollow() {
    const TTokenPlace place = *this;
    while (ReadToken() == tkWord || IsAny(L",.")) {}
    const bool isNested = Is('<');
    GoBack(place);
    return isNested;
}

TQualifierPart TPascalParser::ReadPart() {
    TQualifierPart part{std::wstring(TokenText()), {}};
    NextToken();
    if (!Is('<')) return part;
    const TCursor from = Start;
    part.Arity = TypeArgumentsFollow() ? SkipBalanced('<', '>') : ReadGenericParams();
    part.GenericText = TidyName(TextBetween(from, Here), lanPascal);
    NextToken();
    return part;
}

std::wstring TPascalParser::WordsSince(const TCursor& from) {
    return Before.At > from.At ? OneLine(TextBetween(from, Before), lanPascal) : std::wstring();
}

void TPascalParser::CheckIdentifier() {
    if ((IsReserved(PascalWordOf(TokenText())) && !IsMember()) || BeginsNextType()) SyntaxError();
}

// What no list can hold means that its closing bracket is missing.
void TPascalParser::CheckListIdentifier(wchar_t open) {
    TPascalWord word = Keyword();
    if (IsNextField() || BeginsNextType()) SyntaxError();
    if (!IsReserved(word) || word == pwVar || word == pwConst) return;
    if (open == '<' && (word == pwClass || word == pwRecord || word == pwConstructor)) return;
    if (open != '<' && (word == pwProcedure || word == pwFunction || word == pwClass) && InType()) return;
    SyntaxError();
}

// A field looks like a parameter. It stands no deeper than the member whose list is open, and nothing closes that.
bool TPascalParser::IsNextField() {
    const TCodeItem* member = IsIn(paMembers) ? CurrentItem->GetLastChild() : nullptr;
    return member && BeginsLine() && Start.Column() <= member->ItemStartPos && BeginsField() && !ListEnds();
}

bool TPascalParser::ListEnds() {
    const TTokenPlace place = *this;
    constexpr int enough = 500;
    int depth = 1, count = 0;
    bool hasTypes = false;
    for (; depth && count < enough && ReadToken() != tkEnd; count++) {
        if (IsAny(L"([<")) depth++;
        if (IsAny(L")]>")) depth--;
        if (Is(':')) hasTypes = true;
        const TPascalWord word = TokenKind == tkWord ? PascalWordOf(TokenText()) : pwNone;
        if (IsReserved(word) && word != pwVar && word != pwConst) break;
    }
    GoBack(place);
    return !depth || (count == enough && !hasTypes);   // only values are that many
}

// Directives

std::wstring_view TPascalParser::DirectiveText() const {
    const bool brace = *Start.At == '{';
    std::wstring_view text = TokenText().substr(brace ? 2 : 3);
    text.remove_suffix(brace ? 1 : 2);
    return text;
}

void TPascalParser::Directive() {
    DirectiveSeen = true;
    const std::wstring_view opener = *Start.At == '{' ? L"{" : L"(*";
    const bool isOpen = Here.Line > Start.Line && TokenText().find(opener, 1) != std::wstring_view::npos;
    if (isOpen) {   // up to the end of something else
        Here = Start;
        TakeLine(tkDirective);
        return;
    }
    const std::wstring_view text = DirectiveText();
    if (RegionDirective(text)) return;
    CountConditional(text);
    if (TClassItem* item = CurrentClass()) item->SetWarning(cwDirective, true);
    if (InUses || CurrentClass())
        AddMessage(msgWarning, L"Ignored compiler directive: " + std::wstring(TokenText()), Start);
    if (OneBranch) OneBranch->Directive(text);
}

void TPascalParser::CountConditional(std::wstring_view directive) {
    if (OpensConditional(directive)) Conditionals++;
    if (ClosesConditional(directive) && Conditionals) Conditionals--;
    for (auto& scope : Scopes)
        if (scope.Conditionals > Conditionals) {
            scope.Conditionals = Conditionals;
            scope.InOtherBranch = false;
        }
    if (Conditionals <= Branched.Conditionals) Branched = {};
}

bool TPascalParser::OpensConditional(std::wstring_view directive) {
    return StartsText(L"IF", directive) && !StartsText(L"IFEND", directive);
}

bool TPascalParser::ClosesConditional(std::wstring_view directive) {
    return StartsText(L"ENDIF", directive) || StartsText(L"IFEND", directive);
}

TPascalParser::TOneBranch::TOneBranch(TPascalParser& parser, TCodeItem& item)
    : Parser(parser), Item(item), Outer(parser.OneBranch), SkipKinds(parser.SkipKinds) {
    Parser.SkipKinds = SkipKinds + tkDirective;
    Parser.OneBranch = this;
    if (Parser.TokenKind != tkDirective) return;
    First = Parser.Start.At;
    Branch = Parser.Here.At;
}

TPascalParser::TOneBranch::~TOneBranch() {
    Parser.SkipKinds = SkipKinds;
    Parser.OneBranch = Outer;
    const bool isConditional = First && First < End().At;
    if (!isConditional) return;
    if (auto* type = dynamic_cast<TClassItem*>(&Item))
        type->SetWarning(cwHeading, true);
    else
        Item.BadFormat = true;
}

const TCursor& TPascalParser::TOneBranch::End() const {
    return Closed.At && Closed.At > Parser.Before.At ? Closed : Parser.Before;
}

void TPascalParser::TOneBranch::Directive(std::wstring_view text) {
    if (!First) First = Parser.Start.At;
    if (OpensConditional(text)) Branch = Parser.Before.At;
    const bool isEmpty = Branch == Parser.Before.At;
    if (isEmpty) return;
    if (StartsText(L"ELSE", text)) Parser.PassOtherBranches();
    if (ClosesConditional(Parser.DirectiveText())) Closed = Parser.Here;
}

// One with an "end" holds whole declarations, and so does a long one.
void TPascalParser::PassOtherBranches() {
    const TTokenPlace place = *this;
    int open = 1;
    for (int count = 0; count < 100 && ReadToken() != tkEnd && !IsWord(L"end"); count++) {
        if (TokenKind != tkDirective) continue;
        const std::wstring_view text = DirectiveText();
        if (OpensConditional(text)) open++;
        if (ClosesConditional(text)) open--;
        if (!open) return CountConditional(text);
    }
    GoBack(place);
}

// P: {$IFDEF X}PChar;{$ELSE}Integer;{$ENDIF}
void TPascalParser::PassOtherEnds(TCodeItem& item, int outside) {
    if (Conditionals <= outside) return;
    const TTokenPlace place = *this;
    while (ReadToken() == tkComment) {}
    const bool isEnd = IsConditional() && !OpensConditional(DirectiveText());
    GoBack(place);
    if (!isEnd) return;
    PassOtherBranches();
    item.BadFormat = true;
}

std::wstring TPascalParser::RegionName(std::wstring_view text) {
    std::wstring trimmed = Trim(text), name;
    if (!trimmed.starts_with(L'\'')) return trimmed;
    bool quoted = false;
    for (size_t i = 0; i < trimmed.size(); i++) {
        if (trimmed[i] != '\'')
            name += trimmed[i];
        else if (quoted && i + 1 < trimmed.size() && trimmed[i + 1] == '\'')
            name += trimmed[i++];
        else
            quoted = !quoted;
    }
    if (quoted) AddPlainMessage(msgError, L"Error in region name (unterminated string)", Start.Line, Here.Column());
    return name;
}

// "{ TFoo }" above the methods of TFoo, and headlines of sections
bool TPascalParser::IsHeadline(std::wstring_view comment) {
    if (IsSectionHeadline(comment)) return true;
    const auto words = FirstWords(comment);
    return words.size() == 1 && Module.ImplLineNr >= 0 && std::ranges::any_of(Module.Children, [&](auto& child) {
               return ClassKinds.Has(child->Kind) && SameText(child->Name.substr(0, child->Name.find('<')), words[0]);
           });
}
