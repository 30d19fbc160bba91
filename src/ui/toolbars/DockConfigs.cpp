#include "ui/toolbars/DockConfigs.h"
#include "ui/toolbars/Panels.h"
#include <algorithm>

static constexpr const wchar_t *WrapMode = L"tbsmWrap", *ChevronMode = L"tbsmChevron";

template <class F> static void ForEachPanel(const TToolBar& bar, F visit) {
    for (auto& item : bar.Items)
        if (auto* panel = dynamic_cast<TSizingPanel*>(item.Control)) visit(NameOf(item), *panel);
}

void TDockConfiguration::Capture(const TToolDock& dock) {
    States.clear();
    for (auto& docked : dock.Bars) {
        TToolbarState state{docked.Bar->Name, dock.Name, docked.Row, docked.Pos, docked.Bar->Wraps, {}};
        ForEachPanel(*docked.Bar, [&](const std::wstring& name, TSizingPanel& panel) {
            state.Panels.SetValue(name, panel.State());
        });
        States.push_back(std::move(state));
    }
}

void TDockConfiguration::Apply(TToolDock& dock) const {
    for (auto& docked : dock.Bars) {
        const auto state = std::ranges::find_if(States,
                                                [&](auto& each) { return SameText(each.Name, docked.Bar->Name); });
        if (state == States.end()) continue;
        docked.Row = std::max(state->DockRow, 0);
        docked.Pos = std::max(state->DockPos, 0);
        docked.Bar->Wraps = state->Wraps;
        ForEachPanel(*docked.Bar,
                     [&](const std::wstring& name, TSizingPanel& panel) { panel.SetState(state->Panels.Value(name)); });
    }
    if (dock.Bars.empty()) return;
    const auto first = dock.Bars.front();
    dock.Dock(*first.Bar, first.Row, first.Pos);   // puts all of them in order
}

void TDockConfiguration::LoadFrom(const TStore& store) {
    States.clear();
    for (auto& name : store.ReadSections()) {
        TToolbarState state{name,
                            store.ReadString(name, L"Dock"),
                            store.ReadInteger(name, L"DockRow", 0),
                            store.ReadInteger(name, L"DockPos", 0),
                            true,
                            {}};
        state.Wraps = SameText(store.ReadString(name, L"ShrinkMode", WrapMode), WrapMode);
        state.Panels.SetText(store.ReadString(name, L"Panels"));
        States.push_back(std::move(state));
    }
}

void TDockConfiguration::SaveTo(TStore& store) const {
    for (auto& state : States) {
        store.WriteString(state.Name, L"Dock", state.Dock);
        store.WriteNumber(state.Name, L"DockPos", state.DockPos);
        store.WriteNumber(state.Name, L"DockRow", state.DockRow);
        store.WriteString(state.Name, L"ShrinkMode", state.Wraps ? WrapMode : ChevronMode);
        store.WriteString(state.Name, L"Panels", Trim(state.Panels.Text()));
    }
}
