#include "sourcemodel/parsers/CSharpParser.h"

constexpr TCodeItems NameSpaceKinds{ckModule, ckNameSpace};
constexpr TCodeItems MemberOwnerKinds{ckClass, ckInterface, ckRecord};

void TCSharpModuleExplorer::DoExplore(const std::wstring& text, bool) {
    TCSharpParser parser(*this, text);
    if (parser.Parse()) return;
    const auto missingEnd = FindMissingEnd(*ModuleItem, text);
    if (parser.HasDoubtfulComment) {
        Begin();
        if (TCSharpParser(*this, text).ParseWithoutDoubtfulComments()) return;
    }
    Begin();
    TCSharpParser(*this, text).ParseByLayout(missingEnd);
}

bool TCSharpParser::Parse() { return ReadAll({}); }

bool TCSharpParser::ParseWithoutDoubtfulComments() {
    EndsDoubtfulComments = true;
    return ReadAll({});
}

void TCSharpParser::ParseByLayout(std::optional<TMissingEnd> missingEnd) {
    ByLayout = true;
    ReadAll(missingEnd);
}

bool TCSharpParser::ReadAll(std::optional<TMissingEnd> missingEnd) {
    Module.ModuleType = mtUnit;
    for (NextDeclaration(*CurrentItem); TokenKind != tkEnd;) {
        if (missingEnd && Start.Line > missingEnd->NextLine) CloseAt(*std::exchange(missingEnd, {}));
        if (IsStuck()) NextDeclaration(*CurrentItem);
        const wchar_t* first = Start.At;
        try {
            Declaration();
        } catch (EBadFormat&) {
            if (Made) Made->BadFormat = true;
            ReadOn(first);
        }
    }
    const bool isDoubtful = HasDoubtfulComment && LacksEnd;
    const bool isComplete = CurrentItem == &Module && !HasSpareBrace && !isDoubtful;
    CloseAll();
    CloseRegions();
    AddMetaDataHints();
    return isComplete;
}

// What follows may be a declaration of its own, or the rest of a statement that has lost its method.
void TCSharpParser::ReadOn(const wchar_t* from) {
    if (Is('{') && MemberOwnerKinds.Has(CurrentItem->Kind)) return PassBody(from);
    const bool begins = Is('}') || (TokenKind == tkWord && (Keyword() || Start.FirstOnLine()));
    if (begins && Start.At != from) return;
    if (TokenKind == tkWord && Start.LineStart > from) return ReadLineAgain();
    PassStatement();
}

// The declaration above was not finished, and has taken words from this line.
void TCSharpParser::ReadLineAgain() {
    const std::wstring_view lineBefore(Before.LineStart, Before.At);
    const bool isNamedHere = Made && Made != CurrentItem && lineBefore.ends_with(Made->Name);
    if (isNamedHere) CurrentItem->RemoveChild(*Made);
    GotoLine(Start.Line);
    NextDeclaration(*CurrentItem);
}

// Below the heading of a type are declarations, below any other statements.
void TCSharpParser::PassBody(const wchar_t* heading) {
    // An attribute has no end, and has taken the heading. Only one of this declaration: who goes back further reads in circles.
    if (BracketLine && InBrackets() && Start.Line > BracketLine) {
        GotoLine(BracketLine + 1);
        return void(NextDeclaration(*CurrentItem));
    }
    const std::wstring head(heading, size_t(Start.At - heading));
    TCSharpTokenizer words(head);
    words.AllowInvalid = true;
    while (words.NextToken() != tkEnd)
        for (auto* word : {L"class", L"struct", L"interface", L"enum"})
            if (words.TokenText() == word) return PassStatement();
    auto* member = Made && Made->Parent == CurrentItem ? Made : nullptr;
    try {
        SkipCode('{', '}');
    } catch (EBadFormat&) {   // it has no end
        return;
    }
    if (member) SetEnd(*member, Here);
    NextDeclaration(*CurrentItem);
}

