#include "sourcemodel/parsers/CSharpEditInfo.h"
#include "sourcemodel/parsers/CSharpParser.h"

namespace {
class TCSharpEditInfoExtractor : TCSharpDeclarationReader {
public:
    TCSharpEditInfoExtractor(TModuleExplorer& explorer, const std::wstring& text, int firstLine)
        : TCSharpDeclarationReader(explorer, text), FirstLine(firstLine) {
        SkipKinds = {tkComment};   // a declaration with a directive in it is not one that can be replaced
    }
    void Extract(const TCodeItem& item);
    TCSharpEditInfo Info;

private:
    void Using();
    void NameSpace();
    void Enum();
    void EnumValue();
    void Class(const TClassItem& item);
    void Delegate();
    void Field(const TFieldItem& item);
    void Event();
    void Property();
    void Method(const TMethodItem& item);
    void ConstructorInitializer();

    void Word(std::wstring_view word) {   // the current token must be it
        if (!IsWord(word)) SyntaxError();
        NextToken();
    }
    void Modifiers();
    void Type() {
        CheckName();
        ReadType();
    }
    void CheckName() {
        if (TokenKind != tkWord) SyntaxError();
        CheckIdentifier();
    }
    void TypeParams() {
        if (!Is('<')) return;
        ReadGenericParams();
        NextToken();
    }

    TTextPos Pos(const TCursor& at) const { return {FirstLine + at.Line - 1, at.Column() - 1}; }
    TTextRange Since(const TCursor& from) const { return {Pos(from), Pos(Before)}; }   // up to the current token
    void EndDeclaration() { Info.Declaration = Since(First); }
    void EndDeclaration(std::wstring_view closers) {   // behind the current token, which must be one of these
        if (!IsAny(closers)) SyntaxError();
        Info.Declaration = {Pos(First), Pos(Here)};
    }
    template <class F> void Name(F read) {
        const TCursor from = Start;
        read();
        Info.Name = Since(from);
    }

