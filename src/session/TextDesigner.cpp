#include "session/TextDesigner.h"
#include "sourcemodel/model/CodeItems.h"
#include "sourcemodel/parsers/CSharpDesignInfo.h"

static TDotNetDesignInfo* DotNet(TModuleDesignInfo* info) { return dynamic_cast<TDotNetDesignInfo*>(info); }

static bool IsOfDesignedClass(const TCodeItem& member, const TModuleDesignInfo* info) {
    auto* type = member.GetOwnerClass();
    return info && type && info->IsDesignedClass(type->Name);
}

bool TTextDesigner::IsDotNetDesign() { return DotNet(Info()); }

TDesignClassKind TTextDesigner::DesignClassKind(const std::wstring& className) {
    auto* info = Info();
    if (!info || !info->IsDesignedClass(className)) return dkNone;
    return DotNet(info) ? dkDotNetDesigned : dkDesigned;
}

// In Pascal the designer's members stand above the first visibility.

bool TTextDesigner::IsComponentField(const TFieldItem& field) {
    if (!IsOfDesignedClass(field, Info())) return false;
    auto* design = DotNet(Info());
    return design ? design->Components.contains(field.Name) : field.Visibility == scDefault;
}

bool TTextDesigner::IsEventHandler(const TMethodItem& method) {
    if (!IsOfDesignedClass(method, Info())) return false;
    auto* design = DotNet(Info());
    return design ? design->Handlers.contains(method.Name) : method.Visibility == scDefault;
}

TLines TTextDesigner::GetEventHandlerNames(const TClassItem& type) {
    TLines names;
    for (auto& child : type.Children) {
        auto* method = dynamic_cast<TMethodItem*>(child.get());
        if (method && IsEventHandler(*method) && !std::ranges::count(names, method->Name))
            names.push_back(method->Name);
    }
    return names;
}

TEventInfoList TTextDesigner::GetEventLinks(const std::wstring& handlerName, const std::wstring& className) {
    TEventInfoList links;
    auto* design = DotNet(Info());
    if (!design || !design->IsDesignedClass(className)) return links;
    for (auto& event : design->Events)
        if (handlerName.empty() || event.Handler == handlerName)
            links.push_back({event.Component, event.Event, event.Handler});
    return links;
}
