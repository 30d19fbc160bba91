#include "refactoring/csharp/CSharpInterfaceWizard.h"
#include "refactoring/csharp/CSharpImportEditor.h"
#include "sourcemodel/cache/ModuleTexts.h"
#include "sourcemodel/model/CodeItemModel.h"
#include <set>

TCSharpInterfaceWizard::TCSharpInterfaceWizard(TCSharpImportEditor& text, TCSharpModuleEditor& owner, TClassItem& type,
                                               TClassItem& interfaceCopy)
    : TLWQInterfaceWizard(text, type, interfaceCopy), Text(text), Owner(owner) {
    FindRelatives();
}

std::vector<TClassItem*> TCSharpInterfaceWizard::TypesNamed(const std::wstring& arityName) {
    constexpr TCodeItems kinds{ckClass, ckRecord};
    std::vector<TClassItem*> types;
    auto take = [&](const TModuleItem& module) {
        for (auto* item : module.AllItems())
            if (kinds.Has(item->Kind) && item->LineNr >= 0 && item->GetArityName() == arityName)
                types.push_back(static_cast<TClassItem*>(item));
    };
    auto* own = Type.GetModule();
    if (own) take(*own);
    for (auto& place : CodeItemModel().FindTypes(lanCSharp, arityName, kinds, tsByName)) {
        if ((own && SameText(place.FileName, own->FileName)) || place.ModuleNameOnly) continue;
        try {
            const auto text = ModuleTexts().LoadFileText(place.FileName);
            OtherModules.push_back(NewExplorer(lanCSharp));
            OtherModules.back()->Explore(text);
            take(*OtherModules.back()->ModuleItem);
        } catch (const EError&) {   // it was there once
        }
    }
    return types;
}

void TCSharpInterfaceWizard::FindRelatives() {
    auto isHalf = [](const TClassItem& type) { return type.Directives.Has(cldPartial); };
    std::set<std::wstring> known;
    TLines names{Type.GetArityName()};
    for (size_t i = 0; i < names.size(); i++) {
        if (names[i].empty() || !known.insert(names[i]).second) continue;
        for (auto* type : TypesNamed(names[i])) {
            if (i == 0 && type != &Type && !(isHalf(*type) && isHalf(Type))) continue;
            if (type != &Type) Relatives.push_back(type);
            names.push_back(CSharp().Validator().UnqualifiedArityName(type->Ancestor));
        }
    }
}

bool TCSharpInterfaceWizard::HasRelativeWith(TMemberItem& member) const {
    return std::ranges::any_of(Relatives, [&](auto* type) {
        return std::ranges::any_of(type->Children, [&](auto& child) {
            const bool isNamedSo = child->Name == member.Name || child->Name == GetInterfaceName() + L"." + member.Name;
            return isNamedSo && child->Kind == member.Kind && Serves(static_cast<TMemberItem&>(*child), member);
        });
    });
}

// void IFoo.Run() of the class
std::vector<TLWQInterfaceWizard::TMappedMember> TCSharpInterfaceWizard::ExplicitMembers(TCodeItemKind kind) const {
    std::vector<TMappedMember> members;
    for (auto& child : Type.Children) {
        const auto name = CSharp().Validator().SplitQualifiedName(child->Name);
        if (child->Kind == kind && name.Qualifier == GetInterfaceName())
            members.push_back({static_cast<TMemberItem*>(child.get()), name.Name});
    }
    return members;
}

TMemberAction TCSharpInterfaceWizard::ActionForNew(TMemberItem& member) const {
    if (HasRelativeWith(member)) return maNone;
    const bool isTaken = Type.FindChildByScopedName(member.GetScopedName());
    return isTaken || Options().ExplicitlyImplementInterfaces ? maImplementExplicitly : maImplement;
}

// Through an interface. Explicit implementations say nothing of it.
static bool IsCallable(const TMemberItem& member) {
    return member.Visibility == scPublic && !member.GetModifiers().Has(mdStatic);
}

TMemberAction TCSharpInterfaceWizard::ActionForKnown(const TMemberMapItem& item) const {
    if (item.Match == mmByName && !IsCallable(*item.ClassMember)) return maImplementExplicitly;
    if (auto* method = dynamic_cast<TMethodItem*>(item.ClassMember))
        return method->GetBindingKind() == bkOverride ? maImplementExplicitly : maCorrect;
    return item.Match == mmByName && Options().ExplicitlyImplementInterfaces ? maImplementExplicitly : maCorrect;
}

