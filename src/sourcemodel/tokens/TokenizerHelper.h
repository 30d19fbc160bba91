#pragma once
#include "sourcemodel/tokens/CSharpTokenizer.h"
#include "sourcemodel/tokens/PascalTokenizer.h"

enum TListKind : uint8_t { lkParams, lkValues };

// A tokenizer that also reads what declarations consist of. After each operation the current token is the first one
// behind what was read, unless a comment says otherwise. Parsers and validators derive from it and override the checks
// and, when comments concern them, NextToken.
template <class TTokenizer> class TTokenizerHelper : public TTokenizer {
public:
    using TTokenizer::TTokenizer;

    std::wstring_view ReadIdentifier();   // the next token, which stays current

    // From an opening bracket to the one that closes it, which stays current; returns the number of elements. Then
    // TextInside has what stands between them.
    int SkipBalanced(wchar_t open, wchar_t close, TListKind = lkParams);
    std::wstring TextInside() { return CompressText(Inside); }
    void SkipBracketed();   // the same for "[" and "]", with fewer checks

protected:
    [[noreturn]] virtual void SyntaxError(std::wstring_view message = {});   // without one: the token is unexpected
    virtual void Warning(std::wstring_view) {}
    virtual void CheckIdentifier() {}              // each one is the current token
    virtual void CheckListIdentifier(wchar_t) {}   // in a list that this bracket opened
    virtual void CheckBracketedIdentifier() {}     // in an attribute
    virtual std::wstring CompressText(std::wstring_view code);

    std::wstring NameSince(const TCursor& from) const;   // up to the token before the current one

private:
    void CheckListToken(wchar_t open, TListKind);

    std::wstring_view Inside;
};

class TCSharpTokenizerHelper : public TTokenizerHelper<TCSharpTokenizer> {
public:
    using TTokenizerHelper::TTokenizerHelper;

    std::wstring ReadQualifiedName();                       // these begin at the current word: A.B
    std::wstring ReadTypeName();                            // A.B<C>.D
    std::wstring ReadType();                                // A.B<C>?[,]
    std::wstring ReadMemberName(std::wstring& qualifier);   // IList<T>.Add gives \"IList<T>\" and \"Add\"
    std::wstring NextTypeName() {
        ReadIdentifier();
        return ReadTypeName();
    }

    struct TTypeParams {
        std::wstring Text;   // <in T,U>
        int Count = 0;
        bool HasAttributes = false;   // they are not in the text
    };
    TTypeParams ReadGenericParams();   // from "<"; its ">" stays current

private:
    bool AtSeparator() const { return Is('.') || TokenIsSymbol(L"::"); }
    void SkipTypeArguments();
};

class TGenericParamList;

class TPascalTokenizerHelper : public TTokenizerHelper<TPascalTokenizer> {
public:
    using TTokenizerHelper::TTokenizerHelper;

    std::wstring ReadQualifiedName();   // these begin at the current word: A.B
    std::wstring ReadTypeName();        // A.B<C>.D
    std::wstring ReadDottedName() {
        ReadIdentifier();
        return ReadQualifiedName();
    }
    std::wstring NextTypeName() {
        ReadIdentifier();
        return ReadTypeName();
    }
    int ReadGenericParams(TGenericParamList* list = nullptr);   // from "<"; its ">" stays current; returns their number
};
