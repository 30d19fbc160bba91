#include "sourcemodel/parsers/PascalParser.h"
#include <algorithm>

void TPascalParser::ReadClassMember(const TStart& start) {
    NextToken();
    const TPascalWord word = Keyword();
    switch (word) {
    case pwConstructor:
    case pwDestructor:
    case pwFinalizer:
    case pwProcedure:
    case pwFunction:
    case pwMethod:
    case pwOperator: return ReadRoutine(start, true);
    default: break;
    }
    if (!IsIn(paMembers) || TokenKind != tkWord) return;
    if (word == pwVar || word == pwThreadVar) return OpenSection(start, cskClassVar);
    if (word == pwProperty) return ReadProperty(start, true);
    if (word == pwEvent) return ReadEvent(start, true);
    if (!IsReserved(word)) AddSection(start, cskClassVar);   // a field follows
}

static TFieldKind FieldKindOf(TCodeSectionKind section) {
    switch (section) {
    case cskConst: return fkConst;
    case cskResourceString: return fkResourceString;
    case cskClassVar: return fkStatic;
    default: return fkInstance;
    }
}

void TPascalParser::ReadField(const TStart& start) {
    if (Scope().Section == cskType && BeginsField()) Scope().Section = cskVar;   // "type" has only been typed
    const TCodeSectionKind section = Scope().Section;
    if (section == cskType) return ReadType(start);
    const bool isCutOff = IsRoutineWord() || (IsWord(L"default") && !IsName());   // by a directive from its declaration
    if (isCutOff) return PassDeclaration();
    const std::wstring_view name = TokenText(), next = TokenAhead();
    const bool isConst = section == cskConst || section == cskResourceString;
    if (!isConst && (next == L"=" || next == L"<")) return ReadType(start);
    NextToken();
    if (Is('=') && IsReserved(PascalWordOf(TokenAhead()))) {
        NextToken();
        return ReadTypeAfterName({start, {std::wstring(name), {}}});
    }

    auto& item = Make<TFieldItem>(*CurrentItem, start);
    item.Name = name;
    item.Visibility = Scope().Visibility;
    item.FieldKind = FieldKindOf(section);
    ReadRest(item, [&] {
        for (; Is(','); NextToken()) {
            item.Name += L", ";
            item.Name += ReadIdentifier();
        }
        ReadFieldAfterNames(item);
    });
}

void TPascalParser::ReadFieldAfterNames(TFieldItem& item) {
    const bool isConst = item.FieldKind == fkConst || item.FieldKind == fkResourceString;
    const int outside = Conditionals;
    if (Is(':')) {
        NextToken();
        item.SetDataName(ReadFieldText(true));
    } else if (!isConst)
        SyntaxError();
    if (Is('=') || TokenIsSymbol(L":=")) {
        NextToken();
        item.Initializer = ReadFieldText(false);
    } else if (isConst)
        SyntaxError();
    if (Keyword() == pwEnd) return;
    if (Is(';')) {
        PassOtherEnds(item, outside);
        NextToken();
    } else if (!IsHintWord() || !ReadLooseWord(item))   // it stands before the ";"
        SyntaxError();
    for (;;)
        if (IsWord(L"readonly") && TokenAhead() == L";") {
            item.Directives = item.Directives + foReadOnly;
            NextToken();
            NextToken();
        } else if (!ReadLooseWord(item))
            return;
}

