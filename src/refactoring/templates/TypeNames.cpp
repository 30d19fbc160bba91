#include "refactoring/templates/TypeNames.h"
#include "rtl/settings/Registry.h"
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

static TRegistryStore PresetKey() { return TRegistryStore(L"Software\\Loomwright\\Shared\\PredefinedTypes"); }

void TTypePresetStore::LoadPresets() {
    for (auto language : {lanPascal, lanCSharp})
        if (auto names = PresetKey().Find(L"", std::wstring(LanguageDisplayName(language))))
            SetPresets(language, SplitDelimited(*names));
}

void TTypePresetStore::SavePresets() const {
    for (auto language : {lanPascal, lanCSharp})
        PresetKey().WriteString(L"", std::wstring(LanguageDisplayName(language)), JoinDelimited(GetPresets(language)));
}

TLines GetTypeNames(TSourceLanguageKind language) {
    TLines names = TypePresets().GetPresets(language);
    auto add = [&](const TLines& more) { names.insert(names.end(), more.begin(), more.end()); };
    add(TypeNamesHistory(language));
    add(CodeItemModel().CollectTypeNames(ClassKinds, language));
    add(CodeItemModel().CollectGlobalDelegateNames(language));
    return names;
}