void TCSharpParser::PassStatement() {
    const wchar_t* const first = Start.At;
    int depth = 0;
    const bool ofType = Is('{') && CurrentItem->Kind != ckProperty && CurrentItem->Kind != ckEvent;
    if (ofType) return void(NextDeclaration(*CurrentItem));   // its head can't be read, but what it holds
    for (; TokenKind != tkEnd; NextToken()) {
        const bool ends = BeginsDeclaration() || (!depth && (Is('}') || (TokenKind == tkWord && Start.FirstOnLine())));
        if (ends && Start.At != first) return;
        if (Is('{')) depth++;
        if (Is('}') && depth) depth--;
        if (!depth && IsAny(CurrentItem->Kind == ckEnum ? L",;}" : L";}")) break;
    }
    NextDeclaration(*CurrentItem);
}

void TCSharpParser::Declaration() {
    Made = nullptr;
    BracketLine = 0;
    FixesLayout = false;
    Attributes();
    if (TokenKind == tkEnd) return;
    if (Is('}')) return Close();
    BeginDraft();
    if (CurrentItem->Kind == ckEnum && !Keyword()) return EnumValue();
    Modifiers();
    if (Is('~')) return Method(mkDestructor);
    if (AtPartial()) {
        Draft.Partial = true;
        NextToken();
    }
    if (auto* keyword = Keyword()) return Construct(keyword->Kind);
    if (TokenKind != tkWord || IsStatement()) SyntaxError();
    Draft.Type = ReadType();
    if (Is('(') && IsCall()) SyntaxError();
    if (Is('(')) return Method(mkConstructor);
    if (auto* keyword = Keyword()) {
        if (keyword->Kind == kwOperator) return Operator();
        if (keyword->Kind == kwModifier) SyntaxError();
        AddMessage(msgError, L"Unhandled \"" + Draft.Type + L"\"", Start);
        return Construct(keyword->Kind);
    }
    Member();
}

void TCSharpParser::Attributes() {
    for (; Is('['); NextToken()) {
        const TCursor from = Here;
        BracketLine = Start.Line;
        if (TClassItem* item = CurrentClass()) item->SetWarning(cwAttribute, true);
        SkipBracketed();
        auto text = TextBetween(from, Start);
        std::wstring target = Trim(text.substr(0, text.find(L':')));
        if (target == L"assembly" || target == L"module") ClearProlog();   // not of what follows
        FixesLayout = FixesLayout || IsLayoutAttribute(text);
    }
}

void TCSharpParser::Modifiers() {
    for (; TokenKind == tkWord; NextToken()) {
        auto* keyword = Keyword();
        if (keyword && keyword->Kind == kwModifier) {
            if (BeginsAnother(keyword->Modifier)) BeginDraft();
            Draft.Modifiers = Draft.Modifiers + keyword->Modifier;
        } else if (Version >= 5 && IsWord(L"async"))
            Draft.Modifiers = Draft.Modifiers + mdAsync;
        else if (IsWord(L"fixed"))
            Draft.Words = L"fixed";
        else
            return;
    }
}

// Nobody has written on behind the modifiers in the line above.
bool TCSharpParser::BeginsAnother(TModifier modifier) const {
    const TModifiers visibility = (Draft.Modifiers + modifier) * VisibilityModifiers;
    const bool fits = visibility == TModifiers(modifier) || visibility == TModifiers{mdProtected, mdInternal} ||
                      !VisibilityModifiers.Has(modifier);
    return Start.Line > Before.Line && (Draft.Modifiers.Has(modifier) || !fits);
}

bool TCSharpParser::IsStatement() const {
    static constexpr std::wstring_view words[] = {
        L"base", L"break", L"case", L"catch",  L"continue", L"do",   L"else",  L"for", L"foreach", L"finally",
        L"goto", L"if",    L"lock", L"return", L"switch",   L"this", L"throw", L"try", L"while"};
    return std::ranges::find(words, TokenText()) != std::end(words);
}

// From its "(": a constructor has a body, or modifiers.
bool TCSharpParser::IsCall() {
    if (Draft.Type.find(L'.') != Draft.Type.npos) return true;
    if (Draft.Modifiers - mdNew) return false;
    const TTokenPlace place = *this;
    int depth = 1;
    for (int count = 0; depth && count < 100 && TLWBaseTokenizer::NextToken(); count++) {
        if (Is('(')) depth++;
        if (Is(')')) depth--;
    }
    const bool isCall = !depth && TLWBaseTokenizer::NextToken() && Is(';');
    GoBack(place);
    return isCall;
}

