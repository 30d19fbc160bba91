#include "sourcemodel/model/Types.h"
#include "sourcemodel/languages/CSharpKinds.h"
#include "sourcemodel/languages/Languages.h"
#include "sourcemodel/model/Module.h"
#include "sourcemodel/model/PropertyItems.h"
#include "sourcemodel/services/ParamLists.h"
#include "sourcemodel/services/Preferences.h"

// A type is listed from its first place in a module on.

TTypeItem::~TTypeItem() { LeaveModule(); }

void TTypeItem::LeaveModule() {
    if (ListedIn) std::erase(ListedIn->Types, this);
    ListedIn = nullptr;
}

void TTypeItem::EnterModule(TModuleItem& module) {
    if (ListedIn != &module) {
        LeaveModule();
        module.Types.push_back(this);
        ListedIn = &module;
    }
    TCodeItem::EnterModule(module);
}

bool ContainsTypeDeclarations(const TCodeItem& item) {
    const TCodeItems types = ClassKinds + DelegateKinds + TCodeItems{ckEnum, ckUnhandledType};
    return std::any_of(item.Children.begin(), item.Children.end(), [=](auto& child) {
        auto* section = dynamic_cast<TCodeSectionItem*>(child.get());
        return types.Has(child->Kind) || (section && section->SectionKind == cskType);
    });
}

// Classes

// Dialogs write the names back, so also those are kept that the language can't read.
static TLines NamesIn(const TCodeItem& item, std::wstring_view list) {
    TLines names;
    auto& validator = item.GetLanguage().Validator();
    if (!validator.SplitNameList(list, names)) validator.TIdentifierValidator::SplitNameList(list, names);
    return names;
}

static std::wstring ListOf(const TLines& names) {
    std::wstring list;
    for (auto& name : names)
        list += (list.empty() ? L"" : L", ") + Trim(name);
    return list;
}

static bool Lists(const TCodeItem& item, std::wstring_view list, std::wstring_view name) {
    auto names = NamesIn(item, list);
    return std::any_of(names.begin(), names.end(), [&](auto& n) { return item.GetLanguage().SameIdentifier(n, name); });
}

const TClassifierKind& TClassItem::Classifier() const {
    const bool isStatic = Class == clClass && Directives.Has(cldStatic);
    return isStatic && IsCSharp() ? CSharpStaticClassifier() : GetLanguage().GetClassifier(Class);
}

void TClassItem::SetStub(bool value) {
    IsStub = value;
    if (value) LineNr = -1;
}

bool TClassItem::HasVariantPart() const {
    return Class == clRecord &&
           std::any_of(Children.begin(), Children.end(), [](auto& child) { return child->Kind == ckVariantSection; });
}

bool TClassItem::HasAncestor(std::wstring_view name) const {
    return !name.empty() && (GetLanguage().SameIdentifier(Ancestor, name) || Lists(*this, AdditionalAncestors, name));
}

void TClassItem::ChangeAncestor(const std::wstring& name) {
    TLines others = GetAdditionalAncestorList();
    auto isNew = [&](const std::wstring& other) { return GetLanguage().SameIdentifier(other, name); };
    std::ranges::replace_if(others, isNew, Ancestor);
    std::erase(others, L"");
    SetAdditionalAncestorList(others);
    Ancestor = name;
}

std::wstring TClassItem::AncestorText() const {
    TLines parts{Ancestor};
    if (Classifier().MultipleAncestors) parts.push_back(AdditionalAncestors);
    if (SupportsInterfaces()) parts.push_back(Interfaces);
    std::erase(parts, L"");
    return ListOf(parts);
}

TLines TClassItem::GetAdditionalAncestorList() const {
    return Classifier().MultipleAncestors ? NamesIn(*this, AdditionalAncestors) : TLines();
}
TLines TClassItem::GetInterfaceList() const { return SupportsInterfaces() ? NamesIn(*this, Interfaces) : TLines(); }
void TClassItem::SetAdditionalAncestorList(const TLines& names) { AdditionalAncestors = ListOf(names); }
void TClassItem::SetInterfaceList(const TLines& names) { Interfaces = ListOf(names); }

bool TClassItem::ImplementsInterface(std::wstring_view name) const {
    return SupportsInterfaces() && Lists(*this, Interfaces, name);
}

std::wstring TClassItem::GetTypePrefix() const {
    auto& preferences = PreferencesOf(GetLanguageKind());
    if (Class == clInterface) return preferences.InterfacePrefix();
    return Class == clRecord ? preferences.StructPrefix : preferences.ClassPrefix;
}

std::wstring TClassItem::GetNameWithoutPrefix(bool stripGeneric) const {
    auto name = stripGeneric ? GetLanguage().Validator().RemoveGenericSuffix(Name) : Name;
    size_t length = GetTypePrefix().size();
    bool prefixed = name.size() > length && name.starts_with(GetTypePrefix()) &&
                    !(name[length] >= 'a' && name[length] <= 'z');
    return prefixed ? name.substr(length) : name;
}

std::wstring TClassItem::GetInstanceName() const {
    auto name = GetNameWithoutPrefix(true);
    return SameText(name, Name) ? L"A" + name : name;
}

TMethodItem* TClassItem::FindMethodOverload(std::wstring_view name, const std::wstring& parameters,
                                            bool& unique) const {
    auto signature = ParamSignature(parameters, GetLanguageKind());
    TMethodItem *first = nullptr, *match = nullptr;
    int matches = 0;
    for (auto& child : Children) {
        if (child->Kind != ckMethod || !child->SameName(name)) continue;
        auto* method = static_cast<TMethodItem*>(child.get());
        if (!first) first = method;
        if (!GetLanguage().SameIdentifier(method->GetParamSignature(), signature)) continue;
        if (!match) match = method;
        matches++;
    }
    if (unique) return matches == 1 ? match : nullptr;
    unique = matches == 1;
    return match ? match : first;
}

