#include "engine/editor/PropertyLinks.h"
#include "sourcemodel/services/Preferences.h"
#include "sourcemodel/tokens/CodeText.h"

void TPropertyLinks::Update() {
    Clear();
    Resolve();
    HasStateField = Read.Kind == rwField || Write.Kind == rwField;
    if (!HasStateField) FindStateField();
    SetAccessOwners();
    Resolved = true;
}

void TPropertyLinks::Clear() {
    Read = Write = {};
    HasStateField = false;
    StateField = nullptr;
}

void TPropertyLinks::SetAccessOwners() {
    for (TCodeItem* item : {Read.Item, Write.Item, static_cast<TCodeItem*>(StateField)})
        if (auto* member = dynamic_cast<TMemberItem*>(item)) member->PropRef = &Property;
}

void TPropertyLinks::FindStateField() {
    auto* owner = OwnerClass();
    auto* field = owner ? owner->FindChild(Property.GetStateFieldName(), ckField) : nullptr;
    if (!field || !IsStateField(*field)) return;
    StateField = static_cast<TFieldItem*>(field);
    HasStateField = true;
}

bool TPascalPropertyLinks::IsStateField(const TCodeItem& item) const {
    auto* field = dynamic_cast<const TFieldItem*>(&item);
    return field && !Property.HasDirective(prArray) && !Property.HasDirective(prIndex) &&
           SameText(field->Name, Property.GetStateFieldName()) &&
           SameText(field->GetDataName(), Property.GetDataName());
}

void TPascalPropertyLinks::Resolve() {
    SetterValueIsConst = false;
    SetterValueName = PreferencesOf(lanPascal).SetterParam();
    auto setterParams = Property.ArrayStr + L";Value:" + Property.GetDataName();
    Read = Find(Property.ReadSpec, Property.ArrayStr, Property.GetReadMethodName(), &TPascalPropertyLinks::IsGetter);
    Write = Find(Property.WriteSpec, setterParams, Property.GetWriteMethodName(), &TPascalPropertyLinks::IsSetter);
}

TPropertyAccess TPascalPropertyLinks::Find(const std::wstring& spec, const std::wstring& indexerParams,
                                           const std::wstring& accessorName,
                                           bool (TPascalPropertyLinks::*isAccessor)(const TMethodItem&)) {
    TPropertyAccess access;
    if (spec.empty()) return access;
    access.Kind = rwCustom;
    auto* owner = OwnerClass();
    access.Item = owner ? owner->FindChild(spec, {ckField, ckMethod, ckProperty, ckEvent}) : nullptr;
    if (access.Item && IsStateField(*access.Item)) {
        access.Kind = rwField;
        StateField = static_cast<TFieldItem*>(access.Item);
        return access;
    }
    auto* method = dynamic_cast<TMethodItem*>(access.Item);
    if (method && Property.IsIndexer()) {
        bool unique = true;
        access.Item = method = owner->FindMethodOverload(spec, indexerParams, unique);
    }
    if (!method || !SameText(method->Name, accessorName) || !(this->*isAccessor)(*method)) return access;
    access.Kind = rwMethod;
    access.Method = method;
    return access;
}

bool TPascalPropertyLinks::IsGetter(const TMethodItem& method) {
    if (Property.HasDirective(prArray)) return ValueParam(method).has_value();
    return SameText(method.GetDataName(), Property.GetDataName()) &&
           (!Property.HasDirective(prIndex) || SameCode(method.Parameters, L"Index:Integer", lanPascal));
}

bool TPascalPropertyLinks::IsSetter(const TMethodItem& method) {
    auto value = ValueParam(method);
    if (!value) return false;
    SetterValueName = value->Name;
    SetterValueIsConst = value->Modifier == pmConst;
    return true;
}

// The last parameter, when those before it fit the property.
std::optional<TParam> TPascalPropertyLinks::ValueParam(const TMethodItem& method) const {
    TParamList list(lanPascal);
    try {
        list.Parse(method.Parameters);
    } catch (const EError&) {
        return {};
    }
    auto& params = list.Items;
    if (params.empty()) return {};
    if (!Property.HasDirective(prIndex)) return params.back();
    if (params.size() < 2) return {};
    auto& index = params[params.size() - 2];
    bool fits = SameText(index.Name, L"Index") && SameText(index.TypeName, L"Integer") && index.Modifier == pmNone &&
                index.DefaultValue.empty();
    return fits ? std::optional(params.back()) : std::nullopt;
}

void TPascalPropertyEditLinks::Clear() {
    TPascalPropertyLinks::Clear();
    ReadBinding = WriteBinding = bkStatic;
    ReadVisibility = WriteVisibility = scDefault;
    GetterSnippet.clear();
    SetterSnippet.clear();
}

void TPascalPropertyEditLinks::Update() {
    TPascalPropertyLinks::Update();
    auto take = [](const TMethodItem* method, TBindingKind& binding, TVisibility& visibility) {
        if (!method) return;
        binding = method->IsAbstract() ? bkAbstract : method->GetBindingKind();
        visibility = method->Visibility;
    };
    take(Read.Method, ReadBinding, ReadVisibility);
    take(Write.Method, WriteBinding, WriteVisibility);
}

bool TCSharpPropertyLinks::IsStateField(const TCodeItem& item) const {
    auto* field = dynamic_cast<const TFieldItem*>(&item);
    return field && !Property.HasDirective(prArray) && field->Name == Property.GetStateFieldName() &&
           field->GetDataName() == Property.GetDataName();
}

void TCSharpPropertyLinks::Resolve() {
    auto find = [&](const std::wstring& spec) {
        TPropertyAccess access;
        if (spec.empty()) return access;
        access.Item = Property.FindChildByScopedName(spec);   // its own get and set blocks
        access.Method = dynamic_cast<TMethodItem*>(access.Item);
        access.Kind = access.Method ? rwMethod : rwCustom;
        return access;
    };
    Read = find(Property.ReadSpec);
    Write = find(Property.WriteSpec);
}

void TCSharpPropertyLinks::AssignMatching(const TCSharpPropertyLinks* other) {
    Clear();
    if (!other) return;
    if (other->Property.Name != Property.Name || other->Property.GetDataName() != Property.GetDataName())
        throw EAbort();
    Read = other->Read;
    Write = other->Write;
    HasStateField = other->HasStateField;
    StateField = other->StateField;
}

void TCSharpPropertyEditLinks::Clear() {
    TCSharpPropertyLinks::Clear();
    GetterSnippet.clear();
    SetterSnippet.clear();
}

template <class T> static std::unique_ptr<TPropLinksData> Make(TPropertyItem& property) {
    return std::make_unique<T>(property);
}

void RegisterPropertyLinks() {
    TPropLinksData::Register(lanPascal, Make<TPascalPropertyLinks>);
    TPropLinksData::Register(lanCSharp, Make<TCSharpPropertyLinks>);
}