// It is a name, too.
bool TCSharpParser::AtPartial() {
    if (!IsWord(L"partial") || Version < 2) return false;
    const TTokenPlace before = *this;
    TLWBaseTokenizer::NextToken();
    bool partial = IsWord(L"class") || IsWord(L"struct") || IsWord(L"interface") || (Version >= 3 && IsWord(L"void"));
    GoBack(before);
    return partial;
}

void TCSharpParser::Construct(TCSharpKeywordKind kind) {
    switch (kind) {
    case kwNamespace: return Namespace();
    case kwClass: return Class(clClass);
    case kwInterface: return Class(clInterface);
    case kwStruct: return Class(clRecord);
    case kwEnum: return Enum();
    case kwUsing: return Using();
    case kwConst: return Const();
    case kwDelegate: return Delegate();
    case kwEvent: return Event();
    default: SyntaxError();
    }
}

template <class T, class... A> T& TCSharpParser::Make(A... arguments) {
    T& item = CurrentItem->Add<T>(arguments...);
    Made = &item;
    item.Name = Draft.Name;
    item.WordsBefore = Draft.Words;
    item.LineNr = Draft.Line;
    item.PrologLine = Draft.PrologLine;
    item.SetStartPos(Draft.Column);
    item.SetModifiers(Draft.Modifiers);
    if constexpr (requires { item.SetDataName(Draft.Type); }) item.SetDataName(Draft.Type);
    return item;
}

// From "<", when it is there: "Map" becomes "Map<K,V>".
void TCSharpParser::SetTypeParams(TCodeItem& item) {
    if (!Is('<')) return;
    if (Version < 2) SyntaxError();
    auto params = ReadGenericParams();
    item.SetArityName(item.Name, params.Count);
    item.Name += params.Text;
    if (params.HasAttributes) item.BadFormat = true;
    NextToken();
}

// The first token behind a declaration. Accessors are parts of one.
void TCSharpParser::NextDeclaration(const TCodeItem& owner) {
    BetweenDeclarations = owner.Kind != ckProperty && owner.Kind != ckEvent;
    NextToken();
    BetweenDeclarations = false;
}

// Types and what contains them

void TCSharpParser::Namespace() {
    ReadIdentifier();
    Draft.Name = ReadQualifiedName();
    FindParent(NameSpaceKinds, L"Recovered namespace parent");
    auto& item = Make<TNameSpaceItem>();
    Expect('{');
    Open(item);
}

void TCSharpParser::Using() {
    NextToken();
    if (!NameSpaceKinds.Has(CurrentItem->Kind) || Is('(')) return;   // a statement that lost its method
    if (TokenKind != tkWord) SyntaxError();
    CheckIdentifier();
    std::wstring name = ReadQualifiedName();
    if (IsInFileHead()) Draft.PrologLine = -1;   // comments above the first directive are about the file
    auto& item = Make<TUsesClause>();
    if (Is('=')) {
        item.Name = name;
        name = NextTypeName();
    }
    Expect(';');
    item.Units.push_back({name, L""});
    item.UsesList = name;
    SetEnd(item, Here);
    NextDeclaration(*CurrentItem);
}

void TCSharpParser::Class(TClassKind kind) {
    Draft.Name = ReadIdentifier();
    NextToken();
    FindParent(NameSpaceKinds + TCodeItems{ckClass, ckRecord}, L"Recovered type parent");
    auto& item = Make<TClassItem>(kind);
    item.SetDirective(cldPartial, Draft.Partial);
    item.SetWarning(cwLayout, FixesLayout);
    if (kind == clClass) ClassNames.insert(Draft.Name);
    if (kind == clInterface) InterfaceNames.insert(Draft.Name);
    SetTypeParams(item);
    if (Is(':')) BaseTypes(item);
    item.TypeConstraints = ReadConstraints();
    if (!Is('{')) PassRestOfHead(item);
    Expect('{');
    Open(item);
}

// class Foo Bar {: the ":" is missing, which is no reason to lose the members.
void TCSharpParser::PassRestOfHead(TClassItem& item) {
    const TTokenPlace place = *this;
    while (TokenKind != tkEnd && !Start.FirstOnLine() && !IsAny(L"{};"))
        NextToken();
    const bool isBody = Is('{');
    GoBack(place);
    if (!isBody) return;
    AddMessage(msgError, L"Unexpected token \"" + std::wstring(TokenText()) + L"\"", Start);
    item.BadFormat = true;
    while (!Is('{'))
        NextToken();
}

