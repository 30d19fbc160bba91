#include "refactoring/templates/CreationalTemplates.h"
#include "engine/text/CodeReader.h"
#include "refactoring/templates/Macros.h"
#include "rtl/system/Services.h"
#include "shared/files/DefaultFiles.h"
#include "shared/files/Paths.h"
#include "sourcemodel/cache/ModuleTexts.h"
#include "sourcemodel/languages/Languages.h"
#include "sourcemodel/model/Module.h"
#include "sourcemodel/services/DataTypes.h"
#include "sourcemodel/services/NamedTypes.h"
#include "sourcemodel/services/PascalRecords.h"
#include "sourcemodel/services/Preferences.h"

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
    TStringList templates = ReadUserSection(FileName(), section,
                                            language == lanPascal ? PascalSpelling : TNameSpelling());
    templates.SetCaseSensitive(language == lanCSharp);
    return templates;
}

// The keys of types that have no line of their own
static constexpr const wchar_t *AnyType = L".default.", *Interfaces = L".interface.", *Records = L".struct.";

// An empty line of a key says that its types need no code.
static std::wstring CodeOf(TSourceLanguageKind language, const wchar_t* kind, const std::wstring& memberName,
                           const std::wstring& typeName, const wchar_t* key = AnyType) {
    auto templates = Templates(language, kind);
    auto code = templates.Value(typeName);
    const bool hasKey = std::ranges::any_of(templates,
                                            [=](auto& line) { return line.starts_with(std::wstring(key) + L'='); });
    if (code.empty()) code = templates.Value(hasKey ? key : AnyType);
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

// Types of Delphi's units that are neither records nor objects
static bool IsLibraryValue(const std::wstring& type) {
    static const TLines names = SplitDelimited(
        L"DWORD HWND NativeInt NativeUInt RawByteString TAlign TAlignment TAnchors TBorderStyle TBytes TCaption "
        L"TCloseEvent TCloseQueryEvent TColor TCursor TDate TDateTime TFileName TFontStyles THandle TImageIndex "
        L"TKeyEvent TKeyPressEvent TModalResult TMouseButton TMouseEvent TMouseMoveEvent TNotifyEvent TPixelFormat "
        L"TShiftState TShortCut TThreadMethod TThreadPriority TTime TWindowState Text TextFile UInt64 UnicodeString "
        L"UTF8String WideString",
        L' ');
    const auto name = Chrome().Validator().UnqualifiedName(type);
    return std::ranges::any_of(names, [&](auto& each) { return SameText(each, name); });
}

// "TNames = array of string;" is no item of the model. Empty: the module has no such type.
static std::wstring PlainTypeIn(const TModuleItem& module, const std::wstring& name) {
    std::wstring text;
    try {
        text = ModuleTexts().LoadFileText(module.FileName);
    } catch (const EError&) {
        return {};
    }
    TCodeReader reader(SplitLines(text), lanPascal, {}, {tkComment, tkDirective});
    while (reader.Next() != tkEnd) {
        if (!reader.IsWord(name) || reader.Next() == tkEnd || !reader.Is(L"=")) continue;
        std::wstring type;
        while (reader.Next() != tkEnd && !reader.Is(L";"))
            if (!reader.IsWord(L"type")) type.append(reader.Token()) += L' ';
        return TrimRight(type);
    }
    return {};
}

// What a destructor has to do with a type's values; null: nothing.
static const wchar_t* DestructionKey(const TModuleItem& module, const std::wstring& type, int aliases = 0) {
    TCodeReader reader(SplitLines(type), lanPascal, {}, {tkComment, tkDirective});
    reader.Next();
    const bool hasName = reader->TokenKind == tkWord && !Chrome().IsReservedWord(reader.Token());
    const bool hasSize = reader.Next() != tkEnd && !reader->IsAny(L".<");   // string[7]
    if (!hasName || hasSize || DataTypeOfName(lanPascal, type) != dtUserDefined) return nullptr;
    if (IsLibraryValue(type) && !FindNamedType(module, type, ClassKinds)) return nullptr;
    if (IsPascalRecord(module, type)) return Records;

    static constexpr std::pair<TCodeItems, const wchar_t*> known[] = {{ckClass, AnyType},
                                                                      {ckInterface, Interfaces},
                                                                      {DelegateKinds + ckEnum, nullptr}};
    for (auto& [kinds, key] : known)
        if (FindNamedType(module, type, kinds) || !FindNamedTypeElsewhere(module, type, kinds).empty()) return key;
    const auto plain = aliases < 10 ? PlainTypeIn(module, type) : std::wstring();
    if (!plain.empty()) return DestructionKey(module, plain, aliases + 1);
    return PreferencesOf(lanPascal).HasInterfacePrefix(Chrome().Validator().UnqualifiedName(type)) ? Interfaces
                                                                                                   : AnyType;
}

std::wstring GetDestructionCode(TSourceLanguageKind language, const std::wstring& memberName,
                                const std::wstring& typeName, const TModuleItem* module) {
    const auto* key = language == lanPascal && module ? DestructionKey(*module, typeName) : AnyType;
    const bool hasOwnLine = !Templates(language, Destruction).Value(typeName).empty();
    if (!key && !hasOwnLine) return {};
    return CodeOf(language, Destruction, memberName, typeName, key ? key : AnyType);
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
