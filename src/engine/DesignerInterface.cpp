#include "engine/DesignerInterface.h"
#include "sourcemodel/model/CodeItems.h"

bool TDesignerInterface::IsWiredEventHandler(const TMethodItem& method) {
    auto* owner = method.GetOwnerClass();
    return owner && IsEventHandler(method) && !GetEventLinks(method.Name, owner->Name).empty();
}

void TDesignerInterface::HideComponents() {
    throw EZERavuvException(L"Hiding components unsupported in this designer");
}