void TCSharpParser::BaseTypes(TClassItem& item) {
    std::wstring others;
    do {
        std::wstring name = NextTypeName();
        bool first = item.Ancestor.empty() && others.empty();
        bool isAncestor = item.ClassKind() == clInterface || (item.ClassKind() == clClass && !IsInterfaceName(name));
        if (first && isAncestor)
            item.Ancestor = name;
        else
            others += (others.empty() ? L"" : L", ") + name;
    } while (Is(','));
    (item.ClassKind() == clInterface ? item.AdditionalAncestors : item.Interfaces) = others;
}

// The first base type of a class may be either; a module alone can't always tell.
bool TCSharpParser::IsInterfaceName(std::wstring_view type) const {
    type = type.substr(0, type.find('<'));
    std::wstring name(type.substr(type.find_last_of(L".:") + 1));
    if (ClassNames.count(name)) return false;
    if (InterfaceNames.count(name)) return true;
    if (!Settings.FixAncestors) return false;
    for (std::wstring_view prefix : {std::wstring_view(L"I"), std::wstring_view(InterfacePrefix)})
        if (!prefix.empty() && name.size() > prefix.size() && name.starts_with(prefix)) {
            wchar_t next = name[prefix.size()];
            if (next < 'a' || next > 'z') return true;
        }
    return false;
}

void TCSharpParser::Enum() {
    Draft.Name = ReadIdentifier();
    NextToken();
    FindParent(NameSpaceKinds + TCodeItems{ckClass, ckRecord}, L"Recovered type parent");
    auto& item = Make<TEnumItem>();
    if (Is(':')) item.BaseType = NextTypeName();
    Expect('{');
    Open(item);
}

void TCSharpParser::EnumValue() {
    if (TokenKind != tkWord) SyntaxError();
    Draft.Name = TokenText();
    auto& value = Make<TEnumValueItem>();
    NextToken();
    if (Is('=')) value.Initializer = ReadInitializer(true);
    SetEnd(value, Is(',') ? Here : Before);
    if (Is('}')) return;
    Expect(',');
    NextDeclaration(*CurrentItem);
}

void TCSharpParser::Delegate() {
    ReadIdentifier();
    Draft.Type = ReadType();
    if (TokenKind != tkWord) SyntaxError();
    CheckIdentifier();
    Draft.Name = ReadQualifiedName();
    FindParent(NameSpaceKinds + TCodeItems{ckClass, ckRecord}, L"Recovered type parent");
    auto& item = Make<TDelegateItem>();
    item.MethodKind = mkFunction;
    SetTypeParams(item);
    item.Parameters = ReadParameters('(', ')');
    item.TypeConstraints = ReadConstraints();
    Expect(';');
    SetEnd(item, Here);
    NextDeclaration(*CurrentItem);
}

// Members

void TCSharpParser::Member() {
    if (TokenKind != tkWord) SyntaxError();
    Draft.Name = ReadTypeName();
    if (Is('(')) return Method(mkMethod);
    if (Is('{') || (Is('[') && Draft.Words.empty())) return Property();
    bool isAlias = Draft.Type == L"alias" && Draft.Modifiers == TModifiers(mdExtern) && Is(';') && Version >= 2;
    if (isAlias && NameSpaceKinds.Has(CurrentItem->Kind)) {
        auto& item = Make<TUsesClause>();
        item.ExternAlias = true;
        SetEnd(item, Here);
        return void(NextDeclaration(*CurrentItem));
    }
    Variables<TFieldItem>(fkInstance, L"Combined field declaration cannot be edited");
}

void TCSharpParser::Const() {
    ReadIdentifier();
    Draft.Type = ReadType();
    if (TokenKind != tkWord) SyntaxError();
    CheckIdentifier();
    Draft.Name = TokenText();
    NextToken();
    Expect('=');
    Variables<TFieldItem>(fkConst, L"Combined field declaration cannot be edited");
}

