#pragma once
#include "rtl/settings/Properties.h"
#include "shared/EngineDefs.h"

enum TStateFieldCase : uint8_t { sfcUnchanged, sfcCamelCase, sfcLowerCase, sfcUpperCase };

// How new code is written in one language.
class TPreferences : public TPersistent {
public:
    explicit TPreferences(TSourceLanguageKind language);
    const TSourceLanguageKind Language;

    std::wstring ClassPrefix = L"T", StructPrefix = L"T";
    std::wstring InterfacePrefix() const;   // the parser's thread asks for it too
    void SetInterfacePrefix(const std::wstring& prefix);
    bool HasInterfacePrefix(std::wstring_view typeName) const;   // unlike "Item" with "I"
    TInterfaceRoot InterfaceRoot = irUnspecified;
    TCallConvention IntfCallConvention = ccStdCall;

    // Properties and what stands behind them
    TRWAccess DefaultReadAccess = rwField, DefaultWriteAccess = rwField;
    std::wstring ReadMethodPrefix = L"Get", WriteMethodPrefix = L"Set";
    TVisibility AccessVisibility() const;
    TVisibility StateFieldVisibility() const;
    void SetAccessVisibility(TVisibility visibility) { Access = visibility; }
    void SetStateFieldVisibility(TVisibility visibility) { StateField = visibility; }
    bool PropStateField = false;
    bool PropReadCode = true, PropWriteCode = true, PropExtWriteCode = false;
    bool PropConstWriteParam = true;
    std::wstring PropWriteParam = L"Value";
    std::wstring SetterParam() const { return PropWriteParam.empty() ? L"Value" : PropWriteParam; }
    std::wstring PropReadSnippet = L"Read Code", PropWriteSnippet = L"Write Code";
    std::wstring NewMethodSnippet;

    // Names made from names: Count, FCount, ACount
    std::wstring StateFieldPrefix = L"F", FieldParamPrefix = L"A";
    TStateFieldCase StateFieldCase = sfcUnchanged;
    std::wstring StateFieldName(std::wstring_view propertyName) const;
    std::wstring StripStateFieldPrefix(std::wstring_view fieldName) const;
    std::wstring FieldParamName(std::wstring_view fieldName) const;

    // Events
    TBindingKind EventDispatchBinding = bkStatic;
    std::wstring EventDispatchPrefix;
    TVisibility EventDispatchVisibility = scProtected;
    TVisibility EventhandlerVisibility = scStrictPrivate;
    std::wstring MulticastAddPrefix = L"add_", MulticastRemovePrefix = L"remove_";
    TVisibility MulticastMethodVisibility = scPublic;
    bool MulticastUsesEventVisibility = true;

    // Modules
    bool AutoDeriveModuleName = false;
    std::wstring AutoModuleNameFormat = L"%ss";   // of the name of its class
    bool UsingInModule = true;
    bool ApplyPropCats = false;
    bool InstrumentedMethods = false;

    std::wstring ModifiersOrder() const;   // of the language itself in C#
    void SetModifiersOrder(const std::wstring& order);

    bool HostMode() const { return InHost; }   // inside the host some choices are not offered, and not stored
    void SetHostMode(bool value);

    std::vector<TPublished> Published() override;

private:
    std::wstring Interface = L"I";
    TVisibility Access = scStrictPrivate, StateField = scStrictPrivate;
    std::wstring Order;
    bool InHost = false;
};

TPreferences& PreferencesOf(TSourceLanguageKind);
size_t LengthOfFieldMark(std::wstring_view fieldName);   // in C#: 1 of _size and @event, 2 of m_size
std::wstring WithPrefix(const std::wstring& prefix, std::wstring_view name);   // of &end: Fend
void ApplyHostModeToAll();
