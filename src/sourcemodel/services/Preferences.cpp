#include "sourcemodel/services/Preferences.h"
#include "rtl/text/Letters.h"
#include "sourcemodel/languages/Languages.h"

TPreferences::TPreferences(TSourceLanguageKind language) : Language(language) {
    if (language != lanCSharp) return;
    ClassPrefix = StructPrefix = StateFieldPrefix = L"";
    DefaultReadAccess = DefaultWriteAccess = rwMethod;
    PropStateField = true;
    PropWriteSnippet = L"Ext. Write Code";
    StateFieldCase = sfcCamelCase;
    EventDispatchPrefix = L"Do";
    EventDispatchVisibility = scStrictProtected;
    AutoModuleNameFormat = L"%s";
}

TPreferences& PreferencesOf(TSourceLanguageKind language) {
    static TPreferences all[] = {TPreferences(lanUndefined), TPreferences(lanPascal), TPreferences(lanCSharp)};
    return all[language];
}

void ApplyHostModeToAll() {
    for (auto language : {lanUndefined, lanPascal, lanCSharp})
        PreferencesOf(language).SetHostMode(true);
}

std::wstring TPreferences::InterfacePrefix() const {
    std::lock_guard lock(ParsingLock());
    return Interface;
}

void TPreferences::SetInterfacePrefix(const std::wstring& prefix) {
    std::lock_guard lock(ParsingLock());
    Interface = prefix;
}

bool TPreferences::HasInterfacePrefix(std::wstring_view name) const {
    const auto prefix = InterfacePrefix();
    return !prefix.empty() && name.size() > prefix.size() && name.starts_with(prefix) &&
           !(name[prefix.size()] >= L'a' && name[prefix.size()] <= L'z');
}

static TVisibility OfferedInPascal(TVisibility visibility) {
    return Chrome().ValidVisibility(visibility, Chrome().GetVisibilities());
}

TVisibility TPreferences::AccessVisibility() const { return OfferedInPascal(Access); }
TVisibility TPreferences::StateFieldVisibility() const {
    return Language == lanCSharp ? StateField : OfferedInPascal(StateField);
}

std::wstring TPreferences::ModifiersOrder() const {
    return Language == lanCSharp ? CSharp().GetModifiersOrder() : Order;
}

void TPreferences::SetModifiersOrder(const std::wstring& order) {
    Order = order;
    if (Language == lanCSharp) CSharp().SetModifiersOrder(order);
}

void TPreferences::SetHostMode(bool value) {
    if (InHost == value) return;
    InHost = value;
    if (!value) return;
    DefaultWriteAccess = rwMethod;
    PropWriteCode = PropExtWriteCode = true;
}

static void Recase(std::wstring& name, TStateFieldCase letters) {
    if (letters == sfcCamelCase && !name.empty()) name[0] = LowerLetter(name[0]);
    if (letters == sfcLowerCase) std::transform(name.begin(), name.end(), name.begin(), LowerLetter);
    if (letters == sfcUpperCase) std::transform(name.begin(), name.end(), name.begin(), UpperLetter);
}

std::wstring WithPrefix(const std::wstring& prefix, std::wstring_view name) {
    const bool isEscaped = !prefix.empty() && (name.starts_with(L'&') || name.starts_with(L'@'));
    return prefix + std::wstring(name.substr(isEscaped));
}

std::wstring TPreferences::StateFieldName(std::wstring_view propertyName) const {
    std::wstring name(propertyName);
    if (Language == lanCSharp) {
        name.erase(0, name.rfind(L'.') + 1);   // of an explicit implementation
        Recase(name, StateFieldCase);
    }
    name = WithPrefix(StateFieldPrefix, name);
    const bool isTaken = name == propertyName || name == L"value" || name == L"object" || CSharp().IsReservedWord(name);
    return isTaken ? WithPrefix(L"_", name) : name;   // by the property, by what its setter gets, or by the language
}

size_t LengthOfFieldMark(std::wstring_view name) {
    const size_t mark = name.starts_with(L"m_") ? 2 : name.starts_with(L'_') || name.starts_with(L'@');
    return mark < name.size() && !(name[mark] >= '0' && name[mark] <= '9') ? mark : 0;
}