void TCSharpParser::Event() {
    ReadIdentifier();
    Draft.Type = ReadType();
    if (TokenKind != tkWord) SyntaxError();
    CheckIdentifier();
    Draft.Name = ReadTypeName();
    if (!Is('{')) return Variables<TEventItem>(fkInstance, L"Combined event cannot be edited");
    FindMemberParent();
    auto& item = Make<TEventItem>();
    item.UsesAddRemove = true;
    Accessors(item);
}

template <class T> void TCSharpParser::Variables(TFieldKind kind, const wchar_t* combined) {
    FindMemberParent();
    for (bool first = true;; first = false) {
        auto& item = Make<T>();
        item.BadFormat = !first;
        if constexpr (std::is_same_v<T, TEventItem>)
            item.ReadSpec = item.WriteSpec = item.Name;
        else if (kind == fkConst)
            item.FieldKind = fkConst;
        if (Is('[') && !Draft.Words.empty()) item.WordsAfter = L"[" + ReadParameters('[', ']') + L"]";
        if (Is('='))
            item.Initializer = ReadInitializer();
        else if (kind == fkConst)
            SyntaxError();
        if (!IsAny(L",;")) SyntaxError();
        SetEnd(item, Here);
        if (Is(';')) return void(NextDeclaration(*CurrentItem));
        if (first) {
            item.BadFormat = true;
            AddMessage(msgWarning, combined, Draft.Line + 1, Draft.Column);
        }
        Draft.Name = ReadIdentifier();
        Draft.Line = Start.Line - 1;
        Draft.Column = Start.Column();
        Draft.PrologLine = -1;
        NextToken();
    }
}

void TCSharpParser::Method(TMethodKind kind) {
    if (kind == mkConstructor) Draft.Name = std::exchange(Draft.Type, {});
    if (kind == mkDestructor) {
        Draft.Name = ReadIdentifier();
        NextToken();
    }
    FindMemberParent();
    auto& item = Make<TMethodItem>();
    item.MethodKind = kind;
    item.SetDirective(pdPartial, Draft.Partial);
    if (item.Name.ends_with(L'>')) {
        auto name = CSharp().Validator().SplitGenericName(item.Name);
        item.SetArityName(name.Name, name.ParamCount);
    }
    item.Parameters = ReadParameters('(', ')');
    if (kind == mkDestructor && !item.Parameters.empty()) SyntaxError();
    item.TypeConstraints = ReadConstraints();
    if (Is(':') && kind == mkConstructor) {
        NextToken();
        if (!IsWord(L"base") && !IsWord(L"this")) SyntaxError();
        if (!NextIsSymbol(L"(")) SyntaxError();
        SkipCode('(', ')');
        NextToken();
    }
    Body(item);
}

void TCSharpParser::Operator() {
    constexpr std::wstring_view symbols = L"!%&*+-/<=>^|~";
    NextToken();
    if (TokenKind == tkWord)
        Draft.Name = ReadType();
    else if (TokenKind == tkSymbol && symbols.find(*Start.At) != symbols.npos) {
        Draft.Name = TokenText();
        NextToken();
    } else
        SyntaxError();
    if (Draft.Type == L"implicit" || Draft.Type == L"explicit") std::swap(Draft.Type, Draft.Name);
    Method(mkOperator);
}

void TCSharpParser::Property() {
    FindMemberParent();
    auto& item = Make<TPropertyItem>();
    if (Is('[')) {
        item.SetDirective(prArray, true);
        item.ArrayStr = ReadParameters('[', ']');
    }
    Accessors(item);
}

void TCSharpParser::Accessors(TPropertyItem& property) {
    Expect('{');
    for (Open(property); !Is('}'); Made = &property)
        Accessor(property);
    if (property.UsesAddRemove && (property.ReadSpec.empty() || property.WriteSpec.empty())) SyntaxError();
    Close();
}

// One that somebody is typing ends with its line.
void TCSharpParser::AccessorAttributes() {
    try {
        Attributes();
    } catch (EBadFormat&) {
        if (Start.Line == BracketLine) throw;
        GotoLine(BracketLine + 1);
        NextToken();
    }
}

