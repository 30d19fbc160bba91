#pragma once
#include "sourcemodel/parsers/MissingEnd.h"
#include "sourcemodel/parsers/ModuleParser.h"
#include "sourcemodel/parsers/PascalWords.h"
#include "sourcemodel/tokens/GenericParams.h"

// Reads the declarations of an Object Pascal text, written for Chrome or Delphi, and passes over statements.
//
// One loop takes the text declaration by declaration; what is open around the current one stands in Scopes. So a word
// that can only begin something new ends whatever the user has not finished yet.
// A word that only one of the dialects reserves counts where no name can stand.
class TPascalParser final : TModuleParser<TPascalTokenizerHelper> {
public:
    TPascalParser(TModuleExplorer& explorer, const std::wstring& text) : TModuleParser(explorer, text) {}

    // false: the "end" of a type is missing
    bool ReadModule(bool fragment, bool implementationOnly, std::optional<TMissingEnd> missingEnd = {});
    void ReadLocals(TProcItem& routine);   // its variables, constants and routines, up to its "begin"

private:
    enum TPart : uint8_t { paModule, paMembers, paLocals, paStatements };
    struct TScope {
        TCodeItem* Item;   // a type, a routine, or the module
        TPart Part;        // what is being read of it
        TCodeSectionKind Section = cskVar;
        TVisibility Visibility = scDefault;   // of new members
        int Blocks = 0;                       // open in its statements
        bool IsStray = false;                 // statements in the middle of a type
        int LeastIndent = 0;                  // of a "type" that belongs to this type
        TCursor LastEnd = {};                 // in its statements
        int Conditionals = 0;                 // open where it begins, and ever since
        bool InOtherBranch = false;           // than the one in which it begins
        bool IsOtherBody = false;             // of a routine that has one in another branch
    };
    struct TStart {   // of a declaration
        TCursor At;
        int PrologLine;
        int Conditionals;   // open there
    };
    struct TTypeHead {
        TStart Start;
        TQualifierPart Name;
        TVisibility Visibility = scDefault;
        std::vector<TClassDirective> Directives = {};
        bool IsConditional = false;   // compiler directives stand in it
    };

    // The text
    void ReadHeader();
    void ReadNext();
    void ReadDeclaration();
    bool ReadSection(const TStart& start, TPascalWord word);   // these two read what only some parts hold
    bool ReadMember(const TStart& start, TPascalWord word);
    void PassStatements();
    void NextInStatement();   // passes over operators
    void PassDeclaration();   // what can't be read, up to where the next one may begin
    void PassRecord();        // a type that gives no item, from "record" on
    void PassAttribute();
    void PassConditions();   // from "require" on
    void EndModule(bool implementationOnly);

    // Scopes
    TScope& Scope() { return Scopes.back(); }
    bool IsIn(TPart part) { return Scope().Part == part; }
    bool HasFields() { return IsIn(paMembers) || (IsIn(paLocals) && WithVariables); }
    void Open(TCodeItem& item, TPart part);
    void OpenRoutine(TCodeItem& routine, TPart part, int conditionals);   // so many are around its heading
    void Close();
    void CloseAll();   // whatever lacks its "end"
    void CloseUnfinished();
    void MoveOutRoutines(TCodeItem& routine);
    void SetItemEnd(TCodeItem& item, int line, int pos, int bodyPos);
    static void SetItemEnd(TCodeItem& item, const TCursor& end);
    void FollowRoutine(TPascalWord word);   // the next word behind or in one
    bool BeginsNextBody();                  // of the routine above, which has one in another conditional
    bool IsBelowDirective() const { return CodeEnd.At < Before.At; }
    void FollowDirective();
    void FollowBranch();   // of a conditional
    void BeginBelow(TProcItem& routine) {
        Above = &routine;
        AboveGoesOn = false;
    }
    void ReadBegin();
    bool BeginsOtherBody() const { return Branched.InOtherBranch; }
    bool EndsModule() const;   // the "end" before Here
    void ReadEnd();
    void PassNotes();       // from the "." behind "end"
    int LastLine() const;   // read so far, from 0