    const int FirstLine;
    TCursor First;
};

void TCSharpEditInfoExtractor::Extract(const TCodeItem& item) {
    const int line = item.LineNr - FirstLine + 1;
    GotoLine(line, item.ItemStartPos);
    NextToken();
    First = Start;
    if (First.Line != line || First.Column() != item.ItemStartPos) SyntaxError();   // the text has changed
    switch (item.Kind) {
    case ckUses: return Using();
    case ckNameSpace: return NameSpace();
    case ckEnum: return Enum();
    case ckEnumValue: return EnumValue();
    case ckClass:
    case ckInterface:
    case ckRecord: return Class(static_cast<const TClassItem&>(item));
    case ckDelegate: return Delegate();
    case ckField: return Field(static_cast<const TFieldItem&>(item));
    case ckEvent: return Event();
    case ckProperty: return Property();
    case ckMethod: return Method(static_cast<const TMethodItem&>(item));
    default: return;
    }
}

void TCSharpEditInfoExtractor::Modifiers() {
    const TCursor from = Start;
    for (; TokenKind == tkWord; NextToken()) {
        auto* keyword = Keyword();
        bool modifier = (keyword && keyword->Kind == kwModifier) || (Version >= 5 && IsWord(L"async"));
        if (!modifier) break;
    }
    if (Start.At != from.At) Info.Modifiers = Since(from);
    if (IsWord(L"fixed")) NextToken();
}

void TCSharpEditInfoExtractor::Using() {
    Word(L"using");
    CheckName();
    ReadQualifiedName();
    if (Is('=')) NextTypeName();
    EndDeclaration(L";");
}

void TCSharpEditInfoExtractor::NameSpace() {
    Word(L"namespace");
    CheckName();
    Name([&] { ReadQualifiedName(); });
    EndDeclaration();
    Expect('{');
}

void TCSharpEditInfoExtractor::Enum() {
    Modifiers();
    Word(L"enum");
    CheckName();
    Name([&] { NextToken(); });
    if (Is(':')) NextTypeName();
    EndDeclaration();
    Expect('{');
}

void TCSharpEditInfoExtractor::EnumValue() {
    CheckName();
    Name([&] { NextToken(); });
    if (Is('=')) ReadInitializer(true);
    EndDeclaration();
    if (!IsAny(L",}")) SyntaxError();
}

void TCSharpEditInfoExtractor::Class(const TClassItem& item) {
    Modifiers();
    if (IsWord(L"partial")) NextToken();
    Word(ClassKindToText(item.ClassKind(), lanCSharp));
    CheckName();
    Name([&] {
        NextToken();
        TypeParams();
    });
    if (Is(':')) do
            NextTypeName();
        while (Is(','));
    EndDeclaration();
    ReadConstraints();
    Expect('{');
}

void TCSharpEditInfoExtractor::Delegate() {
    Modifiers();
    Word(L"delegate");
    Type();
    CheckName();
    Name([&] {
        ReadQualifiedName();
        TypeParams();
    });
    ReadParameters('(', ')');
    Info.Head = Since(First);
    ReadConstraints();
    EndDeclaration(L";");
}

void TCSharpEditInfoExtractor::Field(const TFieldItem& item) {
    Modifiers();
    if (item.FieldKind == fkConst) Word(L"const");
    Type();
    CheckName();
    Name([&] { NextToken(); });
    if (Is('[')) ReadParameters('[', ']');
    if (Is('=')) ReadInitializer();
    EndDeclaration(L",;");
}

void TCSharpEditInfoExtractor::Event() {
    Modifiers();
    Word(L"event");
    Type();
    CheckName();
    Name([&] { ReadTypeName(); });
    if (Is('=')) ReadInitializer();
    if (Is('{'))
        EndDeclaration();
    else
        EndDeclaration(L",;");
}

void TCSharpEditInfoExtractor::Property() {
    Modifiers();
    Type();
    CheckName();
    Name([&] { ReadTypeName(); });
    if (Is('[')) ReadParameters('[', ']');
    EndDeclaration();
    Expect('{');
}

void TCSharpEditInfoExtractor::Method(const TMethodItem& item) {
    Modifiers();
    if (item.MethodKind == mkDestructor) {
        Expect('~');
        NextToken();
    } else if (item.MethodKind != mkConstructor) {
        if (item.HasDirective(pdPartial)) Word(L"partial");
        Type();
    }
    if (item.MethodKind == mkOperator)
        Word(L"operator");
    else
        CheckName();
    Name([&] {
        if (item.MethodKind == mkMethod)
            ReadTypeName();
        else if (item.MethodKind == mkOperator && TokenKind == tkWord)
            ReadType();
        else
            NextToken();
    });
    Info.Head = Since(First);
    ReadParameters('(', ')');
    EndDeclaration();
    ReadConstraints();
    if (item.MethodKind == mkConstructor && Is(':')) ConstructorInitializer();
    if (!IsAny(L";{")) SyntaxError();
}

void TCSharpEditInfoExtractor::ConstructorInitializer() {
    const TCursor from = Start;
    NextToken();
    if (!IsWord(L"base") && !IsWord(L"this")) SyntaxError();
    if (!NextIsSymbol(L"(")) SyntaxError();
    SkipCode('(', ')');
    NextToken();
    Info.Initializer = Since(from);
}
}

bool ExtractCSharpEditInfo(TCSharpEditInfo& info, const TCodeItem& item, const std::wstring& text, int firstLine) {
    info = {};
    if (item.LineNr < firstLine || item.BadFormat) return false;
    TCSharpModuleExplorer explorer;
    TCSharpEditInfoExtractor extractor(explorer, text, firstLine);
    try {
        extractor.Extract(item);
    } catch (ETokenError&) {
        return false;
    }
    info = extractor.Info;
    return true;
}