void TClassItem::CollectMethodImpls(std::vector<TProcItem*>& list) const {
    for (auto& child : Children) {
        if (auto* type = dynamic_cast<TClassItem*>(child.get())) type->CollectMethodImpls(list);
        auto* method = dynamic_cast<TMethodItem*>(child.get());
        if (!method) continue;
        const std::vector<TProcItem*> bodies = method->Bodies();
        list.insert(list.end(), bodies.begin(), bodies.end());
    }
}

void TClassItem::UpdatePropertyLinks() {
    for (auto& child : Children)
        if (auto* property = dynamic_cast<TPropertyItem*>(child.get())) property->GetLinks().Update();
}

void TClassItem::EnsurePropertyLinks() {
    for (auto& child : Children)
        if (auto* property = dynamic_cast<TPropertyItem*>(child.get()); property && !property->GetLinks().Resolved)
            property->GetLinks().Update();
}

std::wstring TClassItem::GetDeclaration() const { return GetLanguage().GetClassDeclaration(*this); }

static void ValidateTypeRename(const TCodeItem& type, TCodeItemKind kind, const std::wstring& oldName,
                               const std::wstring& newName) {
    type.GetLanguage().Validator().ValidateTypeName(kind, newName);
    type.CheckNameClash(oldName, newName);
}

void TClassItem::ValidateRename(const std::wstring& oldName, const std::wstring& newName) const {
    ValidateTypeRename(*this, Kind, oldName, newName);
}

void TClassItem::AssignData(const TCodeItem& source) {
    TTypeItem::AssignData(source);
    if (auto* type = dynamic_cast<const TClassItem*>(&source)) {
        SetClassKind(type->Class);
        Ancestor = type->Ancestor;
        AdditionalAncestors = type->AdditionalAncestors;
        TypeText = type->TypeText;
        Interfaces = type->Interfaces;
        Directives = type->Directives;
    }
}

void TClassItem::Assign(const TCodeItem& source) {
    TTypeItem::Assign(source);
    CopyFields<&TClassItem::Warnings, &TClassItem::ForwardDecl>(*this, source);
}

std::vector<TPublished> TClassItem::Published() {
    auto list =
        Publish<&TClassItem::AdditionalAncestors, &TClassItem::Ancestor, &TClassItem::Directives,
                &TClassItem::ForwardDecl, &TClassItem::Interfaces, &TClassItem::Normalized, &TClassItem::Warnings>(
            this, TTypeItem::Published());
    for (auto* name : {L"GUID", L"HelperTarget", L"IOMetaData"})
        list.push_back(Property(name, TypeText));
    list.push_back(Property(
        L"ClassKind", [this] { return Class; }, [this](TClassKind kind) { SetClassKind(kind); }));
    list.push_back(Property(
        L"Stub", [this] { return Stub(); }, [this](bool value) { SetStub(value); }));
    return list;
}

// Enumerations

std::wstring TEnumItem::GetDeclaration() const { return GetLanguage().GetEnumDeclaration(*this); }

void TEnumItem::AssignData(const TCodeItem& source) {
    TTypeItem::AssignData(source);
    CopyFields<&TEnumItem::BaseType, &TEnumItem::Directives>(*this, source);
}

std::vector<TPublished> TEnumItem::Published() {
    return Publish<&TEnumItem::BaseType, &TEnumItem::Directives>(this, TTypeItem::Published());
}

std::wstring TEnumValueItem::GetDeclaration() const { return GetLanguage().GetEnumValueDeclaration(*this); }

void TEnumValueItem::AssignData(const TCodeItem& source) {
    TMemberItem::AssignData(source);
    CopyFields<&TEnumValueItem::Initializer>(*this, source);
}

std::vector<TPublished> TEnumValueItem::Published() {
    return Publish<&TEnumValueItem::Initializer>(this, TMemberItem::Published());
}

// Delegates

std::wstring TDelegateItem::GetDataName() const { return DataName.empty() && IsCSharp() ? L"void" : DataName; }
std::wstring TDelegateItem::GetDeclaration() const { return GetLanguage().GetDelegateDeclaration(*this); }

std::wstring TDelegateItem::GetSignature() const {
    auto result = MethodKind == mkProcedure ? L"" : GetDataName();
    return Name + L" (" + Parameters + L")" + (result.empty() ? L"" : L": " + result) + L";";
}

void TDelegateItem::ValidateRename(const std::wstring& oldName, const std::wstring& newName) const {
    ValidateTypeRename(*this, ckDelegate, oldName, newName);
}

void TDelegateItem::AssignData(const TCodeItem& source) {
    TTypeItem::AssignData(source);
    if (auto* type = dynamic_cast<const TDelegateItem*>(&source)) {
        Kind = type->Kind;
        DataName = type->GetDataName();
        CallConvention = type->CallConvention;
        MethodKind = type->MethodKind;
        Parameters = type->Parameters;
        OfObject = type->OfObject;
        Directives = type->Directives;
    }
}

std::vector<TPublished> TDelegateItem::Published() {
    auto list = Publish<&TDelegateItem::CallConvention, &TDelegateItem::Directives, &TDelegateItem::MethodKind,
                        &TDelegateItem::Parameters>(this, TTypeItem::Published());
    list.push_back(Property(
        L"DataName", [this] { return GetDataName(); }, [this](const std::wstring& name) { SetDataName(name); }));
    return list;
}
