#include "sourcemodel/services/ParamLists.h"
#include "rtl/settings/EnumTables.h"
#include "rtl/system/Services.h"
#include "rtl/text/Format.h"
#include "sourcemodel/services/DataTypes.h"
#include "sourcemodel/tokens/CodeText.h"
#include "sourcemodel/tokens/TokenizerHelper.h"

static constexpr std::wstring_view ParamModifiers[] = {L"", L"const", L"var", L"out", L"ref", L"params", L"this"};
static_assert(HasEach<TParamModifier>(ParamModifiers));

std::wstring_view ParamModifierToText(TParamModifier modifier) { return ParamModifiers[modifier]; }

TParamModifier TextToParamModifier(std::wstring_view text) {
    for (int i = pmConst; i <= pmThis; i++)
        if (SameText(ParamModifiers[i], text)) return TParamModifier(i);
    return pmNone;
}

namespace {

// What both languages' readers share: comments are passed over, but noted.
template <class THelper> class TParamReader : public THelper {
public:
    TParamReader(const std::wstring& text, TParamList& list) : THelper(text), Text(text), List(list) {
        this->SkipKinds = {tkDirective};
        this->SeparateNumbers = true;
    }
    TTokenKind NextToken() override {
        while (THelper::NextToken() == tkComment)
            List.HasComments = true;
        return this->TokenKind;
    }

protected:
    [[noreturn]] void SyntaxError(std::wstring_view = {}) override {
        throw EParamListError(L"Illegal parameter list:\r" + Text);
    }

    void SkipAttributes() {
        for (; this->Is('['); NextToken()) {
            this->SkipBracketed();
            List.HasAttributes = true;
        }
    }
    // To a symbol that ends a part of the list, outside of all brackets. An initializer has commas inside its own.
    template <class F> void SkipTo(F ends) {
        for (int depth = 0; this->TokenKind != tkEnd && (depth > 0 || !ends()); NextToken()) {
            if (this->Is('(') || this->Is('[') || this->Is('{')) depth++;
            if (this->Is(')') || this->Is(']') || this->Is('}')) depth--;
        }
    }
    std::wstring TextFrom(const TCursor& from) const { return Trim(TextBetween(from, this->Start)); }
    TParamModifier ModifierAmong(std::initializer_list<TParamModifier> modifiers, auto same) const {
        for (auto modifier : modifiers)
            if (same(this->TokenText(), ParamModifiers[modifier])) return modifier;
        return pmNone;
    }

    const std::wstring& Text;
    TParamList& List;
};

class TPascalParamReader : TParamReader<TPascalTokenizerHelper> {
public:
    using TParamReader::TParamReader;
    void Read() {
        for (NextToken(); TokenKind != tkEnd;) {
            if (Is(';'))
                NextToken();
            else
                ReadGroup();
        }
    }

private:
    void ReadGroup() {
        SkipAttributes();
        TParam param{.Modifier = ReadModifier()};
        SkipAttributes();
        std::vector<std::wstring> names;
        do {
            if (Is(',')) NextToken();
            if (TokenKind != tkWord) SyntaxError();
            names.emplace_back(TokenText());
            NextToken();
        } while (Is(','));
        if (Is(':')) ReadType(param);
        if (TokenKind != tkEnd && !Is(';')) SyntaxError();
        for (auto& name : names) {
            param.Name = std::move(name);
            List.Items.push_back(param);
        }
    }

    // "out" and "params" are names where one is missing otherwise.
    TParamModifier ReadModifier() {
        auto modifier = ModifierAmong({pmConst, pmVar, pmOut, pmParams}, SameText);
        if (!modifier) return pmNone;
        TTokenPlace word = *this;
        if (NextToken() == tkWord || Is('[')) return modifier;
        GoBack(word);
        return pmNone;
    }

