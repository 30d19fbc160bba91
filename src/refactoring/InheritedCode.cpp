#include "refactoring/InheritedCode.h"
#include "sourcemodel/model/CodeItemModel.h"

bool InheritsCode(const TMethodItem& method) {
    auto* type = method.GetOwnerClass();
    if (!type) return true;
    TCustomCodeItem inherited;
    inherited.DetachedOwner = type;   // whose language is theirs
    CodeItemModel().CollectInheritedMethods(*type, method, inherited);
    const bool isGeneric = type->Ancestor.find(L'<') != std::wstring::npos;   // its methods have other types
    const bool isOnly = isGeneric && inherited.Children.size() == 1;
    for (auto& child : inherited.Children) {
        auto& known = static_cast<const TMethodItem&>(*child);
        if (isOnly || known.GetParamSignature() == method.GetParamSignature()) return !known.IsAbstract();
    }
    return true;
}
