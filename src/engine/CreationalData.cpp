#include "engine/CreationalData.h"
#include "rtl/text/Format.h"
#include "rtl/text/Words.h"
#include "sourcemodel/languages/Languages.h"
#include "sourcemodel/model/CodeItemModel.h"

std::wstring TCreationalWizardMember::GetDefaultValue() const {
    auto* property = dynamic_cast<TPropertyItem*>(Member);
    return property ? property->DefaultStr : std::wstring();
}

static TMethodItem& AddMethod(TCodeItem& owner, const wchar_t* name, TMethodKind kind, TBindingKind binding) {
    auto& method = owner.Add<TMethodItem>();
    method.Name = name;
    method.MethodKind = kind;
    method.SetBindingKind(binding);
    method.Visibility = scPublic;
    return method;
}

static TMethodItem& AddDestructor(TCodeItem& owner, const TClassItem* item) {
    const bool isFinalizer = item && !item->IsCSharp() && !item->GetLanguage().IsDelphi();
    if (isFinalizer) return AddMethod(owner, L"Finalize", mkDestructor, bkStatic);
    return AddMethod(owner, L"Destroy", mkDestructor, bkOverride);
}

TCreationalWizardData::TCreationalWizardData(TClassItem* item, TDesignerInterface& designer)
    : Designer(designer), Item(item), NewDestructor(AddDestructor(Candidates, item)),
      NewConstructor(AddMethod(Candidates, L"Create", mkConstructor, bkStatic)) {}

static bool IsReadOnly(TMemberItem& member) {
    if (auto* field = dynamic_cast<TFieldItem*>(&member))
        return field->FieldKind == fkConst || (field->FieldKind == fkStatic && field->Directives.Has(foReadOnly));
    auto* property = dynamic_cast<TPropertyItem*>(&member);
    if (!property) return false;
    const bool isWhole = !property->IsCSharp() && property->ReadSpec.empty();   // Chrome's have a field of their own
    return property->HasDirective(prArray) || (property->WriteSpec.empty() && !isWhole);
}

static bool IsStatic(const TClassItem& item) { return item.IsCSharp() && item.GetModifiers().Has(mdStatic); }

// An object's constructor would set it again for each new one.
static bool IsOfAllObjects(TMemberItem& member) {
    auto* field = dynamic_cast<TFieldItem*>(&member);
    auto* owner = dynamic_cast<TClassItem*>(member.Parent);
    const bool isStatic = field ? field->FieldKind == fkStatic : member.GetModifiers().Has(mdStatic);
    return isStatic && owner && !IsStatic(*owner);
}

static bool IsSetByConstructors(TMemberItem& member) {
    const bool isExplicit = member.IsCSharp() && member.GetLanguage().Validator().SplitQualifiedName(member.Name);
    return !isExplicit && !IsReadOnly(member) && !IsOfAllObjects(member);
}

void TCreationalWizardData::AddMembers(TCodeItems kinds) {
    auto* item = GetClassItem();
    if (!item) return;
    for (auto& child : item->Children) {
        auto* member = dynamic_cast<TMemberItem*>(child.get());
        if (!member || !kinds.Has(member->Kind) || !IsSetByConstructors(*member)) continue;
        for (auto name : SplitWords(member->Name, L", "))   // fields that are declared together are one item
            Members.emplace_back(*member).MemberName = name;
    }
}

std::wstring TCreationalWizardData::GetConstructionCode() const {
    std::wstring code;
    for (auto& member : Members)
        if (!member.ConstructionCode.empty()) code += member.ConstructionCode + L"\r\n";
    return code;
}

std::wstring TCreationalWizardData::GetDestructionCode() const {
    std::wstring code;
    for (auto& member : Members)
        if (!member.DestructionCode.empty()) code = member.DestructionCode + L"\r\n" + code;
    return code;
}

// A parameter without a default value can't stand behind one that has it, nor behind a parameter array.
static size_t PlaceForParams(const TParamList& list) {
    auto isArray = [](auto& param) { return param.Modifier == pmParams; };
    auto array = std::find_if(list.Items.begin(), list.Items.end(), isArray);
    return std::min(size_t(list.FirstDefaultIndex()), size_t(array - list.Items.begin()));
}

void TCreationalWizardData::AddConstructorParams(TProcItem& method,
                                                 const std::vector<TCreationalWizardMember>& members) {
    auto list = method.NewParamList();
    const size_t former = list.Items.size();
    size_t place = PlaceForParams(list);
    for (auto& member : members) {
        const bool isThere = list.IndexOf(member.ParamName) >= 0;
        if (!member.IsConstructorParam() || isThere) continue;
        list.CheckNoAttributes();
        TParam param{member.ParamModifier, member.ParamName, member.GetTypeName()};
        list.Items.insert(list.Items.begin() + std::ptrdiff_t(place), param);
        place++;
    }
    if (list.Items.size() > former) method.Parameters = list.GetDeclaration();
}

