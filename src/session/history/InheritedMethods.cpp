#include "session/history/InheritedMethods.h"
#include "rtl/text/Format.h"
#include "sourcemodel/cache/ModuleCache.h"

namespace {

// Works with names alone: to read the next module may put new models in place of those seen before.
class TInheritedMethodNavigator {
public:
    explicit TInheritedMethodNavigator(const TMethodItem& method)
        : Language(method.GetLanguage()), Kind(NormalizeMethodKind(method.MethodKind)), Name(method.Name),
          Signature(method.GetParamSignature()) {}

    TLWQHistoryItem Locate(const TClassItem& owner) {
        ClassKind = owner.Kind;
        Visited = {owner.GetArityName()};
        StepToAncestor(owner);
        for (auto* module = owner.GetModule();; module = &ReadModuleOfClass())
            while (auto* type = dynamic_cast<TClassItem*>(module->FindItemByArityName(ClassName, ClassKind))) {
                if (auto* found = FindMethod(*type)) return *CreateHistoryBookmark(found);
                StepToAncestor(*type);
            }
    }

private:
    void StepToAncestor(const TClassItem& type) {
        auto ancestor = type.Ancestor.empty() ? std::wstring(type.Classifier().DefaultAncestor) : type.Ancestor;
        ClassName = Language.Validator().UnqualifiedArityName(ancestor);
        if (ClassName.empty() || Language.SameIdentifier(ClassName, type.GetArityName()))
            throw EZERavuvException(Format(L"Inherited method %s not found", Name));
        if (std::ranges::any_of(Visited, [this](auto& name) { return Language.SameIdentifier(name, ClassName); }))
            throw EZERavuvException(Format(L"Recursion in inheritance chain locating %s", ClassName));
        Visited.push_back(ClassName);
    }

    TModuleItem& ReadModuleOfClass() {
        const auto fileName = CodeItemModel().FindDeclaringModule(Language.Kind, ClassName, ClassKind, false);
        auto module = fileName.empty() ? nullptr : ModuleCache().FindOrAdd(fileName);
        if (module && ModuleCache().EnsureModuleCurrent(*module) &&
            module->ModuleItem().FindItemByArityName(ClassName, ClassKind))
            return module->ModuleItem();
        throw EZERavuvException(Format(L"Cannot locate ancestor \"%s\"", ClassName));
    }

    TMethodItem* FindMethod(const TClassItem& type) const {
        const bool anyName = Language.Kind == lanCSharp && (Kind == mkConstructor || Kind == mkDestructor);
        TMethodItem* found = nullptr;
        for (auto& child : type.Children) {
            auto* method = dynamic_cast<TMethodItem*>(child.get());
            if (!method || NormalizeMethodKind(method->MethodKind) != Kind) continue;
            if (!anyName && !Language.SameIdentifier(method->Name, Name)) continue;
            if (method->GetParamSignature() == Signature) return method;
            if (!found) found = method;   // unless there is one with the same parameters
        }
        return found;
    }

    const TSourceLanguage& Language;
    const TMethodKind Kind;
    const std::wstring Name, Signature;
    TCodeItemKind ClassKind = ckNone;
    std::wstring ClassName;   // in which it is looked for
    TLines Visited;
};

}

TLWQHistoryItem LocateInheritedMethod(const TMethodItem& method) {
    auto* owner = method.GetOwnerClass();
    if (!owner) throw EZERavuvException(Format(L"Inherited method %s not found", method.Name));
    return TInheritedMethodNavigator(method).Locate(*owner);
}