std::wstring TPreferences::StripStateFieldPrefix(std::wstring_view fieldName) const {
    std::wstring name(fieldName);
    size_t prefix = StateFieldPrefix.size();
    // "Fähre" and "F1" are words
    auto goesOn = [](wchar_t c) { return UpperLetter(c) != c || (c >= '0' && c <= '9'); };
    const bool prefixed = name.size() > prefix && name.starts_with(StateFieldPrefix) && !goesOn(name[prefix]);
    const size_t mark = Language == lanCSharp ? LengthOfFieldMark(name) : 0;
    name.erase(0, std::max(prefixed ? prefix : 0, mark));
    if ((mark || StateFieldCase == sfcCamelCase) && !name.empty()) name[0] = UpperLetter(name[0]);
    return name;
}

std::wstring TPreferences::FieldParamName(std::wstring_view fieldName) const {
    return WithPrefix(FieldParamPrefix, StripStateFieldPrefix(fieldName));
}

std::vector<TPublished> TPreferences::Published() {
    using T = TPreferences;
    auto all =
        Publish<&T::ApplyPropCats, &T::AutoDeriveModuleName, &T::AutoModuleNameFormat, &T::ClassPrefix,
                &T::DefaultReadAccess, &T::DefaultWriteAccess, &T::EventDispatchBinding, &T::EventDispatchPrefix,
                &T::EventDispatchVisibility, &T::EventhandlerVisibility, &T::FieldParamPrefix, &T::InstrumentedMethods,
                &T::InterfaceRoot, &T::IntfCallConvention, &T::MulticastAddPrefix, &T::MulticastMethodVisibility,
                &T::MulticastRemovePrefix, &T::MulticastUsesEventVisibility, &T::NewMethodSnippet,
                &T::PropConstWriteParam, &T::PropExtWriteCode, &T::PropReadCode, &T::PropReadSnippet,
                &T::PropStateField, &T::PropWriteCode, &T::PropWriteParam, &T::PropWriteSnippet, &T::ReadMethodPrefix,
                &T::StateFieldCase, &T::StateFieldPrefix, &T::StructPrefix, &T::UsingInModule, &T::WriteMethodPrefix>(
            this);
    auto add = [&](const wchar_t* name, auto get, auto set) { all.push_back(Property(name, get, set)); };
    add(
        L"AccessVisibility", [this] { return AccessVisibility(); }, [this](TVisibility v) { SetAccessVisibility(v); });
    add(
        L"StateFieldVisibility", [this] { return StateFieldVisibility(); },
        [this](TVisibility v) { SetStateFieldVisibility(v); });
    add(
        L"InterfacePrefix", [this] { return Interface; },
        [this](const std::wstring& prefix) { SetInterfacePrefix(prefix); });
    add(
        L"ModifiersOrder", [this] { return ModifiersOrder(); },
        [this](const std::wstring& order) { SetModifiersOrder(order); });

    // For the option pages: the same choices in other words
    add(
        L"EmptyInterfaceRoot", [this] { return InterfaceRoot == irUnspecified; },
        [this](bool empty) {
            if (empty != (InterfaceRoot == irUnspecified)) InterfaceRoot = empty ? irUnspecified : irIInterface;
        });
    constexpr std::wstring_view place = L"[Class]";
    auto replace = [](std::wstring text, std::wstring_view from, std::wstring_view to) {
        size_t at = text.find(from);
        return at == text.npos ? text : text.replace(at, from.size(), to);
    };
    add(
        L"_AutoModuleNameFmt", [=, this] { return replace(AutoModuleNameFormat, L"%s", place); },
        [=, this](const std::wstring& format) { AutoModuleNameFormat = replace(format, place, L"%s"); });

    const struct {
        std::wstring_view Name;
        bool Stored;
    } rules[] = {
        {L"ApplyPropCats", !InHost},
        {L"AutoDeriveModuleName", !InHost},
        {L"AutoModuleNameFormat", !InHost},
        {L"_AutoModuleNameFmt", false},
        {L"EventhandlerVisibility", InHost},
        {L"InstrumentedMethods", !InHost},
        {L"ModifiersOrder", !InHost && Language == lanCSharp},
        {L"NewMethodSnippet", !InHost && Language == lanCSharp},
        {L"StateFieldCase", Language == lanCSharp},
        {L"UsingInModule", InHost && Language == lanCSharp},
    };
    for (auto& property : all)
        for (auto& rule : rules)
            if (property.Name == rule.Name && !rule.Stored) property.Stored = [] { return false; };
    return all;
}
