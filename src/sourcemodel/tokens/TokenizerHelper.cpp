#include "sourcemodel/tokens/TokenizerHelper.h"
#include "sourcemodel/tokens/CodeText.h"
#include "sourcemodel/tokens/GenericParams.h"

template <class T> void TTokenizerHelper<T>::SyntaxError(std::wstring_view) { throw EAbort(); }

template <class T> std::wstring TTokenizerHelper<T>::CompressText(std::wstring_view code) {
    return OneLine(code, T::Language);
}

template <class T> std::wstring TTokenizerHelper<T>::NameSince(const TCursor& from) const {
    return TidyName(TextBetween(from, this->Before), T::Language);
}

template <class T> std::wstring_view TTokenizerHelper<T>::ReadIdentifier() {
    if (this->NextToken() != tkWord) SyntaxError();
    CheckIdentifier();
    return this->TokenText();
}

template <class T> int TTokenizerHelper<T>::SkipBalanced(wchar_t open, wchar_t close, TListKind kind) {
    struct TRestore {   // comments and directives count here
        TTokenKinds& Kinds;
        TTokenKinds Before = Kinds;
        ~TRestore() { Kinds = Before; }
    } skipKinds{this->SkipKinds};
    this->SkipKinds = this->SkipKinds - TTokenKinds{tkComment, tkDirective};
    const TCursor from = this->Here;
    int count = 1;
    for (int depth = 1; depth;) {
        this->NextToken();
        CheckListToken(open, kind);
        if (this->TokenKind != tkSymbol) continue;
        wchar_t symbol = *this->Start.At;
        if (symbol == '>' && close == '>') this->Here.At = this->Start.At + 1;   // ">>" closes two, ">=" one
        if (symbol == ',' && depth == 1)
            count++;
        else if (symbol == open)
            depth++;
        else if (symbol == close)
            depth--;
        else if (symbol == '[')
            SkipBracketed();
    }
    Inside = TextBetween(from, this->Start);
    return count;
}

template <class T> void TTokenizerHelper<T>::CheckListToken(wchar_t open, TListKind kind) {
    const bool isComment = this->TokenKind == tkComment || this->TokenKind == tkDirective;
    if (isComment && kind != lkParams) return;
    switch (this->TokenKind) {
    case tkWord: return CheckListIdentifier(open);
    case tkComment:
        if (this->TokenText().starts_with(L"//"))
            Warning(L"// style comment in parameter list can cause import problems");
        return;
    case tkDirective: return Warning(L"Directive in parameter list can cause import problems");
    case tkSymbol:
        if (T::Language != lanCSharp) return;
        if (this->IsAny(L";{}") || (this->Is(':') && open != '(')) SyntaxError();
        return;
    case tkEnd:
    case tkInvalid: SyntaxError();
    default: return;
    }
}

template <class T> void TTokenizerHelper<T>::SkipBracketed() {
    for (int depth = 1, parentheses = 0; depth;) {
        this->NextToken();
        if (this->TokenKind == tkWord)
            CheckBracketedIdentifier();
        else if (this->TokenKind == tkEnd || this->TokenKind == tkInvalid)
            SyntaxError();
        else if (this->TokenKind == tkSymbol) {
            if (this->Is('(')) parentheses++;
            if (this->Is(')')) parentheses--;
            if (this->Is('[')) depth++;
            if (this->Is(']')) depth--;
            const bool brace = this->Is('{') || this->Is('}');
            if (T::Language == lanCSharp && (this->Is(';') || (brace && !parentheses))) SyntaxError();
        }
    }
}

template class TTokenizerHelper<TCSharpTokenizer>;
template class TTokenizerHelper<TPascalTokenizer>;

std::wstring TCSharpTokenizerHelper::ReadQualifiedName() {
    const TCursor from = Start;
    for (NextToken(); AtSeparator(); NextToken())
        ReadIdentifier();
    return NameSince(from);
}

