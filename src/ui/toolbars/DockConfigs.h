#pragma once
#include "rtl/settings/Store.h"
#include "ui/toolbars/ToolDock.h"

// How the user has arranged the toolbars of a dock: taken from it when its window closes, and given to the next one.
class TDockConfiguration {
public:
    void Capture(const TToolDock&);
    void Apply(TToolDock&) const;   // toolbars that it doesn't know stay as they are

    // Each toolbar has a section with its name.
    void LoadFrom(const TStore&);
    void SaveTo(TStore&) const;

private:
    struct TToolbarState {
        std::wstring Name, Dock;
        int DockRow = 0, DockPos = 0;
        bool Wraps = true;
        TStringList Panels;   // their widths
    };
    std::vector<TToolbarState> States;
};
