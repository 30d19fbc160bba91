#pragma once
#include "rtl/system/Errors.h"
#include "shared/EngineDefs.h"
#include <vector>

enum TParamModifier : uint8_t { pmNone, pmConst, pmVar, pmOut, pmRef, pmParams, pmThis };
std::wstring_view ParamModifierToText(TParamModifier);
TParamModifier TextToParamModifier(std::wstring_view text);   // pmNone for every other text

// Ends a command without a word; where a user has typed the list, CheckParamListText tells him.
struct EParamListError : EAbort {
    using EAbort::EAbort;
};

struct TParam {
    TParamModifier Modifier = pmNone;
    std::wstring Name, TypeName, DefaultValue;   // as written
    bool EqualSign = false;                      // Delphi writes "= value", Chrome ":= value"
    bool operator==(const TParam&) const = default;
};

// The parameters of a routine, delegate or indexer, as they stand between its parentheses.
class TParamList {
public:
    explicit TParamList(TSourceLanguageKind language) : Language(language == lanCSharp ? lanCSharp : lanPascal) {}
    TParamList(const std::wstring& text, TSourceLanguageKind language) : TParamList(language) { Parse(text); }

    void Parse(const std::wstring& text);   // raises EParamListError or ETokenError
    TSourceLanguageKind Language;
    std::vector<TParam> Items;

    // What the text has beside the parameters is not kept, so such a text can't be replaced by the list.
    bool HasAttributes = false, HasComments = false;
    void CheckNoAttributes() const;

    bool SupportsDefault() const;
    void SetDefaultValue(TParam& param, const std::wstring& value) const;   // ignored where the language has none
    int IndexOf(std::wstring_view name) const;                              // -1: not there
    int FirstDefaultIndex() const;   // the number of parameters when none has a default

    std::wstring GetDeclaration() const;   // const a, b: Integer; c: string := 'x'
    std::wstring GetArgumentList() const { return ArgumentText(0, Items.size()); }   // for a call: a, b, c
    std::wstring GetTypeList() const { return TypeText(0, Items.size()); }
    std::wstring ArgumentText(size_t from, size_t to) const;
    std::wstring TypeText(size_t from, size_t to) const;
    std::wstring Signature(bool withDefaults = false) const;   // equal for lists that a call can't tell apart

private:
    std::wstring PascalDeclaration() const;
    std::wstring CSharpDeclaration() const;
};

// The same of a parameter text; one that can't be read is its own answer.
std::wstring ArgumentListOf(const std::wstring& text, TSourceLanguageKind);
std::wstring TypeListOf(const std::wstring& text, TSourceLanguageKind);
std::wstring ParamSignature(const std::wstring& text, TSourceLanguageKind);
std::wstring ParamSignatureWithDefaults(const std::wstring& text, TSourceLanguageKind);
bool SameParamLists(const std::wstring& a, const std::wstring& b, TSourceLanguageKind);   // raises what Parse does

// What a user has typed: offers to mend it, and raises EZERavuvException when it can't be read.
void CheckParamListText(std::wstring& text, TSourceLanguageKind);
