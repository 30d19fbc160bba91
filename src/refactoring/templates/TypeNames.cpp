#include "refactoring/templates/TypeNames.h"
#include "rtl/text/Format.h"
#include "sourcemodel/model/CodeItemModel.h"
#include "sourcemodel/services/DataTypes.h"
#include "sourcemodel/services/TypeHistories.h"
#include <algorithm>

TTypePresetStore::TTypePresetStore() {
    auto spelling = [this](int, std::wstring_view typeName) { return PascalSpelling(typeName); };
    FormerTranslator = std::exchange(PascalTypeNameTranslator, spelling);
}

TTypePresetStore::~TTypePresetStore() { PascalTypeNameTranslator = FormerTranslator; }

TLines TTypePresetStore::DefaultPresets(TSourceLanguageKind language) {
    if (language == lanCSharp)
        return {L"int",   L"bool", L"string", L"char",   L"uint",    L"long",  L"ulong",
                L"sbyte", L"byte", L"short",  L"ushort", L"decimal", L"float", L"double"};
    return {L"Integer", L"LongInt", L"LongWord",   L"Boolean", L"Extended", L"Double",   L"Char",
            L"Variant", L"string",  L"WideString", L"TRect",   L"TList",    L"TStrings", L"TStringList"};
}

void TTypePresetStore::Normalize(TLines& names) {
    RemoveEmptyLines(names);
    RemoveDuplicateLines(names);
    std::erase_if(names, [](auto& name) { return SameText(name, L"other...") || SameText(name, L"void"); });
}

void TTypePresetStore::SetPresets(TSourceLanguageKind language, TLines names) {
    Normalize(names);
    (language == lanCSharp ? CSharp : Pascal) = std::move(names);
}

std::wstring TTypePresetStore::PascalSpelling(std::wstring_view typeName) const {
    auto preset = std::find_if(Pascal.begin(), Pascal.end(), [&](auto& name) { return SameText(name, typeName); });
    return preset == Pascal.end() ? std::wstring(typeName) : *preset;
}

static TLines ReadPresets(const std::wstring& text) {
    if (std::count(text.begin(), text.end(), L'"') % 2)
        throw EZERavuvException(L"A closing quotation mark is missing.");
    return SplitDelimited(text);
}

void TTypePresetStore::LoadPresets() {
    for (auto language : {lanPascal, lanCSharp}) {
        const std::wstring name(LanguageDisplayName(language));
        try {
            const auto text = Store->Find(L"", name);
            if (!text) continue;
            SetPresets(language, ReadPresets(*text));
            Kept[language] = GetPresets(language);
        } catch (const EError& error) {
            Prompts().ShowError(
                Format(L"Error loading %s Type Presets: \r\n%s\r\nRestored default presets.", name, error.Message()));
            SetPresets(language, DefaultPresets(language));
        }
    }
}

// What one language can't keep, the other still does.
void TTypePresetStore::SavePresets() {
    for (auto language : {lanPascal, lanCSharp}) {
        if (Kept[language] == GetPresets(language)) continue;
        try {
            Store->WriteString(L"", std::wstring(LanguageDisplayName(language)), JoinDelimited(GetPresets(language)));
            Kept[language] = GetPresets(language);
        } catch (const EError& error) {
            Prompts().ShowError(error.Message());
        }
    }
}

TLines GetTypeNames(TSourceLanguageKind language) {
    TLines names = TypePresets().GetPresets(language);
    auto add = [&](const TLines& more) { names.insert(names.end(), more.begin(), more.end()); };
    add(TypeNamesHistory(language));
    add(CodeItemModel().CollectTypeNames(ClassKinds, language));
    add(CodeItemModel().CollectGlobalDelegateNames(language));
    return names;
}
