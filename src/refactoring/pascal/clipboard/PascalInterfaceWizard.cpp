#include "refactoring/pascal/clipboard/PascalInterfaceWizard.h"
#include "refactoring/pascal/OrvelEditor.h"
#include "sourcemodel/model/SharedDeclarations.h"
#include "sourcemodel/services/ParamLists.h"

TPascalInterfaceWizard::TPascalInterfaceWizard(TOrvelEditor& editor, TClassItem& type, TClassItem& interfaceCopy)
    : TLWQInterfaceWizard(editor, type, interfaceCopy), Owner(editor) {}

std::vector<TLWQInterfaceWizard::TMappedMember> TPascalInterfaceWizard::ExplicitMembers(TCodeItemKind kind) const {
    std::vector<TMappedMember> members;
    for (auto& child : Type.Children) {
        auto* clause = dynamic_cast<TResClauseItem*>(child.get());
        if (kind != ckMethod || !clause || !SameText(clause->GetInterfaceName(), GetInterfaceName())) continue;
        const auto count = members.size();
        for (auto& method : Type.Children)   // the clause stands for all overloads
            if (method->Kind == ckMethod && SameText(method->Name, clause->ImplMethod))
                members.push_back({static_cast<TMemberItem*>(method.get()), clause->GetMethodName()});
        if (members.size() == count) members.push_back({clause, clause->GetMethodName()});
    }
    return members;
}

// A clause would take all methods of that name away from the others: then there's one more overload instead.
TMemberAction TPascalInterfaceWizard::Separately(const TMemberItem& member) const {
    const auto count = std::count_if(Interface.Children.begin(), Interface.Children.end(), [&](auto& child) {
        return child->Kind == ckMethod && SameText(child->Name, member.Name);
    });
    return count == 1 ? maImplementExplicitly : maImplement;
}

// "read write" without names, as Chrome has it
static bool NamesAccessors(const TMemberItem& member) {
    auto& property = static_cast<const TPropertyItem&>(member);
    auto isName = [](const std::wstring& spec, const wchar_t* word) { return !spec.empty() && spec != word; };
    return isName(property.ReadSpec, L"read") || isName(property.WriteSpec, L"write");
}

TMemberAction TPascalInterfaceWizard::ActionForNew(TMemberItem& member) const {
    if (member.Kind == ckProperty && (NamesAccessors(member) || Interface.ClassKind() != clInterface))
        return maThroughAccessors;
    auto* known = Type.FindChildByScopedName(member.Name);
    if (!known) return maImplement;
    if (member.Kind != ckMethod) return maConflict;
    return known->Kind == ckMethod ? maImplement : maImplementExplicitly;
}

TMemberAction TPascalInterfaceWizard::ActionForKnown(const TMemberMapItem& item) const {
    if (item.InterfaceMember->Kind == ckProperty) return maThroughAccessors;
    auto* method = dynamic_cast<TMethodItem*>(item.ClassMember);
    if (!method) return maConflict;
    const bool isFixed = TSet<TBindingKind>{bkOverride, bkMessage}.Has(method->GetBindingKind()) ||
                         TSet<TMethodKind>{mkConstructor, mkDestructor}.Has(method->MethodKind);
    return isFixed ? Separately(*item.InterfaceMember) : maCorrect;
}

static constexpr TMethodDirectives OfSignature{pdClassMethod, pdStatic, pdUnsafe};

bool TPascalInterfaceWizard::Serves(TMemberItem& classMember, TMemberItem& interfaceMember) const {
    if (!SameText(classMember.GetDataName(), interfaceMember.GetDataName())) return false;
    auto* method = dynamic_cast<TMethodItem*>(&classMember);
    if (!method) return true;
    auto& wanted = static_cast<TMethodItem&>(interfaceMember);
    return method->HasResult() == wanted.HasResult() && method->CallConvention == wanted.CallConvention &&
           method->Directives * OfSignature == wanted.Directives * OfSignature &&
           SameText(ParamSignatureWithDefaults(method->Parameters, lanPascal),
                    ParamSignatureWithDefaults(wanted.Parameters, lanPascal));
}

void TPascalInterfaceWizard::Correct(const TMemberMapItem& item) {
    auto& method = static_cast<TMethodItem&>(*item.ClassMember);
    auto& wanted = static_cast<TMethodItem&>(*item.InterfaceMember);
    const auto before = method.NewParamList();
    auto take = [&](TProcItem& routine) {
        routine.MethodKind = wanted.MethodKind;
        routine.Parameters = wanted.Parameters;
        routine.SetDataName(wanted.GetDataName());
        routine.CallConvention = wanted.CallConvention;
        routine.Directives = routine.Directives - OfSignature + wanted.Directives * OfSignature;
    };
    if (SameText(ParamSignatureWithDefaults(method.Parameters, lanPascal),
                 ParamSignatureWithDefaults(wanted.Parameters, lanPascal)))
        wanted.Parameters = method.Parameters;   // their names are the class's own matter
    take(method);
    Owner.RenameParametersInBody(method, before);
    if (method.ImplRef) take(*method.ImplRef);
    Owner.RewriteAccessor(method);
}

bool TPascalInterfaceWizard::ImplementExplicitly(TMemberItem& member) {
    auto& method = static_cast<TMethodItem&>(member);
    auto name = L"Do" + method.Name;
    for (int number = 1; HasChildNamed(Type, name) || Interface.FindChildByScopedName(name); number++)
        name = L"Do" + method.Name + std::to_wstring(number);
    auto& clause = Interface.Add<TResClauseItem>();
    clause.SetFullName(GetInterfaceName(), method.Name);
    clause.MethodKind = method.MethodKind;
    clause.ImplMethod = method.Name = name;
    return true;
}

void TPascalInterfaceWizard::RemoveFromCopy(const TItemList& members) {
    std::erase_if(Interface.Children,
                  [&](auto& child) { return std::find(members.begin(), members.end(), child.get()) != members.end(); });
}