// A type or a value, up to what can stand in neither.
std::wstring TPascalParser::ReadFieldText(bool isType) {
    const TCursor from = Start;
    while (TokenKind != tkEnd && !Is(';') && !(isType && (Is('=') || TokenIsSymbol(L":=")))) {
        const TPascalWord word = Keyword();
        if (word == pwRecord) {
            PassRecord();
            continue;
        }
        const bool typeWord = (word == pwProcedure || word == pwFunction || word == pwClass) && InType();
        if (TokenKind == tkInvalid || (IsReserved(word) && !typeWord)) break;
        const bool endsType = word != pwNone && word != pwPacked && !typeWord;
        if (BeginsNext() || (endsType && Start.At != from.At && BeginsLine())) break;
        if (isType && IsAny(L"(<") && !ListEnds()) break;
        if (Start.At != from.At && IsHintWord()) break;
        if (Is('('))
            SkipBalanced('(', ')', lkValues);
        else if (Is('['))
            SkipBracketed();
        else if (Is('<') && isType)
            SkipBalanced('<', '>');
        NextToken();
    }
    return WordsSince(from);
}

std::wstring TPascalParser::NextMemberType() {
    ReadIdentifier();
    if (BeginsNextField()) SyntaxError();   // the type is still to be written
    const TCursor from = Start;
    while (PassTypePrefix()) {}
    ReadTypeName();
    return NameSince(from);
}

// What Chrome writes before the name of a type: "nullable Int32", "sequence of String".
bool TPascalParser::PassTypePrefix() {
    const bool isNullable = IsWord(L"nullable") && IsIdentifierAhead();
    const bool isList = IsWord(L"array") || (IsWord(L"sequence") && SameText(TokenAhead(), L"of"));
    if (!isNullable && !isList) return false;
    NextToken();
    if (isNullable) return true;
    if (Is('[')) {
        SkipBracketed();
        NextToken();
    }
    if (!IsWord(L"of")) SyntaxError();
    ReadIdentifier();
    return true;
}

void TPascalParser::ReadProperty(const TStart& start, bool isStatic) {
    auto& item = Make<TPropertyItem>(*CurrentItem, start);
    item.Visibility = Scope().Visibility;
    item.SetStatic(isStatic);
    ReadRest(item, [&] {
        item.Name = ReadIdentifier();
        NextToken();
        if (Is('[')) {
            SkipBalanced('[', ']');
            item.ArrayStr = TextInside();
            item.SetDirective(prArray, true);
            NextToken();
        }
        if (Is(':')) {
            const TOneBranch type(*this, item);
            item.SetDataName(NextMemberType());
        }
        ReadSpecifiers(item);
        ReadPropertyWords(item);
    });
}

namespace {
struct TSpecifier {
    std::wstring_view Word;
    std::wstring TPropertyItem::*Text = nullptr;
    TPropertyDirective Directive = prArray;   // none
};
constexpr TSpecifier Specifiers[] = {
    {L"read", &TPropertyItem::ReadSpec},
    {L"write", &TPropertyItem::WriteSpec},
    {L"add", &TPropertyItem::ReadSpec},
    {L"remove", &TPropertyItem::WriteSpec},
    {L"index", &TPropertyItem::IndexStr, prIndex},   // those behind it are kept as words, too
    {L"stored", &TPropertyItem::StorageStr, prStored},
    {L"default", &TPropertyItem::DefaultStr},
    {L"implements"},
    {L"dispid"},
    {L"nodefault"},
    {L"readonly", nullptr, prReadOnly},
    {L"writeonly", nullptr, prWriteOnly},
};
constexpr const TSpecifier* IndexSpecifier = Specifiers + 4;

const TSpecifier* SpecifierOf(std::wstring_view text) {
    auto* found = std::ranges::find_if(Specifiers, [=](auto& specifier) { return SameText(specifier.Word, text); });
    return found == std::end(Specifiers) ? nullptr : found;
}
}

