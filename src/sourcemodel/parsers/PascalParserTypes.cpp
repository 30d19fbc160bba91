#include "sourcemodel/parsers/PascalParser.h"
#include "sourcemodel/tokens/CodeText.h"

void TPascalParser::ReadType(const TStart& start) {
    TTypeHead head{start, {std::wstring(), {}}};
    const std::wstring_view word = TokenText();
    const bool isDeclared = !InType() || BeginsNextType();   // a type's name before "=" may also belong to a constant
    NextToken();
    if (!isDeclared || (!Is('=') && !Is('<'))) return;
    head.Name.Name = word;
    if (Is('<')) {
        if (!TypeParamsFollow()) return;
        const TCursor from = Start;
        head.Name.Arity = ReadGenericParams();
        head.Name.GenericText = TidyName(TextBetween(from, Here), lanPascal);
        NextToken();
    }
    NextToken();
    ReadTypeAfterName(std::move(head));
}

bool TPascalParser::IsConditional() const {
    if (TokenKind != tkDirective) return false;
    const std::wstring_view text = DirectiveText();
    return StartsText(L"IF", text) || StartsText(L"EL", text) || StartsText(L"EN", text);
}

// Modifiers, then what kind of type it is. Most kinds have no item.
void TPascalParser::ReadTypeAfterName(TTypeHead head) {
    for (bool first = true;; first = false, NextToken()) {
        if (IsConditional()) {   // nobody can rewrite that, but its members count
            head.IsConditional = true;
            continue;
        }
        TPascalWord word = Keyword();
        switch (word) {
        case pwPublic:
        case pwAssembly:
            if (!first) return;
            head.Visibility = word == pwPublic ? scPublic : scPrivate;
            if (Module.ModuleType == mtUnknown) Module.SetLanguage(&Chrome());   // a piece of a module
            break;
        case pwAbstract: head.Directives.push_back(cldAbstract); break;
        case pwSealed: head.Directives.push_back(cldSealed); break;
        case pwStatic: head.Directives.push_back(cldStatic); break;
        case pwPartial: head.Directives.push_back(cldPartial); break;
        case pwUnsafe: head.Directives.push_back(cldUnsafe); break;
        case pwPacked: head.Directives.push_back(cldPacked); break;
        case pwClass: return ReadClass(head, clClass);
        case pwInterface: return ReadClass(head, clInterface);
        case pwDispInterface: return ReadClass(head, clDispInterface);
        case pwObject: return ReadClass(head, clObject);
        case pwType:   // type string
            if (BeginsLine()) return;
            break;
        case pwRecord: return IsIn(paLocals) ? PassRecord() : ReadClass(head, clRecord);
        case pwProcedure:
        case pwFunction:
            if (NamesNextRoutine()) return;
            return ReadDelegate(head, word == pwFunction ? mkFunction : mkProcedure);
        case pwMethod:
        case pwDelegate: return ReadDelegate(head, mkMethod);
        case pwEnum:
        case pwFlags:
            if (!IsIn(paLocals)) TypeOwner();
            NextToken();
            return PassType();
        default: return PassType();
        }
    }
}

// A type that has no item. Among fields the names in its brackets would be taken for some.
void TPascalParser::PassType() {
    if (!HasFields()) return;
    ReadFieldText(true);
    if (!IsAny(L"(<")) return;
    do   // its list is still to be finished
        NextToken();
    while (TokenKind != tkEnd && !Is(';') && !IsReserved(Keyword()) && !BeginsMember() && TokenAhead() != L":");
}

TCodeItem& TPascalParser::TypeOwner() {
    if (!IsIn(paMembers) || Scope().Section != cskType || Scopes.size() > MaxNesting) CloseAll();
    return *CurrentItem;
}

static void SetTypeHead(TCodeItem& item, const TQualifierPart& name, TVisibility visibility) {
    item.Name = name.Name + name.GenericText;
    if (name.Arity) item.SetArityName(name.Name, name.Arity);
    item.Visibility = visibility;
}

// What stands further left than the line in which a type begins is no part of it, nor is what stands below the "type"
// that begins this line.
int TPascalParser::LeastIndent(const TCursor& start) {
    const bool isFirst = start.FirstOnLine();
    TCursor first = start;
    for (first.At = first.LineStart; IsA(*first.At, chBlank);)
        first.At++;
    return IndentOf(first) + !isFirst;
}

