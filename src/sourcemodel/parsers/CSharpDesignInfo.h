#pragma once
#include "sourcemodel/model/Module.h"
#include <set>

struct TDesignedEvent {
    std::wstring Component, Event, Handler;
};

// What the designer of Windows Forms keeps in a class: the fields that it fills, and the methods that events call.
class TDotNetDesignInfo : public TModuleDesignInfo {
public:
    using TModuleDesignInfo::TModuleDesignInfo;
    std::set<std::wstring> Components, Controls, Handlers;   // controls are components, too
    std::vector<TDesignedEvent> Events;
};

// What the designer relies on in a module, perhaps in another one than it writes itself: names, and what must stay as it is.
using TDesignedParts = std::set<std::pair<std::wstring, std::wstring>>;
TDesignedParts DesignedParts(const TModuleItem&, const std::wstring& text, const TDotNetDesignInfo&);

inline constexpr std::wstring_view InitializerName = L"InitializeComponent";   // of the method that it writes

// Gives the module what its text says of that; nothing when no class of it was designed.
void ReadDesignInfo(TModuleItem&, const std::wstring& text);
