#include "sourcemodel/parsers/PascalImplementations.h"
#include "rtl/text/Format.h"
#include <algorithm>
#include <map>

namespace {
struct TRoutine {
    TProcItem* Item;
    size_t Owner;   // a number for each class name; 0 is the module
    std::wstring_view Name;
    bool IsDeclaration;
};

class TLinker {
public:
    TLinker(TModuleItem& module, TMessagesItem& messages) : Module(module), Messages(messages) {}
    void Link();

private:
    using TGroup = std::vector<TProcItem*>;

    void CollectMethods();
    void CollectProcedures();
    TClassItem* AddMissingClass(const TMethodImplItem& implementation);
    void LinkGroup(TClassItem* owner, TGroup& declarations, TGroup& implementations);
    void AddMissingDeclaration(TClassItem& owner, TProcItem& implementation);
    void Warn(const std::wstring& text, const TProcItem& at) {
        Messages.AddMessageAt(text, at.LineNr + 1, msgWarning, at.ItemStartPos);
    }

    TModuleItem& Module;
    TMessagesItem& Messages;
    std::vector<TRoutine> Routines;
    std::vector<TClassItem*> Owners{nullptr};   // the first class of each name; null where methods have no bodies
};

void Connect(TProcItem& declaration, TProcItem& implementation) {
    declaration.ImplRef = &implementation;
    implementation.DeclRef = &declaration;
}

// The branches of a conditional may each have a body for one declaration. The first one counts.
void ConnectTwin(TProcItem& declaration, TProcItem& implementation) {
    TProcItem** place = &declaration.ImplRef;
    while (*place && (*place)->LineNr < implementation.LineNr)
        place = &(*place)->OtherImpl;
    implementation.OtherImpl = *place;
    *place = &implementation;
    implementation.DeclRef = &declaration;
}

void TLinker::Link() {
    CollectMethods();
    CollectProcedures();
    std::ranges::reverse(Routines);   // of declarations that say the same, the last one is implemented
    std::ranges::stable_sort(Routines, [](const TRoutine& a, const TRoutine& b) {
        return a.Owner != b.Owner ? a.Owner < b.Owner : CompareText(a.Name, b.Name) < 0;
    });
    for (auto at = Routines.begin(); at != Routines.end();) {
        const TRoutine& first = *at;
        TGroup declarations, implementations;
        for (; at != Routines.end() && at->Owner == first.Owner && SameText(at->Name, first.Name); at++)
            (at->IsDeclaration ? declarations : implementations).push_back(at->Item);
        if (!implementations.empty()) LinkGroup(Owners[first.Owner], declarations, implementations);
    }
}

// A name may stand for several classes: parts of one, or the branches of a conditional. They share their methods.
void TLinker::CollectMethods() {
    static constexpr TCodeItems withBodies{ckClass, ckRecord, ckObject, ckHelper, ckRecordHelper};
    std::map<std::wstring, size_t, TNoCase> numbers;
    for (TCodeItem* type : Module.AllItems()) {
        if (!ClassKinds.Has(type->Kind)) continue;
        auto [found, isNew] = numbers.try_emplace(type->GetFullArityName(), Owners.size());
        const bool hasBodies = withBodies.Has(type->Kind);
        if (isNew) Owners.push_back(hasBodies ? static_cast<TClassItem*>(type) : nullptr);
        if (!hasBodies) continue;
        for (auto& child : type->Children)
            if (child->Kind == ckMethod)
                Routines.push_back({static_cast<TProcItem*>(child.get()), found->second, child->GetArityName(), true});
    }
    for (size_t i = 0, count = Module.Children.size(); i < count; i++) {
        if (Module.Children[i]->Kind != ckMethodImpl) continue;
        auto& method = static_cast<TMethodImplItem&>(*Module.Children[i]);
        auto [found, isNew] = numbers.try_emplace(method.RefBaseClass, Owners.size());
        if (isNew) Owners.push_back(AddMissingClass(method));
        if (Owners[found->second]) Routines.push_back({&method, found->second, method.GetArityName(), false});
    }
}

void TLinker::CollectProcedures() {
    for (auto& child : Module.Children) {
        if (child->Kind != ckProcedure) continue;
        auto& routine = static_cast<TProcItem&>(*child);
        const bool isPublic = routine.LineNr < Module.ImplLineNr;
        routine.SetIsPublic(isPublic);
        const bool isForward = routine.HasDirective(pdForward) && !routine.HasDirective(pdExternal);
        Routines.push_back({&routine, 0, routine.GetArityName(), isPublic || isForward});
    }
}

TClassItem* TLinker::AddMissingClass(const TMethodImplItem& implementation) {
    Warn(L"Class " + implementation.RefBaseClass + L" interface not found", implementation);
    auto& missing = Module.Add<TClassItem>();
    missing.SetStub(true);
    missing.BadFormat = true;
    missing.Name = implementation.BaseClass;
    missing.SetArityName(implementation.RefBaseClass, 0);
    return &missing;
}

void TLinker::LinkGroup(TClassItem* owner, TGroup& declarations, TGroup& implementations) {
    const bool plain = declarations.size() == 1 && implementations.size() == 1 &&
                       declarations[0]->MethodKind != mkOperator;
    if (plain && declarations[0]->Parameters == implementations[0]->Parameters)
        return Connect(*declarations[0], *implementations[0]);

    std::multimap<std::wstring, TProcItem*, TNoCase> overloads, linked;
    for (auto* declaration : declarations)
        overloads.emplace(declaration->GetOverloadKey(), declaration);
    std::erase_if(implementations, [&](TProcItem* implementation) {
        auto found = overloads.find(implementation->GetOverloadKey());
        if (found == overloads.end()) return false;
        Connect(*found->second, *implementation);
        linked.insert(overloads.extract(found));
        return true;
    });
    if (overloads.size() == 1 && implementations.size() == 1) {
        Connect(*overloads.begin()->second, *implementations[0]);
        return Warn(L"Associated method implementation with different parameter list", *implementations[0]);
    }
    for (auto* implementation : implementations)
        if (auto twin = linked.find(implementation->GetOverloadKey()); twin != linked.end())
            ConnectTwin(*twin->second, *implementation);
        else if (owner)
            AddMissingDeclaration(*owner, *implementation);
}

void TLinker::AddMissingDeclaration(TClassItem& owner, TProcItem& implementation) {
    auto& missing = owner.Add<TMethodItem>();
    missing.AssignData(implementation);
    missing.SetStub(true);
    Connect(missing, implementation);
    if (!owner.Stub()) Warn(owner.Name + L"." + implementation.Name + L" declaration not found", implementation);
}
}

void LinkImplementations(TModuleItem& module, TMessagesItem& messages) { TLinker(module, messages).Link(); }
