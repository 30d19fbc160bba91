#pragma once
#include "rtl/settings/Enums.h"
#include "rtl/text/Strings.h"

class TClassItem;
class TCodeItem;
class TFieldItem;
class TMethodItem;

struct TEventInfo {
    std::wstring Component, Event, Handler;
};
using TEventInfoList = std::vector<TEventInfo>;

enum TDesignerCapability : uint8_t {
    dcUsed,
    dcSelectComponents,
    dcDeleteComponents,
    dcEditComponents,
    dcRenameEventHandlers,
    dcRenameClassesOnly   // designed classes may be renamed, not edited
};

enum TDesignClassKind : uint8_t { dkNone, dkDesigned, dkDotNetDesigned };

// What a form designer knows about a module, and what it wants to hear before names change. This one knows nothing.
class TDesignerInterface {
public:
    virtual ~TDesignerInterface() = default;

    virtual bool HasDesigner() { return false; }
    virtual bool IsDotNetDesign() { return false; }
    virtual std::wstring GetDesignFileName() { return {}; }
    virtual TSet<TDesignerCapability> GetCapabilities() { return {}; }

    virtual void BeginQuery() {}   // around a batch of the questions below
    virtual void EndQuery() {}
    virtual TDesignClassKind DesignClassKind(const std::wstring& /*className*/) { return dkNone; }
    bool IsDesignClass(const std::wstring& className) { return DesignClassKind(className) != dkNone; }
    virtual bool IsComponentField(const TFieldItem&) { return false; }
    virtual bool IsEventHandler(const TMethodItem&) { return false; }
    virtual bool IsWiredEventHandler(const TMethodItem&);             // some event calls it
    virtual bool WritesMethod(const TMethodItem&) { return false; }   // with all that stands in it
    virtual TLines GetEventHandlerNames(const TClassItem&) { return {}; }
    virtual TEventInfoList GetEventLinks(const std::wstring& /*handlerName*/, const std::wstring& /*className*/) {
        return {};
    }
    std::wstring WhyItKeepsItsName(const TCodeItem&);   // empty: it may get another one
    void CheckRename(const TCodeItem&);                 // refuses what keeps its name
    virtual std::wstring GetCreateHandlerName() { return {}; }
    virtual std::wstring GetDestroyHandlerName() { return {}; }
    virtual TLines GetSelectedComponents() { return {}; }   // their names
    virtual void HideComponents();

    // A command has changed the text. Refuses that, or asks the user, when the designer needs what is gone. Those that
    // he has agreed to lose are named.
    virtual void CheckChange(const TLines& /*former*/, const TLines& /*text*/, const TLines& /*agreed*/) {}

    using TName = const std::wstring&;
    virtual void ComponentRenaming(TName /*oldName*/, TName /*newName*/) {}   // of a C# class
    virtual void ComponentFieldRenaming(TName /*className*/, TName /*oldName*/, TName /*newName*/) {}
    virtual void EventHandlerRenaming(TName /*className*/, TName /*oldName*/, TName /*newName*/) {}
};
