#include "sourcemodel/parsers/CSharpDeclarationReader.h"
#include "sourcemodel/tokens/CodeText.h"

static constexpr TCSharpKeyword Keywords[] = {
    {L"abstract", kwModifier, mdAbstract},
    {L"class", kwClass},
    {L"const", kwConst},
    {L"delegate", kwDelegate},
    {L"enum", kwEnum},
    {L"event", kwEvent},
    {L"extern", kwModifier, mdExtern},
    {L"interface", kwInterface},
    {L"internal", kwModifier, mdInternal},
    {L"namespace", kwNamespace},
    {L"new", kwModifier, mdNew},
    {L"operator", kwOperator},
    {L"override", kwModifier, mdOverride},
    {L"private", kwModifier, mdPrivate},
    {L"protected", kwModifier, mdProtected},
    {L"public", kwModifier, mdPublic},
    {L"readonly", kwModifier, mdReadOnly},
    {L"sealed", kwModifier, mdSealed},
    {L"static", kwModifier, mdStatic},
    {L"struct", kwStruct},
    {L"unsafe", kwModifier, mdUnsafe},
    {L"using", kwUsing},
    {L"virtual", kwModifier, mdVirtual},
    {L"volatile", kwModifier, mdVolatile},
};
static_assert(std::ranges::is_sorted(Keywords, {}, &TCSharpKeyword::Word));
static_assert(std::ranges::count(Keywords, kwModifier, &TCSharpKeyword::Kind) ==
              ModifierCount - 1);   // "async" is no keyword

// Where the keywords with each first letter begin.
static constexpr auto FirstKeywords = [] {
    std::array<uint8_t, 27> first{};
    for (auto& keyword : Keywords)
        first[keyword.Word[0] - 'a' + 1]++;
    for (int i = 1; i < 27; i++)
        first[i] += first[i - 1];
    return first;
}();

const TCSharpKeyword* TCSharpDeclarationReader::Keyword() const {
    unsigned letter = unsigned(*Start.At) - 'a';
    if (TokenKind != tkWord || letter >= 26) return nullptr;
    for (int i = FirstKeywords[letter]; i < FirstKeywords[letter + 1]; i++)
        if (Keywords[i].Word == TokenText()) return &Keywords[i];
    return nullptr;
}

// Of a conditional all branches are read, so that no declaration is missed, unless it begins or its first branch ends in
// the midst of one, or a scope was opened: then the other branches only say the same in another way.
void TCSharpDeclarationReader::Directive() {
    std::wstring text = Trim(TokenText().substr(1));
    if (RegionDirective(text)) return;
    if (TClassItem* item = CurrentClass(); item && BetweenDeclarations) item->SetWarning(cwDirective, true);
    if (text.starts_with(L"if")) Conditions.push_back(BetweenDeclarations ? Depth : -1);
    if (Conditions.empty()) return;
    if (text.starts_with(L"endif")) Conditions.pop_back();
    if (text.starts_with(L"el") && (!BetweenDeclarations || Depth != Conditions.back())) SkipBranches();
}

void TCSharpDeclarationReader::SkipBranches() {
    Conditions.pop_back();
    for (int open = 1; open && TakeLineBreak();) {
        TakeAll(chBlank);
        if (!Take('#')) continue;
        TakeAll(chBlank);
        const TCursor from = Here;
        TakeAll(chLetter);
        auto word = TextBetween(from, Here);
        if (word == L"if") open++;
        if (word == L"endif") open--;
    }
    TakeLine(tkDirective);
}

void TCSharpDeclarationReader::CheckIdentifier() {
    if (Keyword()) SyntaxError();
}

void TCSharpDeclarationReader::CheckListIdentifier(wchar_t open) {
    if (auto* keyword = Keyword(); keyword && !(open == '(' && keyword->Modifier == mdNew)) SyntaxError();
}

void TCSharpDeclarationReader::CheckBracketedIdentifier() {
    if (auto* keyword = Keyword(); keyword && keyword->Kind != kwEvent && keyword->Modifier != mdNew) SyntaxError();
}