void TPascalParser::ReadClass(const TTypeHead& head, TClassKind kind) {
    const std::wstring_view next = TokenAhead();
    const bool forward = next == L";" && head.Directives.empty() && head.Visibility == scDefault;
    if (forward || (kind == clClass && SameText(next, L"of"))) return void(NextToken());

    TCodeItem& owner = TypeOwner();
    const bool hidden = head.Visibility == scDefault && Module.ModuleType == mtUnit && Module.ImplLineNr >= 0;
    auto& item = Make<TClassItem>(owner, head.Start, kind);
    SetTypeHead(item, head.Name, hidden ? scStrictPrivate : head.Visibility);
    item.Normalized = true;
    item.SetWarning(cwHeading, head.IsConditional);
    item.SetWarning(cwLayout, head.Start.PrologLine >= 0 && head.Start.PrologLine <= LayoutLine);
    const auto& classifier = item.Classifier();
    for (auto directive : head.Directives) {
        item.SetDirective(directive, true);
        bool written = directive == cldPacked ? classifier.AllowsPacking
                                              : directive != cldUnsafe && classifier.AllowsStyle;
        if (!written) AddWords(item.WordsBefore, ClassDirectiveToText(directive));
    }

    Open(item, paMembers);
    Scope().LeastIndent = LeastIndent(head.Start.At);
    {
        const TOneBranch heading(*this, item);
        NextToken();
        ReadClassHeading(item);
        const TCursor& end = heading.End();
        item.HeaderEndLineValue = end.Line - 1;
        item.HeaderEndPos = end.Column() - 1;
    }
    if (!Is(';')) return;
    item.SetEndAt(Start.Line - 1, Start.Column());   // it has no members, and no "end"
    item.Normalized = false;
    Close();
    NextToken();
}

static TClassDirective StyleOf(TPascalWord word) {
    if (word == pwStatic) return cldStatic;
    return word == pwAbstract ? cldAbstract : cldSealed;
}

void TPascalParser::ReadClassHeading(TClassItem& item) try {
    const TCursor words = Start;
    if (item.ClassKind() == clClass || item.ClassKind() == clRecord) {
        const bool isStyle = item.Classifier().AllowsStyle && item.GetLanguage().IsDelphi();
        for (; Keyword() == pwAbstract || Keyword() == pwSealed || Keyword() == pwStatic;
             NextToken())   // Delphi's place
            if (isStyle) item.SetDirective(StyleOf(Keyword()), true);
        if (!isStyle) item.WordsAfter = WordsSince(words);
        if (IsWord(L"helper") && !IsName()) {
            item.SetClassKind(item.ClassKind() == clClass ? clHelper : clRecordHelper);
            NextToken();
        }
    }
    if (Is('(')) ReadAncestors(item);
    if (IsWord(L"for") && item.ClassKind() >= clHelper) item.TypeText = NextMemberType();
    if (!IsWord(L"where") || IsName()) return;
    const TCursor from = Start;
    PassConstraints();
    item.TypeConstraints = WordsSince(from);
    NextToken();
} catch (const ETokenError&) {
    item.BadFormat = true;
    for (bool last = false; !last && !Is(';') && TokenKind != tkEnd && !IsReserved(Keyword()) && !BeginsNext();
         NextToken())
        last = Is(')');
}

void TPascalParser::PassConstraints() {
    for (; !Is(';') && TokenKind != tkEnd; NextToken())
        CheckListIdentifier('<');
    if (!Is(';')) SyntaxError();
}

void TPascalParser::ReadAncestors(TClassItem& item) {
    const auto& classifier = item.Classifier();
    const bool inherits = classifier.SupportsInheritance || item.ClassKind() > clRecord;
    do {
        ReadIdentifier();
        if (BeginsNextField() && !ListEnds()) SyntaxError();   // the list is still to be written
        std::wstring name = ReadTypeName();
        if (inherits && item.Ancestor.empty())
            item.Ancestor = std::move(name);
        else
            AddWords(item.Interfaces, name, L", ");
    } while (Is(','));
    if (!Is(')') || (!item.Interfaces.empty() && !classifier.SupportsInterfaces)) SyntaxError();
    NextToken();
}

void TPascalParser::ReadDelegate(const TTypeHead& head, TMethodKind kind) {
    if (IsIn(paLocals)) {
        std::wstring parameters;
        NextToken();
        ReadParameters(parameters);
        return PassDeclaration();
    }
    auto& item = Make<TDelegateItem>(TypeOwner(), head.Start);
    const bool hidden = head.Visibility == scDefault && Module.ModuleType == mtUnit && Module.ImplLineNr >= 0;
    SetTypeHead(item, head.Name, hidden ? scStrictPrivate : head.Visibility);
    item.MethodKind = kind;
    item.BadFormat = head.IsConditional;
    for (auto directive : head.Directives)
        AddWords(item.WordsBefore, ClassDirectiveToText(directive));
    ReadRest(item, [&] {
        NextToken();
        ReadParameters(item.Parameters);
        if (Is(':')) item.SetDataName(NextTypeName());
        item.OfObject = kind == mkMethod || IsWord(L"of");
        if (IsWord(L"of")) NextToken();
        if (IsWord(L"object")) NextToken();
        if (Is(';'))
            NextToken();
        else if (!ReadLooseWord(item))   // also without a ";" before it
            SyntaxError();
        while (ReadLooseWord(item)) {}
    });
}

// The part of a record whose fields share their place. It has no items of its own.
void TPascalParser::ReadVariantPart(const TStart& start) {
    AddMessage(msgError, L"variant records not supported", Start);
    auto& item = Make<TRecordVariantSection>(*CurrentItem, start);
    item.Visibility = Scope().Visibility;
    while (TokenKind != tkEnd && Keyword() != pwEnd && Keyword() != pwImplementation && Keyword() != pwBegin)
        if (Keyword() == pwRecord)
            PassRecord();
        else
            NextToken();
    SetEnd(item);
}