    void ReadType(TParam& param) {
        TCursor from = Here;
        NextToken();
        SkipTo([&] { return Is(';') || Is('=') || TokenIsSymbol(L":="); });
        param.TypeName = TextFrom(from);
        if (TokenKind == tkEnd || Is(';')) return;
        param.EqualSign = Is('=');
        from = Here;
        NextToken();
        SkipTo([&] { return Is(';'); });
        List.SetDefaultValue(param, TextFrom(from));
    }
};

class TCSharpParamReader : TParamReader<TCSharpTokenizerHelper> {
public:
    using TParamReader::TParamReader;
    void Read() {
        if (NextToken() == tkEnd) return;
        for (ReadParam(); TokenKind != tkEnd; ReadParam()) {
            if (!Is(',')) SyntaxError();
            NextToken();
        }
    }

private:
    void ReadParam() {
        SkipAttributes();
        if (TokenKind != tkWord) SyntaxError();
        TParam param{.Modifier = ModifierAmong({pmOut, pmRef, pmParams, pmThis}, std::equal_to<>())};
        if (param.Modifier) ReadIdentifier();
        param.TypeName = ReadType();
        if (TokenKind != tkWord) SyntaxError();
        param.Name = TokenText();
        NextToken();
        if (Is('=')) {
            TCursor from = Here;
            NextToken();
            SkipTo([&] { return Is(','); });
            List.SetDefaultValue(param, TextFrom(from));
        }
        List.Items.push_back(std::move(param));
    }
};

std::wstring Joined(const std::vector<TParam>& items, size_t from, size_t to, auto textOf) {
    std::wstring text;
    for (size_t i = from; i < to; i++) {
        if (i > from) text += L", ";
        text += textOf(items[i]);
    }
    return text;
}

std::wstring ModifierPrefix(const TParam& param) {
    return param.Modifier ? std::wstring(ParamModifierToText(param.Modifier)) + L" " : L"";
}

}

void TParamList::Parse(const std::wstring& text) {
    Items.clear();
    HasAttributes = HasComments = false;
    if (Language == lanCSharp)
        TCSharpParamReader(text, *this).Read();
    else
        TPascalParamReader(text, *this).Read();
}

void TParamList::CheckNoAttributes() const {
    if (HasAttributes) throw EParamListError(L"Cannot reformat parameter list containing Attributes");
    if (HasComments) throw EParamListError(L"Cannot reformat parameter list containing comments");
}

bool TParamList::SupportsDefault() const { return Language == lanPascal || CSharpLanguageMode() >= clmCSharp4; }

void TParamList::SetDefaultValue(TParam& param, const std::wstring& value) const {
    if (!SupportsDefault()) return;
    std::wstring code = Trim(value);
    for (auto tokens = CreateCodeTokenizer(code, Language); tokens->NextToken() != tkEnd;)
        if (tokens->TokenKind == tkInvalid) throw EParamListError(Format(L"Illegal default value: %s", value));
    param.DefaultValue = std::move(code);
}

int TParamList::IndexOf(std::wstring_view name) const {
    for (size_t i = 0; i < Items.size(); i++)
        if (Language == lanCSharp ? Items[i].Name == name : SameText(Items[i].Name, name)) return int(i);
    return -1;
}

int TParamList::FirstDefaultIndex() const {
    return int(std::find_if(Items.begin(), Items.end(), [](auto& param) { return !param.DefaultValue.empty(); }) -
               Items.begin());
}

std::wstring TParamList::GetDeclaration() const {
    return Language == lanCSharp ? CSharpDeclaration() : PascalDeclaration();
}

std::wstring TParamList::CSharpDeclaration() const {
    return Joined(Items, 0, Items.size(), [&](const TParam& param) {
        bool withDefault = SupportsDefault() && !param.DefaultValue.empty();
        return ModifierPrefix(param) + param.TypeName + L" " + param.Name +
               (withDefault ? L" = " + param.DefaultValue : L"");
    });
}

