#include "sourcemodel/languages/Identifiers.h"
#include "rtl/text/Format.h"
#include "sourcemodel/languages/Languages.h"
#include "sourcemodel/model/CodeItem.h"
#include "sourcemodel/tokens/GenericParams.h"
#include "sourcemodel/tokens/TokenizerHelper.h"

// Splits a name or a list of names: what stands in brackets belongs to a type argument.
static std::vector<std::wstring_view> Split(std::wstring_view text, wchar_t separator) {
    std::vector<std::wstring_view> parts;
    size_t begin = 0;
    int depth = 0;
    for (size_t i = 0; i < text.size(); i++) {
        wchar_t c = text[i];
        if (c == '<' || c == '[')
            depth++;
        else if (c == '>' || c == ']')
            depth--;
        else if (c == separator && depth <= 0) {
            parts.push_back(text.substr(begin, i - begin));
            begin = i + 1;
        }
    }
    parts.push_back(text.substr(begin));
    return parts;
}

bool IsIdentifier(std::wstring_view text) {
    return !text.empty() && IsIdentStart(text[0]) && std::all_of(text.begin(), text.end(), IsIdentChar);
}

bool TIdentifierValidator::IsValidDottedName(std::wstring_view name) const {
    auto parts = Split(name, '.');
    return std::all_of(parts.begin(), parts.end(), [&](auto part) { return IsValidIdentifier(part); });
}

void TIdentifierValidator::Check(bool valid, std::wstring_view name) {
    if (!valid) throw EZERavuvException(Format(L"\"%s\" is not a valid identifier", std::wstring(name)));
}

void TIdentifierValidator::ValidateOperator(std::wstring_view name) const {
    if (!IsValidOperator(name)) throw EZERavuvException(Format(L"\"%s\" is not a valid operator", std::wstring(name)));
}

TIdentifierValidator::TGenericName TIdentifierValidator::SplitGenericName(std::wstring_view text) const {
    auto last = Split(text, '.').back();
    size_t open = last.find('<');
    if (open == last.npos || !last.ends_with('>')) return {std::wstring(text)};
    auto part = last.substr(open);
    int count = int(Split(part.substr(1, part.size() - 2), ',').size());
    return {std::wstring(text.substr(0, text.size() - part.size())), std::wstring(part), count};
}

TIdentifierValidator::TQualifiedName TIdentifierValidator::SplitQualifiedName(std::wstring_view text) const {
    auto name = Split(text, '.').back();
    TQualifiedName parts{Trim(name)};
    if (name.size() < text.size()) parts.Qualifier = Trim(text.substr(0, text.size() - name.size() - 1));
    return parts;
}

std::wstring TIdentifierValidator::UnqualifiedArityName(std::wstring_view text) const {
    const auto generic = SplitGenericName(UnqualifiedName(text));
    return TCodeItem::MakeArityName(generic.Name, generic.ParamCount);
}

bool TIdentifierValidator::SplitNameList(std::wstring_view text, TLines& names) const {
    if (Trim(text).empty()) return true;
    for (auto name : Split(text, ','))
        names.push_back(Trim(name));
    return true;
}

static bool IsEscapable(std::wstring_view name, wchar_t escape, const TSourceLanguage& language) {
    if (language.IsReservedWord(name)) return false;
    return IsIdentifier(name.starts_with(escape) ? name.substr(1) : name);
}

bool TChromeIdentValidator::IsValidIdentifier(std::wstring_view name) const { return IsEscapable(name, '&', Chrome()); }
bool TDelphiIdentValidator::IsValidIdentifier(std::wstring_view name) const { return IsEscapable(name, '&', Delphi()); }
bool TCSharp1IdentValidator::IsValidIdentifier(std::wstring_view name) const {
    return IsEscapable(name, '@', CSharp());
}

static bool IsTypeParameterList(const std::wstring& text) {
    try {
        TGenericParamList().Parse(text);
        return true;
    } catch (const EError&) {
        return false;
    }
}

bool TChromeIdentValidator::IsValidTypeName(TCodeItemKind kind, std::wstring_view name) const {
    auto parts = SplitGenericName(name);
    if (parts.GenericPart.empty() || !(ClassKinds + DelegateKinds).Has(kind)) return IsValidIdentifier(name);
    return IsValidIdentifier(parts.Name) && IsTypeParameterList(parts.GenericPart);
}

bool TChromeIdentValidator::IsValidName(TCodeItemKind kind, std::wstring_view name) const {
    return kind == ckMethod || kind == ckMethodImpl ? IsValidTypeName(ckClass, name) : IsValidIdentifier(name);
}

bool TCSharp1IdentValidator::IsValidName(TCodeItemKind kind, std::wstring_view name) const {
    return kind == ckField || kind == ckVar ? IsValidIdentifier(name) : IsValidDottedName(name);
}