bool TCSharpInterfaceWizard::Serves(TMemberItem& classMember, TMemberItem& interfaceMember) const {
    const bool isExplicit = bool(CSharp().Validator().SplitQualifiedName(classMember.Name));
    if (!isExplicit && !IsCallable(classMember)) return false;
    if (classMember.GetDataName() != interfaceMember.GetDataName()) return false;
    auto *method = dynamic_cast<TMethodItem*>(&classMember), *wanted = dynamic_cast<TMethodItem*>(&interfaceMember);
    if (method)
        return ParamSignatureWithDefaults(method->Parameters, lanCSharp) ==
               ParamSignatureWithDefaults(wanted->Parameters, lanCSharp);
    if (classMember.Kind == ckEvent) return true;
    auto& known = static_cast<TPropertyItem&>(classMember);
    auto& needed = static_cast<TPropertyItem&>(interfaceMember);
    auto has = [](const TPropertyAccess& access) { return access.Kind != rwNone; };
    auto& links = dynamic_cast<TCSharpPropertyLinks&>(known.GetLinks());
    auto& neededLinks = dynamic_cast<TCSharpPropertyLinks&>(needed.GetLinks());
    return known.GetArraySignature() == needed.GetArraySignature() && has(links.Read) >= has(neededLinks.Read) &&
           has(links.Write) >= has(neededLinks.Write);
}

void TCSharpInterfaceWizard::CorrectMethod(TMethodItem& method, const TMethodItem& wanted) {
    if (ParamSignatureWithDefaults(method.Parameters, lanCSharp) !=
        ParamSignatureWithDefaults(wanted.Parameters, lanCSharp))
        method.Parameters = wanted.Parameters;
    method.SetDataName(wanted.GetDataName());
    Owner.RewriteDeclaration(method);
}

// What the class has beyond the interface stays.
void TCSharpInterfaceWizard::CorrectProperty(TPropertyItem& property, TPropertyItem& wanted) {
    auto& former = dynamic_cast<TCSharpPropertyLinks&>(property.GetLinks());
    auto& needed = dynamic_cast<TCSharpPropertyLinks&>(wanted.GetLinks());
    TPropertyItem copy;
    copy.DetachedOwner = property.Parent;
    copy.Assign(property);
    auto& links = copy.GetLinksAs<TCSharpPropertyLinks>();
    links.AssignMatching(&former);
    if (needed.Read.Kind != rwNone) links.Read.Kind = rwMethod;
    if (needed.Write.Kind != rwNone) links.Write.Kind = rwMethod;
    Owner.RegenerateAccessors(property, copy);
    property.SetDataName(wanted.GetDataName());
    if (wanted.IsIndexer() && property.GetArraySignature() != wanted.GetArraySignature())
        property.ArrayStr = wanted.ArrayStr;
    Owner.RewriteDeclaration(property);
}

void TCSharpInterfaceWizard::Correct(const TMemberMapItem& item) {
    if (auto* method = dynamic_cast<TMethodItem*>(item.ClassMember))
        CorrectMethod(*method, static_cast<TMethodItem&>(*item.InterfaceMember));
    else
        CorrectProperty(static_cast<TPropertyItem&>(*item.ClassMember),
                        static_cast<TPropertyItem&>(*item.InterfaceMember));
}

bool TCSharpInterfaceWizard::ImplementExplicitly(TMemberItem& member) {
    member.Name = GetInterfaceName() + L"." + member.Name;
    Text.RewriteNameOrDeclaration(member);
    if (auto* method = dynamic_cast<TMethodItem*>(&member)) Text.RemoveConstraints(*method);   // it inherits them
    return true;
}

void TCSharpInterfaceWizard::RemoveFromCopy(const TItemList& members) {
    auto items = members;
    SortByPosition(items);
    for (size_t i = items.size(); i--;) {
        auto& item = *items[i];
        if (FindOverlappingEntities(item).empty())
            Text.DeleteEntityLines(item);
        else
            Text.DeleteTextRange({{item.LineNr, item.ItemStartPos - 1}, {item.GetEndLine(), item.EndPos}}, rtKeep,
                                 &item);
    }
}
