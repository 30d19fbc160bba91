#pragma once
#include "engine/DesignerInterface.h"
#include "sourcemodel/model/Module.h"
#include <functional>

// What source text tells about the design of a module. No designer can be asked, or hears of anything.
class TTextDesigner : public TDesignerInterface {
public:
    explicit TTextDesigner(std::function<TModuleDesignInfo*()> info) : Info(std::move(info)) {}

    bool HasDesigner() override { return Info(); }
    bool IsDotNetDesign() override;
    TDesignClassKind DesignClassKind(const std::wstring& className) override;
    bool IsComponentField(const TFieldItem&) override;
    bool IsEventHandler(const TMethodItem&) override;
    bool IsWiredEventHandler(const TMethodItem& method) override { return IsEventHandler(method); }
    bool WritesMethod(const TMethodItem&) override;
    TLines GetEventHandlerNames(const TClassItem&) override;
    TEventInfoList GetEventLinks(const std::wstring& handlerName, const std::wstring& className) override;
    void CheckChange(const TLines& former, const TLines& text, const TLines& agreed) override;

private:
    const std::function<TModuleDesignInfo*()> Info;
};
