#include "refactoring/templates/CreationalTemplates.h"
#include "refactoring/templates/Macros.h"
#include "rtl/system/Services.h"
#include "shared/files/DefaultFiles.h"
#include "shared/files/Paths.h"
#include "sourcemodel/services/DataTypes.h"

static constexpr const wchar_t *Construction = L".construction", *Destruction = L".destruction",
                               *DefaultValues = L".defaultvalues", *ParameterModifiers = L".parameter-modifiers";

static std::wstring FileName() { return SharedDataDir() + L"CreationalWizard.txt"; }

// The user has his own spelling of Pascal's simple types.
static std::wstring PascalSpelling(std::wstring_view typeName) {
    int type = DataTypeOfName(lanPascal, typeName);
    return type == dtUserDefined ? std::wstring(typeName) : DataTypeName(lanPascal, type);
}

static TStringList Templates(TSourceLanguageKind language, const wchar_t* kind) {
    auto section = std::wstring(LanguageDisplayName(language)) + kind;
    TStringList templates = ReadUserSection(FileName(), section, language == lanPascal ? PascalSpelling : TRename());
    templates.SetCaseSensitive(language == lanCSharp);
    return templates;
}

static std::wstring CodeOf(TSourceLanguageKind language, const wchar_t* kind, const std::wstring& memberName,
                           const std::wstring& typeName) {
    auto templates = Templates(language, kind);
    auto code = templates.Value(typeName);
    if (code.empty()) code = templates.Value(L".default.");
    return TrimRight(ExpandMacros(code, {{L"membername", memberName}, {L"typename", typeName}, {L"ctorparams", L""}}));
}

std::wstring GetConstructionCode(TSourceLanguageKind language, const std::wstring& memberName,
                                 const std::wstring& typeName) {
    return CodeOf(language, Construction, memberName, typeName);
}

std::wstring GetDefaultValueCode(TSourceLanguageKind language, const std::wstring& memberName,
                                 const std::wstring& typeName) {
    return CodeOf(language, DefaultValues, memberName, typeName);
}

std::wstring GetDestructionCode(TSourceLanguageKind language, const std::wstring& memberName,
                                const std::wstring& typeName) {
    return CodeOf(language, Destruction, memberName, typeName);
}

TParamModifier GetParameterModifier(TSourceLanguageKind language, const std::wstring& typeName) {
    return TextToParamModifier(CodeOf(language, ParameterModifiers, L"", typeName));
}

void EditCreationalTemplates() {
    for (auto language : {lanCSharp, lanPascal})
        for (auto* kind : {Construction, Destruction, DefaultValues, ParameterModifiers})
            Templates(language, kind);
    Programs().Open(FileName());
}
