#include "session/TextDesigner.h"
#include "rtl/text/Format.h"
#include "sourcemodel/model/CodeItems.h"
#include "sourcemodel/parsers/CSharpDesignInfo.h"
#include "sourcemodel/parsers/ModuleExplorer.h"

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

bool TTextDesigner::WritesMethod(const TMethodItem& method) {
    return DotNet(Info()) && IsOfDesignedClass(method, Info()) && method.Name == InitializerName;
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

// Changes

static std::unique_ptr<TModuleExplorer> Read(const std::wstring& text) {
    auto explorer = NewExplorer(lanCSharp);
    explorer->Explore(text);
    return explorer;
}

void TTextDesigner::CheckChange(const TLines& former, const TLines& text, const TLines& agreed) {
    auto* design = DotNet(Info());
    if (!design) return;
    const auto formerCode = JoinLines(former), code = JoinLines(text);
    const auto before = Read(formerCode), after = Read(code);
    auto* own = before->ModuleItem->DesignInfo();
    if (own && !after->ModuleItem->DesignInfo())
        throw EZERavuvException(Format(L"The form designer could no longer show %s", own->DesignedClassName));

    const auto left = DesignedParts(*after->ModuleItem, code, *design);
    TLines changed;
    for (auto& part : DesignedParts(*before->ModuleItem, formerCode, *design))
        if (!left.contains(part) && !std::ranges::count(agreed, part.first) && !std::ranges::count(changed, part.first))
            changed.push_back(part.first);
    if (!changed.empty())
        AskWarning(
            Format(L"Warning: The form designer relies on %s.\r\nChange that anyway?", JoinStrings(changed, L", ")));
}
