#include "sourcemodel/services/DataTypes.h"
#include "rtl/settings/EnumTables.h"
#include "rtl/system/Errors.h"
#include "rtl/text/Format.h"

std::function<std::wstring(int, std::wstring_view)> PascalTypeNameTranslator;

std::wstring_view LanguageDisplayName(TSourceLanguageKind language) {
    static constexpr std::wstring_view names[] = {L"Default language", L"Object Pascal", L"C#"};
    static_assert(HasEach<TSourceLanguageKind>(names));
    return names[language];
}

TSourceLanguageKind LanguageKindFromName(std::wstring_view name) {
    for (auto language : {lanPascal, lanCSharp})
        if (SameText(name, LanguageDisplayName(language))) return language;
    return lanUndefined;
}

namespace {
struct TDataType {
    std::wstring_view Pascal, CSharp, Key;
};

constexpr TDataType DataTypes[DataTypeCount] = {
    {L"Integer", L"int", L"I"},
    {L"ShortInt", L"sbyte", L"I16"},
    {L"SmallInt", L"short", L"I8"},
    {L"LongInt", L"LongInt", L"I32"},
    {L"Byte", L"byte", L"B8"},
    {L"Int64", L"long", L"I64"},
    {L"Word", L"ushort", L"W"},
    {L"LongWord", L"uint", L"LW"},
    {L"Cardinal", L"ulong", L"CA"},
    {L"Boolean", L"bool", L"B"},
    {L"ByteBool", L"ByteBool", L"BB"},
    {L"WordBool", L"WordBool", L"WB"},
    {L"LongBool", L"LongBool", L"LB"},
    {L"Extended", L"Extended", L"E"},
    {L"Single", L"float", L"SF"},
    {L"Double", L"double", L"D"},
    {L"Comp", L"decimal", L"CO"},
    {L"Currency", L"Currency", L"CU"},
    {L"Real", L"Real", L"R"},
    {L"Real48", L"Real48", L"R48"},
    {L"string", L"string", L"S"},
    {L"ShortString", L"ShortString", L"SS"},
    {L"AnsiString", L"AnsiString", L"AS"},
    {L"Char", L"char", L"C"},
    {L"AnsiChar", L"AnsiChar", L"AC"},
    {L"WideChar", L"WideChar", L"WC"},
    {L"PChar", L"PChar", L"PC"},
    {L"PAnsiChar", L"PAnsiChar", L"PA"},
    {L"PWideChar", L"PWideChar", L"PW"},
    {L"PString", L"PString", L"PS"},
    {L"Pointer", L"pointer", L"P"},
    {L"Class", L"class", L"U"},
    {L"Variant", L"variant", L"V"},
    {L"OLEVariant", L"OLEVariant", L"OV"},
    {L"User defined", L"User defined", L"U"},
    {L"Void", L"void", L""},
};

constexpr uint64_t MaskOf(std::initializer_list<std::pair<int, int>> ranges) {
    uint64_t places = 0;
    for (auto [first, last] : ranges)
        for (int i = first; i <= last; i++)
            places |= uint64_t(1) << i;
    return places;
}
}

std::wstring DataTypeName(TSourceLanguageKind language, int index) {
    auto& type = DataTypes[index];
    if (language == lanCSharp) return std::wstring(type.CSharp);
    if (index == dtVoid) return {};
    bool translated = PascalTypeNameTranslator && index != dtUserDefined;
    return translated ? PascalTypeNameTranslator(index, type.Pascal) : std::wstring(type.Pascal);
}

int DataTypeOfName(TSourceLanguageKind language, std::wstring_view name) {
    if (name.empty()) return dtVoid;
    bool csharp = language == lanCSharp;
    for (int i = 0; i < DataTypeCount; i++) {
        if (i == dtClass || i == dtUserDefined) continue;
        if (csharp ? name == DataTypes[i].CSharp : SameText(name, DataTypes[i].Pascal)) return i;
    }
    return dtUserDefined;
}

std::wstring TypeKey(TSourceLanguageKind language, const std::wstring& typeText) {
    int index = DataTypeOfName(language, typeText);
    return std::wstring(DataTypes[index].Key) + (index == dtUserDefined ? typeText : L"");
}

void CheckPublishableType(bool isField, int index) {
    constexpr uint64_t publishable = MaskOf({{0, 18}, {20, 29}, {32, 33}, {35, 35}});
    bool allowed = publishable >> index & 1 || index == dtUserDefined;
    if (isField) allowed = index == dtUserDefined;
    if (!allowed)
        throw EZERavuvException(Format(L"Publishing %s of type %s is not allowed", isField ? L"fields " : L"",
                                       DataTypeName(lanPascal, index)));
}

void CheckAutomatableType(int index) {
    constexpr uint64_t automatable = MaskOf({{0, 0}, {2, 4}, {11, 11}, {14, 15}, {17, 18}, {22, 22}, {32, 35}});
    if (!(automatable >> index & 1))
        throw EZERavuvException(Format(L"Automation of type %s is not allowed", DataTypeName(lanPascal, index)));
}
