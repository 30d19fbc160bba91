/*
 * Climbs from a method's class through its ancestors to the method that it overrides or hides, and
 * returns a bookmark of it. Locate looks at one type at a time: Find searches it, AncestorOf reads
 * the next one. AncestorOf raises an exception at the end of the chain, and this is what ends a
 * search without a match.
 */
#include "session/history/InheritedMethods.h"
#include "rtl/text/Format.h"
#include "sourcemodel/cache/CachedCodeItemModel.h"

namespace {

// To read the next module may put new models in place of those seen before: only the last type is looked at.
class TInheritedMethodNavigator {
public:
    // What the search compares is copied here, so it need not come back to the method after other
    // modules have been read.
    explicit TInheritedMethodNavigator(const TMethodItem& method)
        : Language(method.GetLanguage()), Kind(NormalizeMethodKind(method.MethodKind)), Name(method.Name),
          Signature(method.GetParamSignature()), Overrides(method.HasDirective(pdOverride)) {
        auto* property = dynamic_cast<const TPropertyItem*>(method.Parent);
        if (property) OfProperty = property->Name;
    }

    // What is overridden has the same parameters; another method of that name can stand on the way to it.
    TLWQHistoryItem Locate(const TClassItem& owner) {
        std::optional<TLWQHistoryItem> namesake;
        try {
            for (auto* type = &AncestorOf(owner);; type = &AncestorOf(*type)) {
                auto* found = Find(*type);
                if (!found) continue;
                // Only an override insists on the signature. For an override of Run(int), a
                // parent's Run(string) is merely remembered, and the grandparent's Run(int) is
                // returned. Accessors are matched through their property instead.
                const bool isMeant = !Overrides || !OfProperty.empty() || HasSignature(*found);
                if (isMeant) return *CreateHistoryBookmark(found);
                if (!namesake) namesake = CreateHistoryBookmark(found);
            }
        } catch (const EZERavuvException&) {
            // Whatever broke the chain off, an ancestor that can't be read included, a remembered
            // namesake is a better answer than the error.
            if (!namesake) throw;
            return *namesake;
        }
    }

private:
    const TClassItem& AncestorOf(const TClassItem& type) {
        const auto name = type.Ancestor.empty() ? std::wstring(type.Classifier().DefaultAncestor) : type.Ancestor;
        auto* ancestor = name.empty() ? &type : ReadNamedType(*type.GetModule(), name, type.Kind);
        // A type that leads back to itself ends the chain, as does one with neither an ancestor
        // nor a default.
        if (ancestor == &type) throw EZERavuvException(Format(L"Inherited method %s not found", Name));
        if (!ancestor)
            throw EZERavuvException(
                Format(L"Cannot locate ancestor \"%s\"", Language.Validator().UnqualifiedArityName(name)));
        // Names are compared, not pointers, since a type may have got a new model meanwhile. For
        // A, B, A the list holds A and B when A comes up again, and the search stops.
        Visited.push_back(type.GetFullArityName());
        if (std::ranges::count(Visited, ancestor->GetFullArityName()))
            throw EZERavuvException(Format(L"Recursion in inheritance chain locating %s", ancestor->Name));
        return *ancestor;
    }

    bool HasSignature(const TCodeItem& found) const {
        // The cast needs a method. Locate asks this only without OfProperty, when Find returns
        // what FindMethod has found.
        return static_cast<const TMethodItem&>(found).GetParamSignature() == Signature;
    }

    TCodeItem* Find(const TClassItem& type) const {
        if (OfProperty.empty()) return FindMethod(type);
        auto* property = type.FindChild(OfProperty, ckProperty);
        auto* accessor = property ? property->FindChild(Name, ckMethod) : nullptr;
        return accessor ? accessor : property;   // "{ get; set; }" may have none
    }

    TMethodItem* FindMethod(const TClassItem& type) const {
        // C# constructors and finalizers are named after their class, so an ancestor's has another
        // name and the kind alone must decide.
        const bool anyName = Language.Kind == lanCSharp && (Kind == mkConstructor || Kind == mkDestructor);
        TMethodItem* found = nullptr;
        for (auto& child : type.Children) {
            auto* method = dynamic_cast<TMethodItem*>(child.get());
            if (!method || NormalizeMethodKind(method->MethodKind) != Kind) continue;
            if (!anyName && !Language.SameIdentifier(method->Name, Name)) continue;
            if (HasSignature(*method)) return method;
            if (!found) found = method;   // unless there is one with the same parameters
        }
        return found;
    }

    const TSourceLanguage& Language;
    const TMethodKind Kind;
    const std::wstring Name, Signature;
    const bool Overrides;
    std::wstring OfProperty;   // whose accessor the method is
    TLines Visited;            // with their namespaces
};

}

TLWQHistoryItem LocateInheritedMethod(const TMethodItem& method) {
    auto* owner = method.GetOwnerClass();
    if (!owner) throw EZERavuvException(Format(L"Inherited method %s not found", method.Name));
    // A navigator serves one search only, as Visited is not reset.
    return TInheritedMethodNavigator(method).Locate(*owner);
}