bool TCSharp1IdentValidator::IsValidOperator(std::wstring_view name) const {
    static constexpr std::wstring_view operators[] = {
        L"+",  L"-",  L"*",  L"/",  L"%", L"&", L"|",  L"^",  L"!",    L"~",     L"++",       L"--",
        L"<<", L">>", L"==", L"!=", L">", L"<", L">=", L"<=", L"true", L"false", L"implicit", L"explicit"};
    return IsValidDottedName(name) || std::count(std::begin(operators), std::end(operators), name);
}

// Reads names as the code that they are.
class TNameReader : public TCSharpTokenizerHelper {
public:
    enum TKeywords { Refused, Accepted };
    TNameReader(const std::wstring& text, TKeywords keywords) : TCSharpTokenizerHelper(text), Keywords(keywords) {
        SeparateNumbers = true;
    }

    // Whether the text is exactly what the given function reads.
    template <class F> static bool Reads(std::wstring_view text, TKeywords keywords, F read) {
        std::wstring code(text);
        try {
            TNameReader reader(code, keywords);
            read(reader);
            return reader.TokenKind == tkEnd;
        } catch (const EError&) {
            return false;
        }
    }

protected:
    void CheckIdentifier() override {
        if (Keywords == Refused && CSharp().IsReservedWord(TokenText())) SyntaxError();
    }
    void CheckListIdentifier(wchar_t open) override {
        static constexpr std::wstring_view types[] = {L"int",    L"sbyte",   L"short",  L"byte", L"long",
                                                      L"ushort", L"uint",    L"ulong",  L"bool", L"float",
                                                      L"double", L"decimal", L"string", L"char", L"object"};
        if (open != '<') return CheckIdentifier();
        auto word = TokenText();
        bool variance = Version >= 4 && (word == L"in" || word == L"out");
        if (CSharp().IsReservedWord(word) && !variance && !std::count(std::begin(types), std::end(types), word))
            SyntaxError();
    }

private:
    TKeywords Keywords;
};

static bool ReadsMember(std::wstring_view text, TNameReader::TKeywords keywords,
                        TIdentifierValidator::TQualifiedName& parts) {
    return TNameReader::Reads(text, keywords,
                              [&](auto& reader) { parts.Name = reader.ReadMemberName(parts.Qualifier); });
}

bool TCSharp2IdentValidator::IsValidName(TCodeItemKind kind, std::wstring_view name) const {
    if (kind != ckMethod && kind != ckProperty && kind != ckEvent)
        return TCSharp1IdentValidator::IsValidName(kind, name);
    TQualifiedName parts;
    return ReadsMember(name, TNameReader::Refused, parts) &&
           (kind == ckMethod ? IsValidTypeName(ckClass, parts.Name) : IsValidIdentifier(parts.Name));
}

bool TCSharp2IdentValidator::IsValidTypeName(TCodeItemKind kind, std::wstring_view name) const {
    if (kind != ckDelegate && kind != ckClass && kind != ckInterface && kind != ckRecord)
        return IsValidIdentifier(name);
    return TNameReader::Reads(name, TNameReader::Refused, [](auto& reader) {
        reader.ReadIdentifier();
        reader.NextToken();
        if (!reader.Is('<')) return;
        reader.ReadGenericParams();
        reader.NextToken();
    });
}

bool TCSharp2IdentValidator::IsValidQualifiedName(std::wstring_view name) const {
    return TNameReader::Reads(name, TNameReader::Refused, [](auto& reader) { reader.NextTypeName(); });
}

bool TCSharp2IdentValidator::IsDataType(std::wstring_view text) const {
    return TNameReader::Reads(text, TNameReader::Accepted, [](auto& reader) {
        reader.ReadIdentifier();
        reader.ReadType();
    });
}

TIdentifierValidator::TGenericName TCSharp2IdentValidator::SplitGenericName(std::wstring_view text) const {
    TQualifiedName parts;
    if (!ReadsMember(text, TNameReader::Accepted, parts)) return {std::wstring(text)};
    return TCSharp1IdentValidator::SplitGenericName(Trim(text));
}

TIdentifierValidator::TQualifiedName TCSharp2IdentValidator::SplitQualifiedName(std::wstring_view text) const {
    TQualifiedName parts;
    if (ReadsMember(text, TNameReader::Accepted, parts) && parts) return parts;
    return {std::wstring(text), {}};
}

bool TCSharp2IdentValidator::SplitNameList(std::wstring_view text, TLines& names) const {
    if (Trim(text).empty()) return true;
    bool isList = TNameReader::Reads(text, TNameReader::Refused, [&](auto& reader) {
        do
            names.push_back(reader.NextTypeName());
        while (reader.Is(','));
    });
    if (!isList) names.clear();
    return isList;
}