    // Sections
    void ReadModuleSection(const TStart& start, TModuleSectionKind section);
    void ReadUses(const TStart& start);
    TUsesClause::TUnit ReadUnit();
    void ReadVisibility(const TStart& start);
    void OpenSection(const TStart& start, TCodeSectionKind section);   // whose keyword is the current token
    void AddSection(const TStart& start, TCodeSectionKind section);
    void NoteContent(TCodeItem& section);   // from the first token behind its words
    void ReadInvariants(const TStart& start);
    void CheckProlog(const TStart& start);   // it belongs to no member

    // Types
    void ReadType(const TStart& start);
    void ReadTypeAfterName(TTypeHead head);
    void PassType();
    void ReadClass(const TTypeHead& head, TClassKind kind);
    static int LeastIndent(const TCursor& start);
    void ReadClassHeading(TClassItem& item);
    void PassConstraints();   // from "where" to the ";"
    void ReadAncestors(TClassItem& item);
    void ReadDelegate(const TTypeHead& head, TMethodKind kind);
    void ReadVariantPart(const TStart& start);
    TCodeItem& TypeOwner();   // closes what can't hold a type

    // Members
    void ReadClassMember(const TStart& start);
    void ReadField(const TStart& start);
    void ReadFieldAfterNames(TFieldItem& item);
    std::wstring ReadFieldText(bool isType);
    std::wstring NextMemberType();
    bool PassTypePrefix();
    void ReadProperty(const TStart& start, bool isStatic);
    void ReadSpecifiers(TPropertyItem& item);
    bool AccessorVisibilityFollows();
    void ReadChromeSpecifiers(TPropertyItem& item);
    std::wstring ReadSpecifierText();
    void ReadEvent(const TStart& start, bool isStatic);
    void ReadPropertyWords(TPropertyItem& item);

    // Routines
    void ReadRoutine(const TStart& start, bool ofClass);
    std::vector<TQualifierPart> ReadRoutineName(TMethodKind kind);
    void ReadResolution(const TStart& start, TMethodKind kind, const std::vector<TQualifierPart>& name);
    void ReadMethod(const TStart& start, bool ofClass, TMethodKind kind, const TQualifierPart& name);
    void ReadMethodImpl(const TStart& start, bool ofClass, TMethodKind kind, std::vector<TQualifierPart> name);
    void ReadProcedure(const TStart& start, TMethodKind kind, const TQualifierPart& name,
                       std::wstring_view wordsBefore = {});
    void ReadExtension(const TStart& start);
    void ReadParameters(std::wstring& parameters);
    void ReadHeading(TProcItem& item, TMethodDirectives illegal, const wchar_t* message);
    bool PassConditionalWords(TProcItem& item);   // behind its heading
    bool ReadRoutineWord(TProcItem& item, TMethodDirectives illegal, const wchar_t* message);
    bool ReadLooseWord(TCodeItem& item);   // "stdcall;" and the like behind other declarations
    bool ExtensionFollows();
    bool HeadingFollows();   // the current word begins a routine in the middle of statements

    // Words
    TPascalWord Keyword();   // the current token, unless it is a name here
    bool IsName();           // by what follows it
    bool BeginsField() { return TokenAhead() == L":" || TokenAhead() == L","; }
    bool BeginsLine() const { return Start.Line > Before.Line; }
    bool BeginsNextField() { return TokenKind == tkWord && BeginsLine() && HasFields() && BeginsField(); }
    bool BeginsNextType() { return TokenKind == tkWord && BeginsLine() && TypeFollows(); }
    bool TypeFollows();                                                   // behind a name: "= class" and the like
    bool BeginsNext() { return BeginsNextField() || BeginsNextType(); }   // below something unfinished
    bool BeginsMember();              // with a word that stands in no record that is the type of a field
    bool IsHintWord();                // "deprecated" behind a type or value
    bool IsRoutineWord();             // "overload" and the like
    std::wstring_view TokenAhead();   // the one behind the current token
    bool IsIdentifierAhead();
    std::wstring_view LineBefore() const { return {Before.LineStart, size_t(Before.At - Before.LineStart)}; }
    // No keyword, whatever it is. Behind "Foo." in the line above the user still has to write one
    bool IsMember() const { return !BeginsLine() && (LineBefore().ends_with(L'.') || LineBefore().ends_with(L'@')); }
    bool IsWord(std::wstring_view word) const { return TokenKind == tkWord && SameText(TokenText(), word); }
    bool InType();             // the current token belongs to a type
    bool NamesNextRoutine();   // "procedure Foo" in the line below a type that is still to be written
    bool TypeArgumentsFollow();
    bool TypeParamsFollow();     // rather than a comparison
    TQualifierPart ReadPart();   // of a name: TDict<K, V>
    std::wstring WordsSince(const TCursor& from);
    void CheckIdentifier() override;
    void CheckListIdentifier(wchar_t open) override;
    bool IsNextField();
    bool ListEnds();
    void CheckBracketedIdentifier() override { CheckListIdentifier('['); }