void TPascalParser::ReadSpecifiers(TPropertyItem& item) {
    while (!Is(';')) {
        if (TokenIsSymbol(L":=") || AccessorVisibilityFollows()) return ReadChromeSpecifiers(item);
        const TSpecifier* specifier = TokenKind == tkWord ? SpecifierOf(TokenText()) : nullptr;
        if (!specifier) SyntaxError();
        const TCursor from = Start;
        NextToken();
        std::wstring text = ReadSpecifierText();
        if (specifier->Directive != prArray) item.SetDirective(specifier->Directive, true);
        if (specifier->Word == L"add") item.UsesAddRemove = true;
        if (specifier->Word.ends_with(L"default")) item.DefaultSpec = text.empty() ? dsNoDefault : dsDefault;
        if (specifier > IndexSpecifier)
            AddWords(item.WordsBefore, WordsSince(from));
        else if (text.empty()) {
            text = specifier->Word;   // "read" alone is a whole accessor
        }
        if (specifier->Text) item.*specifier->Text = std::move(text);
    }
}

// Chrome has one for each accessor: "read private write". One in a line of its own begins a section.
bool TPascalParser::AccessorVisibilityFollows() {
    const TPascalWord word = Keyword();
    const bool isVisibility = word == pwPrivate || word == pwProtected || word == pwPublic || word == pwAssembly;
    return isVisibility && !BeginsLine();
}

// "property X: T := 5", "property X: T read private write": nothing else knows these, so their text is kept as it is.
void TPascalParser::ReadChromeSpecifiers(TPropertyItem& item) {
    const TCursor from = Start;
    while (!Is(';') && TokenKind != tkEnd && !IsReserved(Keyword()) && !BeginsNextField())
        NextToken();
    AddWords(item.WordsBefore, WordsSince(from));
    if (!Is(';')) SyntaxError();
}

std::wstring TPascalParser::ReadSpecifierText() {
    const TCursor from = Start;
    for (; TokenKind != tkEnd && !Is(';') && !IsReserved(Keyword()); NextToken()) {
        if (BeginsNextField() || AccessorVisibilityFollows()) break;
        const TSpecifier* next = TokenKind == tkWord && !IsMember() ? SpecifierOf(TokenText()) : nullptr;
        if (next && (next < IndexSpecifier || Start.At != from.At)) break;   // "read Index" names a member
        if (Is('[')) SkipBracketed();
    }
    return WordsSince(from);
}

void TPascalParser::ReadPropertyWords(TPropertyItem& item) {
    static constexpr std::pair<std::wstring_view, TPropertyDirective> directives[] = {
        {L"virtual", prVirtual},         {L"abstract", prAbstract}, {L"override", prOverride},
        {L"reintroduce", prReintroduce}, {L"final", prSealed},      {L"default", prDefaultArray},
        {L"notify", prNotify},           {L"implements", prArray}};
    if (!Is(';')) SyntaxError();
    for (;;) {
        while (Is(';'))
            NextToken();
        auto* found = std::ranges::find_if(directives, [&](auto& directive) { return IsWord(directive.first); });
        if (found == std::end(directives) || IsName()) {
            if (ReadLooseWord(item)) continue;
            return;
        }
        const bool isImplements = found->second == prArray;
        if (!isImplements) item.SetDirective(found->second, true);
        NextToken();
        const TCursor from = Start;
        while (!Is(';') && TokenKind != tkEnd && !IsReserved(Keyword()))
            NextToken();
        if (found->second == prNotify) item.NotifyStr = WordsSince(from);
        if (isImplements) item.ImplementsStr = WordsSince(from);
    }
}

void TPascalParser::ReadEvent(const TStart& start, bool isStatic) {
    auto& item = Make<TEventItem>(*CurrentItem, start);
    item.Visibility = Scope().Visibility;
    item.SetStatic(isStatic);
    ReadRest(item, [&] {
        item.Name = ReadIdentifier();
        if (!NextIsSymbol(L":")) SyntaxError();
        item.SetDataName(NextMemberType());
        if (IsWord(L"delegate"))
            item.WriteSpec = item.ReadSpec = ReadDottedName();
        else if (IsWord(L"add")) {
            item.UsesAddRemove = true;
            item.ReadSpec = ReadDottedName();
            if (!IsWord(L"remove")) SyntaxError();
            item.WriteSpec = ReadDottedName();
        }
        ReadPropertyWords(item);
    });
}
