#include "sourcemodel/parsers/PascalParser.h"
#include "sourcemodel/tokens/CodeText.h"

void TPascalParser::ReadModuleSection(const TStart& start, TModuleSectionKind section) {
    CloseAll();
    Unsure = nullptr;   // a section is no part of it
    Conditionals = 0;
    if (section == msInterface && Module.IntfLineNr < 0) Module.IntfLineNr = start.At.Line - 1;
    if (section == msImplementation && Module.ImplLineNr < 0) Module.ImplLineNr = start.At.Line - 1;
    if (Module.ModuleType == mtUnknown) Module.ModuleType = mtUnit;
    auto& item = Make<TModuleSectionItem>(Module, start, section);
    NextToken();
    SetEnd(item);
    if (section >= msInitialization) Open(Module, paStatements);
}

void TPascalParser::ReadUses(const TStart& start) {
    CloseAll();
    auto& clause = Make<TUsesClause>(Module, start);
    clause.SetIsPublic(Module.ModuleType != mtUnit || Module.ImplLineNr < 0);
    const TTokenKinds skipped = SkipKinds;
    SkipKinds = SkipKinds + tkDirective;
    InUses = true;
    DirectiveSeen = false;
    const TCursor from = Here;
    NextToken();
    try {
        do
            clause.Units.push_back(ReadUnit());
        // Also in two branches of a conditional
        while ((Is(',') && NextToken()) || (TokenKind == tkWord && DirectiveSeen));
        if (!Is(';')) SyntaxError();
    } catch (const ETokenError&) {
        clause.BadFormat = true;
    }
    clause.UsesList = WordsSince(from);
    clause.HasDirective = DirectiveSeen;
    InUses = false;
    SkipKinds = skipped;
    PassDeclaration();
    SetEnd(clause);
}

TUsesClause::TUnit TPascalParser::ReadUnit() {
    if (TokenKind != tkWord) SyntaxError();
    CheckIdentifier();
    TUsesClause::TUnit unit{std::wstring(TokenText()), {}};
    for (NextToken(); Is('.'); NextToken()) {
        if (NextToken() != tkWord && !Is('*')) SyntaxError();
        unit.Name += L'.';
        unit.Name += TokenText();
    }
    if (IsWord(L"in") && NextToken() == tkString) {
        const std::wstring_view path = TokenText();
        unit.Path = path.substr(1, path.size() - 2);
        NextToken();
    }
    return unit;
}

void TPascalParser::CheckProlog(const TStart& start) {
    if (start.PrologLine >= 0) NoteIrregularMetaData(start.PrologLine + 1);
}

void TPascalParser::ReadVisibility(const TStart& start) {
    TPascalWord word = PascalWordOf(TokenText());
    NextToken();
    if ((word == pwPrivate || word == pwPublic) && Keyword() == pwInvariants) return ReadInvariants(start);
    CheckProlog(start);
    auto& item = Make<TVisibilityItem>(*CurrentItem, start);
    ReadRest(item, [&] {
        const bool strict = word == pwStrict;
        if (strict) {
            word = PascalWordOf(TokenText());
            if (word != pwPrivate && word != pwProtected) SyntaxError();
            NextToken();
        }
        const bool isDelphi = Module.GetLanguage().IsDelphi();
        switch (word) {
        case pwPrivate: item.Visibility = strict && isDelphi ? scPrivate : scStrictPrivate; break;
        case pwProtected: item.Visibility = strict && isDelphi ? scProtected : scStrictProtected; break;
        case pwPublished: item.Visibility = isDelphi ? scPublished : scPublic; break;
        default: item.Visibility = scPublic;
        }
        const bool isForeign = isDelphi ? word == pwAssembly : strict || word == pwPublished;
        if (isForeign) item.Name = WordsSince(start.At);   // the language has no such word
        if (word != pwAssembly) return;
        const bool both = IsWord(L"and");
        item.Visibility = scPrivate;
        if (!both && !IsWord(L"or")) return;
        if (!NextIsIdent() || PascalWordOf(TokenText()) != pwProtected) SyntaxError();
        NextToken();
        item.Visibility = both ? scPublished : scProtected;
    });
    NoteContent(item);
    Scope().Visibility = item.Visibility;
    Scope().Section = cskVar;
}

void TPascalParser::OpenSection(const TStart& start, TCodeSectionKind section) {
    AddSection(start, section);
    NextToken();
    SetEnd(*CurrentItem->GetLastChild());
    NoteContent(*CurrentItem->GetLastChild());
}

void TPascalParser::NoteContent(TCodeItem& section) {
    const bool isName = TokenKind == tkWord && Keyword() == pwNone;
    static_cast<TSectionItem&>(section).HoldsMore = isName || TokenKind == tkDirective || Is('[');
}

void TPascalParser::AddSection(const TStart& start, TCodeSectionKind section) {
    CheckProlog(start);
    auto& item = Make<TCodeSectionItem>(*CurrentItem, start, section);
    item.Visibility = Scope().Visibility;
    Scope().Section = section;
    SetEnd(item);
}

// Conditions that hold for all objects: a section of its own, behind those of members.
void TPascalParser::ReadInvariants(const TStart& start) {
    auto& item = Make<TVisibilityItem>(*CurrentItem, start);
    item.Visibility = scAutomated;
    NextToken();
    item.Name = WordsSince(start.At);
    SetEnd(item);
    while (TokenKind != tkEnd && Keyword() == pwNone)
        NextToken();
}
