#pragma once
#include "engine/DesignerInterface.h"
#include "sourcemodel/model/Module.h"
#include <functional>

// What the text of a module tells about its design. No designer can be asked, or hears of anything.
class TTextDesigner : public TDesignerInterface {
public:
    explicit TTextDesigner(std::function<TModuleItem&()> module) : Module(std::move(module)) {}

    bool HasDesigner() override { return Info(); }
    bool IsDotNetDesign() override;
    TDesignClassKind DesignClassKind(const std::wstring& className) override;
    bool IsComponentField(const TFieldItem&) override;
    bool IsEventHandler(const TMethodItem&) override;
    bool IsWiredEventHandler(const TMethodItem& method) override { return IsEventHandler(method); }
    TLines GetEventHandlerNames(const TClassItem&) override;
    TEventInfoList GetEventLinks(const std::wstring& handlerName, const std::wstring& className) override;

private:
    TModuleDesignInfo* Info() const { return Module().DesignInfo(); }
    const std::function<TModuleItem&()> Module;
};