void TCSharpParser::Accessor(TPropertyItem& property) {
    AccessorAttributes();
    BeginDraft();
    for (auto* keyword = Keyword(); keyword; keyword = Keyword()) {
        if (keyword->Kind != kwModifier || !VisibilityModifiers.Has(keyword->Modifier)) SyntaxError();
        Draft.Modifiers = Draft.Modifiers + keyword->Modifier;
        NextToken();
    }
    Draft.Name = TokenText();
    bool reads = Draft.Name == (property.UsesAddRemove ? L"add" : L"get");
    bool writes = Draft.Name == (property.UsesAddRemove ? L"remove" : L"set");
    std::wstring& spec = reads ? property.ReadSpec : property.WriteSpec;
    if ((!reads && !writes) || !spec.empty()) SyntaxError();
    spec = Draft.Name;
    NextToken();

    const TModifiers inherited = property.GetModifiers();
    Draft.Modifiers = Draft.Modifiers ? Draft.Modifiers + (inherited - VisibilityModifiers) : inherited;
    auto& item = Make<TMethodItem>();
    item.MethodKind = mkMethod;
    if (Is(';') && Version >= 3 && property.RequiresAccessorBodies()) property.SetDirective(prAutoImplemented, true);
    Body(item);
}

void TCSharpParser::Body(TMethodItem& method) {
    if (Is(';')) {
        SetEnd(method, Here);
        return void(NextDeclaration(*CurrentItem));
    }
    Expect('{');
    Open(method, false);
    CurrentBody = &method;
    const auto end = ByLayout ? BodyEnd(method) : TCursor();
    if (!end.At) SkipCode('{', '}');
    while (Start.At < end.At && TokenKind != tkEnd)
        NextToken();
    if (!Is('}')) SyntaxError();   // it stands in a branch that isn't read
    Close();
}

// The "}" that closes it and stands where it should. When there is none, the one that stands there; else nobody knows.
TCursor TCSharpParser::BodyEnd(TMethodItem& method) {
    const int indent = Start.FirstOnLine() ? IndentOf(Start) : Draft.Indent;
    const TTokenPlace place = *this;
    TCursor end{}, last{}, byLayout{}, spare{};
    for (int depth = 1; !end.At && TLWBaseTokenizer::NextToken() != tkEnd && !BeginsDeclaration();) {
        if (Is('{')) depth++;
        if (!Is('}')) continue;
        const bool isInPlace = Start.FirstOnLine() && !IsTooFarLeft();
        const bool isOutside = isInPlace && IndentOf(Start) < indent;
        if (!byLayout.At && isInPlace && IndentOf(Start) <= indent) byLayout = isOutside ? last : Start;
        if (isOutside) break;
        last = Start;
        if (depth > 1)
            depth--;
        else if (Start.Line == place.Start.Line || FitsBehindBody(indent))
            end = Start;
        else
            spare = Start;
    }
    GoBack(place);
    if (!end.At && !byLayout.At) return {};
    if (!end.At || spare.At) {
        method.BadFormat = true;
        AddMessage(msgError, spare.At ? L"Unmatched \"}\"" : L"Unmatched \"{\"", spare.At ? spare : Start);
    }
    return end.At ? end : byLayout;
}

// A "}" that has just been typed, and ends neither a type nor a namespace: code further to the right follows.
bool TCSharpParser::IsTooFarLeft() {
    const TTokenPlace place = *this;
    TLWBaseTokenizer::NextToken();
    const bool isTooFar = TokenKind != tkEnd && Start.FirstOnLine() && IndentOf(Start) > IndentOf(place.Start);
    GoBack(place);
    return isTooFar;
}

// Statements would stand further to the right.
bool TCSharpParser::FitsBehindBody(int indent) {
    const TTokenPlace place = *this;
    TLWBaseTokenizer::NextToken();
    if (Is(';')) TLWBaseTokenizer::NextToken();
    const int last = Is('}') ? indent - 1 : indent;
    const bool isInPlace = Start.FirstOnLine() ? IndentOf(Start) <= last : Is('}') || !IsStatement();
    const bool fits = TokenKind == tkEnd || isInPlace || BeginsDeclaration();
    GoBack(place);
    return fits;
}

// Scopes

void TCSharpParser::Open(TCodeItem& item, bool enter) {
    if (Depth == MaxNesting) SyntaxError();
    Depth++;
    SetEnd(item, Before);
    item.BlockPos = {Start.Line - 1, Start.Column()};
    CurrentItem = &item;
    if (enter) NextDeclaration(item);
}