// Parameters of one type stand together, one with a default value alone.
std::wstring TParamList::PascalDeclaration() const {
    std::wstring text;
    for (size_t i = 0, end; i < Items.size(); i = end) {
        auto& first = Items[i];
        auto joins = [&](const TParam& next) {
            return next.DefaultValue.empty() && next.Modifier == first.Modifier &&
                   SameCode(next.TypeName, first.TypeName, lanPascal);
        };
        for (end = i + 1; first.DefaultValue.empty() && end < Items.size() && joins(Items[end]);)
            end++;
        if (i) text += L"; ";
        text += ModifierPrefix(first) + Joined(Items, i, end, [](const TParam& param) { return param.Name; });
        if (first.TypeName.empty()) continue;
        text += L": " + first.TypeName;
        if (!first.DefaultValue.empty()) text += (first.EqualSign ? L" = " : L" := ") + first.DefaultValue;
    }
    return text;
}

std::wstring TParamList::ArgumentText(size_t from, size_t to) const {
    return Joined(Items, from, to, [&](const TParam& param) {
        bool named = Language == lanCSharp && (param.Modifier == pmOut || param.Modifier == pmRef);
        return named ? ModifierPrefix(param) + param.Name : param.Name;
    });
}

std::wstring TParamList::TypeText(size_t from, size_t to) const {
    return Joined(Items, from, to, [](const TParam& param) { return param.TypeName; });
}

std::wstring TParamList::Signature(bool withDefaults) const {
    if (Items.empty()) return L"+";
    std::wstring text;
    for (auto& param : Items) {
        text += L'+';
        bool byModifier = Language == lanCSharp &&
                          (param.Modifier == pmOut || param.Modifier == pmRef || param.Modifier == pmThis);
        if (byModifier) (text += ParamModifierToText(param.Modifier)) += L':';
        text += TypeKey(Language, NormalizeCode(param.TypeName.empty() ? L"&" : param.TypeName, Language));
        if (withDefaults && !param.DefaultValue.empty()) text += L'=' + param.DefaultValue;
    }
    return text;
}

template <class F>
static std::wstring OfList(const std::wstring& text, TSourceLanguageKind language, std::wstring blank, F textOf) {
    if (Trim(text).empty()) return blank;
    try {
        return textOf(TParamList(text, language));
    } catch (const EError&) {
        return blank + text;
    }
}

std::wstring ArgumentListOf(const std::wstring& text, TSourceLanguageKind language) {
    return OfList(text, language, {}, [](const TParamList& list) { return list.GetArgumentList(); });
}

std::wstring TypeListOf(const std::wstring& text, TSourceLanguageKind language) {
    return OfList(text, language, {}, [](const TParamList& list) { return list.GetTypeList(); });
}

std::wstring ParamSignature(const std::wstring& text, TSourceLanguageKind language) {
    return OfList(text, language, L"+", [](const TParamList& list) { return list.Signature(); });
}

std::wstring ParamSignatureWithDefaults(const std::wstring& text, TSourceLanguageKind language) {
    return OfList(text, language, L"+", [](const TParamList& list) { return list.Signature(true); });
}

bool SameParamLists(const std::wstring& a, const std::wstring& b, TSourceLanguageKind language) {
    std::wstring first = Trim(a), second = Trim(b);
    if (first == second) return true;
    if (first.empty() || second.empty()) return false;
    return SameText(TParamList(first, language).GetDeclaration(), TParamList(second, language).GetDeclaration());
}

void CheckParamListText(std::wstring& text, TSourceLanguageKind language) {
    std::wstring list = Trim(text);
    if (language != lanCSharp && list.ends_with(L';')) {
        switch (Prompts().Ask({L"Remove illegal final \";\" from parameter list?"})) {
        case TAnswer::Yes: text = Trim(list.substr(0, list.size() - 1)); break;
        case TAnswer::No: break;
        default: throw EAbort();
        }
    }
    text = OneLine(text, language);   // a line comment would hide the closing parenthesis
    try {
        for (auto& param : TParamList(text, language).Items)
            for (auto* code : {&param.TypeName, &param.DefaultValue})
                if (const auto fault = FaultInDeclaration(*code, language); !fault.empty())
                    throw EZERavuvException(fault);
    } catch (const EParamListError& error) {
        throw EZERavuvException(error.Message());
    }
}