    // Items
    TStart StartHere() const { return {Start, PrologLine(), Conditionals}; }
    template <class T, class... A> T& Make(TCodeItem& parent, const TStart& start, A&&... arguments);
    void SetEnd(TCodeItem& item) { item.SetEndAt(Before.Line - 1, Before.Column() - 1); }   // behind the last token
    template <class F> void ReadRest(TCodeItem& item, F read);                              // marks it when that fails

    void Directive() override;
    std::wstring RegionName(std::wstring_view text) override;
    bool IsHeadline(std::wstring_view comment) override;
    bool IsConditional() const;   // the current token is a directive like $IFDEF
    void CountConditional(std::wstring_view directive);
    static bool OpensConditional(std::wstring_view directive);
    static bool ClosesConditional(std::wstring_view directive);
    std::wstring_view DirectiveText() const;   // without its brackets and "$"

    // What an item can have only once: its ancestors, the type of its result. Directives are passed over there, and of a
    // conditional the first branch counts that says anything. Nobody can rewrite such an item, or such a heading of a class.
    class TOneBranch {
    public:
        TOneBranch(TPascalParser& parser, TCodeItem& item);
        ~TOneBranch();
        void Directive(std::wstring_view text);   // the current token is it
        const TCursor& End() const;               // of what was read, with the branches around it

    private:
        TPascalParser& Parser;
        TCodeItem& Item;
        TOneBranch* const Outer;
        const TTokenKinds SkipKinds;
        const wchar_t* First = nullptr;    // directive
        const wchar_t* Branch = nullptr;   // behind the last token before the conditional
        TCursor Closed{};                  // behind the last conditional that said anything
    };
    TOneBranch* OneBranch = nullptr;
    void PassOtherBranches();                           // from $ELSE to $ENDIF
    void PassOtherEnds(TCodeItem& item, int outside);   // from its first ";" on; so many conditionals are around it

    bool InUses = false, DirectiveSeen = false;
    int LayoutLine = -1;                // of the last attribute that fixes the layout of a type, from 0
    int Conditionals = 0;               // open in this section of the module
    bool LacksEnd = false;              // a type
    const wchar_t* NextEnd = nullptr;   // behind the "end." that was found last
    bool WithVariables = false;         // also those of routines
    TProcItem* Above = nullptr;         // the routine of the module that has ended last, up to the next declaration
    bool AboveGoesOn = false;           // code follows it that is no declaration
    TCursor CodeEnd = {};               // before the current declaration and the directives above it
    bool BehindDirective = false;
    TProcItem* Unsure = nullptr;   // a routine of a text without sections: whether it has a body, its "begin" tells
    std::vector<TScope> Scopes;
    TScope Branched{};   // the last routine, when only its body stands in this conditional: each branch may have one
};

template <class T> void AddWords(T& text, std::wstring_view words, const wchar_t* separator = L" ") {
    if (!text.empty()) text += separator;
    text += words;
}

template <class T, class... A> T& TPascalParser::Make(TCodeItem& parent, const TStart& start, A&&... arguments) {
    T& item = parent.Add<T>(std::forward<A>(arguments)...);
    item.LineNr = start.At.Line - 1;
    item.SetStartPos(start.At.Column());
    item.PrologLine = start.PrologLine;
    return item;
}

template <class F> void TPascalParser::ReadRest(TCodeItem& item, F read) {
    try {
        read();
    } catch (const ETokenError&) {
        item.BadFormat = true;
        PassDeclaration();
    }
    SetEnd(item);
}