// "void" begins statements, too, but none that stand as far to the left as the member whose body is read.
bool TCSharpDeclarationReader::BeginsMethod() const {
    if (!CurrentBody || !IsWord(L"void") || Start.Column() > CurrentBody->ItemStartPos || !Start.FirstOnLine())
        return false;
    const wchar_t before = Before.At[-1];
    return before == '{' || before == '}' || before == ';';
}

bool TCSharpDeclarationReader::BeginsDeclaration() const {
    if (BeginsMethod()) return true;
    auto* keyword = Keyword();
    if (!keyword || keyword->Kind == kwUsing || keyword->Kind == kwConst || keyword->Kind == kwDelegate) return false;
    return keyword->Modifier != mdNew && keyword->Modifier != mdUnsafe;
}

// Only brackets of one kind are counted, as most texts are read while somebody types in them. An invalid token, a string
// that has only been begun, ends with its line and is passed over too: what follows are still statements.
void TCSharpDeclarationReader::SkipCode(wchar_t open, wchar_t close) {
    LastBrace = {};
    for (int depth = 1; depth;) {
        NextToken();
        if (Is(open))
            depth++;
        else if (Is(close)) {
            depth--;
            LastBrace = Start;
        } else if (TokenKind == tkWord)
            CheckCodeWord();
        else if (TokenKind == tkEnd)
            SyntaxError();
    }
}

// Reads on only if these are type arguments: "a < b" is none. Long ones are none either, or nonsense would take forever.
void TCSharpDeclarationReader::TryTypeArguments() {
    const TTokenPlace before = *this;
    int depth = 0;
    for (int count = 0; count < 100; count++, TLWBaseTokenizer::NextToken()) {
        if (Is('<'))
            depth++;
        else if (Is('>'))
            depth--;
        else if (TokenIsSymbol(L">>"))
            depth -= 2;
        else if (TokenKind != tkWord && !IsAny(L",.?*[]") && !TokenIsSymbol(L"::"))
            break;
        if (depth <= 0) return;
    }
    GoBack(before);
}

std::wstring TCSharpDeclarationReader::ReadInitializer(bool ofEnumValue) {
    const TCursor from = Here;
    for (int depth = 0;;) {
        bool afterWord = TokenKind == tkWord;
        NextToken();
        if (TokenKind == tkWord)
            CheckCodeWord();
        else if (TokenKind == tkEnd || TokenKind == tkInvalid)
            SyntaxError();
        else if (TokenKind != tkSymbol)
            continue;
        else if (!depth && (Is(',') || Is(';') || (ofEnumValue && Is('}'))))
            break;
        else if (IsAny(L"(["))
            depth++;
        else if (depth && IsAny(L")]"))
            depth--;
        else if (IsAny(L")]};"))
            SyntaxError();
        else if (Is('{'))
            SkipCode('{', '}');
        else if (afterWord && Is('<'))
            TryTypeArguments();
    }
    return OneLine(TextBetween(from, Before), lanCSharp);
}

std::wstring TCSharpDeclarationReader::ReadParameters(wchar_t open, wchar_t close) {
    Expect(open);
    SkipBalanced(open, close);
    std::wstring text = TextInside();
    NextToken();
    return text;
}

std::wstring TCSharpDeclarationReader::ReadConstraints() {
    std::wstring clauses;
    while (IsWord(L"where")) {
        if (Version < 2) SyntaxError();
        clauses += (clauses.empty() ? L"where " : L"\r\nwhere ") + std::wstring(ReadIdentifier());
        if (!NextIsSymbol(L":")) SyntaxError();
        std::wstring_view separator = L": ";
        do {
            clauses += separator;
            clauses += ReadConstraint();
            separator = L", ";
        } while (Is(','));
    }
    return clauses;
}

std::wstring TCSharpDeclarationReader::ReadConstraint() {
    if (!NextIsIdent()) SyntaxError();
    auto* keyword = Keyword();
    if (!keyword) return ReadTypeName();
    std::wstring text(keyword->Word);
    if (keyword->Modifier == mdNew) {
        if (!NextIsSymbol(L"(") || !NextIsSymbol(L")")) SyntaxError();
        text += L"()";
    } else if (keyword->Kind != kwClass && keyword->Kind != kwStruct)
        SyntaxError();
    NextToken();
    return text;
}
