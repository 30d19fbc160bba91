#pragma once
#include "rtl/system/Errors.h"
#include <vector>

struct TGenericParam {
    std::wstring Attributes, Name, Constraints;
};

struct EGenericParamListError : EAbort {
    using EAbort::EAbort;
};

// The type parameters of a Pascal declaration: <[Attr] T; U, V: class, IComparable<U>>
class TGenericParamList : public std::vector<TGenericParam> {
public:
    void Parse(const std::wstring& text);   // raises EGenericParamListError
    std::wstring NamesText(size_t from, size_t to) const;
    std::wstring GetText() const { return empty() ? L"" : L"<" + NamesText(0, size()) + L">"; }   // <T, U, V>
};

// A part of the name before a method implementation.
struct TQualifierPart {
    std::wstring Name, GenericText;
    int Arity = 0;
};
std::wstring JoinQualifier(const std::vector<TQualifierPart>&);        // TOuter<T>.TInner
std::wstring JoinArityQualifier(const std::vector<TQualifierPart>&);   // TOuter<>.TDict<,>
