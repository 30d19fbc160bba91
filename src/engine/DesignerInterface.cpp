#include "engine/DesignerInterface.h"
#include "rtl/text/Format.h"
#include "sourcemodel/model/CodeItems.h"

bool TDesignerInterface::IsWiredEventHandler(const TMethodItem& method) {
    auto* owner = method.GetOwnerClass();
    return owner && IsEventHandler(method) && !GetEventLinks(method.Name, owner->Name).empty();
}

std::wstring TDesignerInterface::WhyItKeepsItsName(const TCodeItem& item) {
    const auto can = GetCapabilities();
    auto* field = dynamic_cast<const TFieldItem*>(&item);
    auto* routine = dynamic_cast<const TProcItem*>(&item);
    auto* method = dynamic_cast<const TMethodItem*>(routine && routine->DeclRef ? routine->DeclRef : routine);
    if (item.Kind == ckClass && !can.Has(dcRenameClassesOnly) && IsDesignClass(item.Name))
        return Format(L"Cannot rename designer class %s.", item.Name);
    if (field && !can.Has(dcEditComponents) && IsComponentField(*field)) return L"Cannot rename components";
    if (method && !can.Has(dcRenameEventHandlers) && IsEventHandler(*method))
        return L"Cannot rename Event Handler methods";
    return {};
}

void TDesignerInterface::CheckRename(const TCodeItem& item) {
    const auto why = WhyItKeepsItsName(item);
    if (!why.empty()) throw EZERavuvException(why);
}

void TDesignerInterface::HideComponents() {
    throw EZERavuvException(L"Hiding components unsupported in this designer");
}