// Copies of those that the nearest ancestor with constructors has. One without parameters is what the new one is, too.
void TCreationalWizardData::FindInheritedConstructors(TClassItem& item) {
    auto removeAll = [this](auto unwanted) {
        for (size_t i = Candidates.Children.size(); i-- > 0;) {
            auto& method = static_cast<TMethodItem&>(*Candidates.Children[i]);
            if (&method != &NewConstructor && &method != &NewDestructor && unwanted(method))
                Candidates.RemoveChild(method);
        }
    };
    Candidates.DetachedOwner = &item;   // whose language is theirs
    NewConstructor.DetachedOwner = &item;
    removeAll([](auto&) { return true; });
    CodeItemModel().CollectInheritedMethods(item, NewConstructor, Candidates);
    removeAll([](auto& method) {
        return method.GetBindingKind() == bkStatic && !method.HasDirective(pdStatic) && IsBlank(method.Parameters);
    });
    NewConstructor.MoveToLast();
}

void TCreationalWizardData::AddChoice(TChoices& choices, const TClassItem& item, TCodeItem* found) const {
    auto* method = dynamic_cast<TMethodItem*>(found);
    if (!method) return;
    auto text = Format(L"%s(%s)", item.IsCSharp() ? item.Name : method->Name,
                       TypeListOf(method->Parameters, item.GetLanguageKind()));
    if (method->GetBindingKind() != bkStatic) text = L"(override) " + text;
    if (method->Parent == &Candidates) text = L"new " + text;
    choices.push_back({text, method});
}

// Those of its objects, not of the class itself, unless that has no objects.
static std::vector<TCodeItem*> MethodsOf(const TCodeItem& owner, TMethodKind kind, bool ofStaticClass = false) {
    std::vector<TCodeItem*> methods;
    owner.CollectItems(methods, ckMethod, false);   // not those of nested types
    std::erase_if(methods, [&](auto* item) {
        auto& method = static_cast<TMethodItem&>(*item);
        return method.MethodKind != kind || method.HasDirective(pdStatic) != ofStaticClass || method.IsClassMethod();
    });
    return methods;
}

bool TCreationalWizardData::HasConstructorLike(const TMethodItem& constructor) const {
    auto* item = GetClassItem();
    if (!item) return false;
    const auto signature = constructor.GetParamSignature();
    return std::ranges::any_of(MethodsOf(*item, mkConstructor, IsStatic(*item)), [&](auto* each) {
        auto& known = static_cast<TMethodItem&>(*each);
        return (item->IsCSharp() || known.SameName(constructor.Name)) && known.GetParamSignature() == signature;
    });
}

TCreationalWizardData::TChoices TCreationalWizardData::ConstructorChoices() {
    TChoices choices{{L"none", nullptr}};
    auto* item = GetClassItem();
    if (!item || !item->Classifier().MethodKinds.Has(mkConstructor)) return choices;
    FindInheritedConstructors(*item);
    NewConstructor.SetDirective(pdStatic, IsStatic(*item));
    if (Designer.IsDesignClass(item->Name))
        AddChoice(choices, *item, item->FindChild(Designer.GetCreateHandlerName(), ckMethod));
    for (auto* method : MethodsOf(*item, mkConstructor, IsStatic(*item)))
        AddChoice(choices, *item, method);
    for (auto* method : MethodsOf(Candidates, mkConstructor, IsStatic(*item)))   // the plain one may get parameters
        if (method == &NewConstructor || !HasConstructorLike(static_cast<TMethodItem&>(*method)))
            AddChoice(choices, *item, method);
    return choices;
}

TCreationalWizardData::TChoices TCreationalWizardData::DestructorChoices() {
    TChoices choices{{L"none", nullptr}};
    auto* item = GetClassItem();
    if (!item || item->ClassKind() == clRecord || !item->Classifier().MethodKinds.Has(mkDestructor)) return choices;
    NewDestructor.DetachedOwner = item;
    if (Designer.IsDesignClass(item->Name))
        AddChoice(choices, *item, item->FindChild(Designer.GetDestroyHandlerName(), ckMethod));
    auto destructors = MethodsOf(*item, mkDestructor);
    for (auto* method : destructors)
        AddChoice(choices, *item, method);
    if (destructors.empty()) choices.push_back({L"new destructor", &NewDestructor});
    return choices;
}