void TCSharpParser::Close() {
    CurrentBody = nullptr;
    if (CurrentItem != &Module && !CurrentItem->BlockPos) ForceClose();   // it never had a "{"
    if (CurrentItem == &Module) {
        HasSpareBrace = true;
        return void(NextDeclaration(*CurrentItem));
    }
    TCodeItem& item = *CurrentItem;
    item.EndLineValue = Start.Line - 1;
    item.EndPos = Start.Column();
    item.BlockPos->CloseLine = Start.Line - 1;
    item.BlockPos->CloseColumn = Here.Column();
    Depth--;
    if (NextDeclaration(*item.Parent); Is(';')) {
        item.EndLineValue = Start.Line - 1;
        item.EndPos = Start.Column();
        NextDeclaration(*item.Parent);
    }
    CurrentItem = item.Parent;
}

// The end of the current item is missing. It is taken to lie above the line that can't belong to it; that of a body is
// the last "}", though it belongs to a "{" that has just been typed.
void TCSharpParser::ForceClose() {
    TCodeItem& item = *CurrentItem;
    const bool endsWithBrace = CurrentBody == &item && LastBrace.At;
    CurrentBody = nullptr;
    int line = std::max(endsWithBrace ? LastBrace.Line - 1 : Start.Line - 2, item.GetHeaderEndLine());
    for (auto& child : item.Children)
        line = std::max(line, child->GetEndLine());
    item.EndLineValue = line;
    item.EndPos = endsWithBrace ? LastBrace.Column() : INT32_MAX;
    if (item.BlockPos) item.BlockPos->CloseLine = line;
    item.BadFormat = true;
    LacksEnd = true;
    CurrentItem = item.Parent;
    Depth--;
}

void TCSharpParser::CloseAt(const TMissingEnd& end) {
    TCodeItem* type = CurrentItem;
    while (type && (type->LineNr != end.TypeLine || !ClassKinds.Has(type->Kind)))
        type = type->Parent;
    if (!type) return;
    AddPlainMessage(msgError, L"Recovered member parent", Start.Line, 1);
    for (const TCodeItem* owner = type->Parent; CurrentItem != owner;)
        ForceClose();
}

void TCSharpParser::FindParent(TCodeItems kinds, const wchar_t* message) {
    if (kinds.Has(CurrentItem->Kind)) return;
    AddMessage(msgError, message, Start.Line, 1);
    while (!kinds.Has(CurrentItem->Kind))
        ForceClose();
}

static TCodeItem* LastType(const TCodeItem& parent) {
    for (auto child = parent.Children.rbegin(); child != parent.Children.rend(); ++child) {
        if (MemberOwnerKinds.Has((*child)->Kind)) return child->get();
        if ((*child)->Kind == ckNameSpace) return LastType(**child);
    }
    return nullptr;
}

void TCSharpParser::FindMemberParent() {
    constexpr wchar_t message[] = L"Recovered member parent";
    if (!(MemberOwnerKinds + NameSpaceKinds).Has(CurrentItem->Kind)) {
        AddPlainMessage(msgError, message, Start.Line, 1);
        while (!(MemberOwnerKinds + NameSpaceKinds).Has(CurrentItem->Kind))
            ForceClose();
    }
    if (MemberOwnerKinds.Has(CurrentItem->Kind)) return;

    // The last type was closed too early.
    HasSpareBrace = true;
    AddMessage(msgError, message, Start.Line, 1);
    TCodeItem* type = LastType(*CurrentItem);
    if (type && type->BlockPos) {
        for (const TCodeItem* owner = type->Parent; owner != CurrentItem; owner = owner->Parent)
            Depth++;
        CurrentItem = type;
    } else {
        auto& item = CurrentItem->Add<TClassItem>(clClass);
        item.Name = L"::recovered::";
        item.LineNr = item.HeaderEndLineValue = Draft.Line;
        item.BadFormat = true;
        CurrentItem = &item;
    }
    Depth++;
}

void TCSharpParser::CloseAll() {
    while (CurrentItem != &Module)
        ForceClose();
    bool afterLineBreak = Here.At == Here.LineStart && Here.Line > 1;
    Module.EndLineValue = Here.Line - (afterLineBreak ? 2 : 1);
    Module.EndPos = Here.Column() - 1;
}
