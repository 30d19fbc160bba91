#include "engine/pascal/uses/UsesMenu.h"
#include "rtl/text/Format.h"
#include "ui/InputBox.h"

TMenu UsesPresetsMenu() {
    TMenu menu;
    auto add = [&](const std::wstring& text, const std::wstring& hint, TEvent<> execute) {
        menu.emplace_back(text, std::move(execute));
        menu.back().Action->Hint = hint;
    };
    for (auto& preset : UsesClauseServer().LoadPresets())
        add(preset.Name,
            Format(L"@Add to %s uses|%s", std::wstring(preset.InterfaceSide ? L"interface" : L"implementation"),
                   preset.Units),
            [preset] { UsesClauseServer().Choose(preset); });
    menu.push_back(Line);
    add(L"Edit presets...", L"@Edit Presets|Edit Uses Clause wizard presets.",
        [] { UsesClauseServer().EditPresets(); });
    return menu;
}

bool AskUnitsInBox(std::wstring& units) { return InputQuery(L"Add Uses clause", L"&Modules to use", units); }
