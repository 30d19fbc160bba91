#include "ui/toolbars/DockLayouts.h"
#include "ui/toolbars/Panels.h"

static constexpr const wchar_t *Wraps = L"tbsmWrap", *HasMenuAtItsEnd = L"tbsmChevron";

template <class F> static void ForEachPanel(const TToolBar& bar, F visit) {
    for (auto& item : bar.Items)
        if (auto* panel = dynamic_cast<TSizingPanel*>(item.Control)) visit(NameOf(item), *panel);
}

void LoadDockLayout(TToolDock& dock, const TStore& store) {
    for (auto& docked : dock.Bars) {
        const auto& section = docked.Bar->Name;
        if (store.ReadSection(section).empty()) continue;
        docked.Row = std::max(store.ReadInteger(section, L"DockRow", 0), 0);
        docked.Pos = std::max(store.ReadInteger(section, L"DockPos", 0), 0);
        docked.Bar->Wraps = SameText(store.ReadString(section, L"ShrinkMode", Wraps), Wraps);
        TStringList widths;
        widths.SetText(store.ReadString(section, L"Panels"));
        ForEachPanel(*docked.Bar,
                     [&](const std::wstring& name, TSizingPanel& panel) { panel.SetState(widths.Value(name)); });
    }
    if (dock.Bars.empty()) return;
    const auto first = dock.Bars.front();
    dock.Dock(*first.Bar, first.Row, first.Pos);   // puts all of them in order
}

void SaveDockLayout(const TToolDock& dock, TStore& store) {
    for (auto& docked : dock.Bars) {
        const auto& section = docked.Bar->Name;
        TLines widths;
        ForEachPanel(*docked.Bar, [&](const std::wstring& name, TSizingPanel& panel) {
            widths.push_back(name + L"=" + panel.State());
        });
        store.WriteString(section, L"Dock", dock.Name);
        store.WriteNumber(section, L"DockPos", docked.Pos);
        store.WriteNumber(section, L"DockRow", docked.Row);
        store.WriteString(section, L"ShrinkMode", docked.Bar->Wraps ? Wraps : HasMenuAtItsEnd);
        store.WriteString(section, L"Panels", JoinStrings(widths, L"\r\n"));
    }
}
