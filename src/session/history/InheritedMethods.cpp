#include "session/history/InheritedMethods.h"
#include "rtl/text/Format.h"
#include "sourcemodel/cache/CachedCodeItemModel.h"

namespace {

// To read the next module may put new models in place of those seen before: only the last type is looked at.
class TInheritedMethodNavigator {
public:
    explicit TInheritedMethodNavigator(const TMethodItem& method)
        : Language(method.GetLanguage()), Kind(NormalizeMethodKind(method.MethodKind)), Name(method.Name),
          Signature(method.GetParamSignature()) {}

    TLWQHistoryItem Locate(const TClassItem& owner) {
        for (auto* type = &AncestorOf(owner);; type = &AncestorOf(*type))
            if (auto* found = FindMethod(*type)) return *CreateHistoryBookmark(found);
    }

private:
    const TClassItem& AncestorOf(const TClassItem& type) {
        const auto name = type.Ancestor.empty() ? std::wstring(type.Classifier().DefaultAncestor) : type.Ancestor;
        auto* ancestor = name.empty() ? &type : ReadNamedType(*type.GetModule(), name, type.Kind);
        if (ancestor == &type) throw EZERavuvException(Format(L"Inherited method %s not found", Name));
        if (!ancestor)
            throw EZERavuvException(
                Format(L"Cannot locate ancestor \"%s\"", Language.Validator().UnqualifiedArityName(name)));
        Visited.push_back(type.GetFullArityName());
        if (std::ranges::count(Visited, ancestor->GetFullArityName()))
            throw EZERavuvException(Format(L"Recursion in inheritance chain locating %s", ancestor->Name));
        return *ancestor;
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
    TLines Visited;   // with their namespaces
};

}

TLWQHistoryItem LocateInheritedMethod(const TMethodItem& method) {
    auto* owner = method.GetOwnerClass();
    if (!owner) throw EZERavuvException(Format(L"Inherited method %s not found", method.Name));
    return TInheritedMethodNavigator(method).Locate(*owner);
}