void TCSharpTokenizerHelper::SkipTypeArguments() {
    if (Version < 2 || !Is('<')) return;
    SkipBalanced('<', '>');
    NextToken();
}

std::wstring TCSharpTokenizerHelper::ReadTypeName() {
    const TCursor from = Start;
    for (;; ReadIdentifier()) {
        NextToken();
        SkipTypeArguments();
        if (!AtSeparator()) return NameSince(from);
    }
}

std::wstring TCSharpTokenizerHelper::ReadMemberName(std::wstring& qualifier) {
    ReadIdentifier();
    const TCursor from = Start;
    TCursor name = from;
    for (qualifier.clear();; name = Start) {
        NextToken();
        SkipTypeArguments();
        if (!AtSeparator()) return NameSince(name);
        qualifier = NameSince(from);
        ReadIdentifier();
    }
}

std::wstring TCSharpTokenizerHelper::ReadType() {
    const TCursor from = Start;
    ReadTypeName();
    if (Is('?')) NextToken();
    while (Is('*'))
        NextToken();
    for (; Is('['); NextToken())
        SkipBracketed();
    return NameSince(from);
}

TCSharpTokenizerHelper::TTypeParams TCSharpTokenizerHelper::ReadGenericParams() {
    TTypeParams params{L"<"};
    for (;; params.Text += L',') {
        for (NextToken(); Is('['); NextToken()) {
            SkipBracketed();
            params.HasAttributes = true;
        }
        if (TokenKind != tkWord) SyntaxError();
        if (Version > 3 && (TokenText() == L"in" || TokenText() == L"out")) {
            params.Text += TokenText();
            params.Text += L' ';
            if (!NextIsIdent()) SyntaxError();
        }
        CheckIdentifier();
        params.Text += TokenText();
        params.Count++;
        NextToken();
        if (TokenKind == tkSymbol && *Start.At == '>') break;
        if (!Is(',')) SyntaxError();
    }
    Here.At = Start.At + 1;   // of ">=" only the ">"
    params.Text += L'>';
    return params;
}

std::wstring TPascalTokenizerHelper::ReadQualifiedName() {
    const TCursor from = Start;
    for (NextToken(); Is('.'); NextToken())
        ReadIdentifier();
    return NameSince(from);
}

std::wstring TPascalTokenizerHelper::ReadTypeName() {
    const TCursor from = Start;
    for (;; ReadIdentifier()) {
        NextToken();
        if (Is('<')) {
            SkipBalanced('<', '>');
            NextToken();
        }
        if (!Is('.')) return NameSince(from);
    }
}

int TPascalTokenizerHelper::ReadGenericParams(TGenericParamList* list) {
    TGenericParamList params;
    do {   // each group: [Attributes] A, B: Constraints
        size_t first = params.size();
        std::wstring attributes;
        for (NextToken(); Is('['); NextToken()) {
            const TCursor from = Start;
            SkipBracketed();
            attributes += (attributes.empty() ? L"" : L" ") + OneLine(TextBetween(from, Here), lanPascal);
        }
        for (;; NextToken()) {
            if (TokenKind != tkWord) SyntaxError();
            CheckIdentifier();
            params.push_back({std::exchange(attributes, {}), std::wstring(TokenText()), {}});
            if (NextToken() != tkSymbol) SyntaxError();
            if (!Is(',')) break;
        }
        if (Is(':')) {
            std::wstring constraints;
            do {
                if (!NextIsIdent()) SyntaxError();
                constraints += (constraints.empty() ? L"" : L", ") + ReadTypeName();   // also "class" and "record"
            } while (Is(','));
            for (size_t i = first; i < params.size(); i++)
                params[i].Constraints = constraints;
        }
    } while (Is(';'));
    if (TokenKind != tkSymbol || *Start.At != '>') SyntaxError();
    Here.At = Start.At + 1;   // of ">=" only the ">"
    int count = int(params.size());
    if (list) *list = std::move(params);
    return count;
}
