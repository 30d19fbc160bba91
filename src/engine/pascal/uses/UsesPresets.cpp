#include "engine/pascal/uses/UsesPresets.h"
#include "engine/pascal/uses/UsesMenu.h"
#include "rtl/settings/IniFile.h"
#include "shared/files/Paths.h"

static constexpr wchar_t Section[] = L"UsesClausePresets";
static std::wstring PresetsFile() { return SharedDataDir() + L"SharedSettings.ini"; }

// "Private=A,B" is for the implementation; any other word before the sign, or none, means the interface.
static std::vector<TUsesPreset> ReadPresets(const TStore& store) {
    std::vector<TUsesPreset> presets;
    for (auto& name : store.ReadSection(Section)) {
        const auto value = Trim(store.ReadString(Section, name));
        if (value.empty()) continue;
        const size_t sign = value.find(L'=');
        const bool hasSide = sign != value.npos;
        presets.push_back({Trim(name), hasSide ? value.substr(sign + 1) : value,
                           !hasSide || !SameText(Trim(value.substr(0, sign)), L"Private")});
    }
    return presets;
}

std::vector<TUsesPreset> TUsesClauseServer::LoadPresets() {
    TUtf8IniFile file(PresetsFile());
    auto presets = ReadPresets(file);
    if (!presets.empty()) return presets;
    file.WriteString(Section, L"Forms", L"public=Windows,Messages,SysUtils,Classes,Graphics,Controls,Forms,Dialogs");
    file.WriteString(Section, L"Component", L"public=Windows,Messages,SysUtils,Classes");
    file.UpdateFileIfPossible();
    return ReadPresets(file);
}

void TUsesClauseServer::Choose(const TUsesPreset& preset) {
    auto units = Trim(preset.Units);
    bool interfaceSide = preset.InterfaceSide;
    if (units.empty() && !AskUnits(units, interfaceSide)) return;
    if (!IsBlank(units) && OnAddUnits) OnAddUnits(units, interfaceSide);
}

void TUsesClauseServer::EditPresets() { Programs().Open(PresetsFile()); }

bool TUsesClauseServer::AskUnits(std::wstring& units, bool&) { return AskUnitsInBox(units); }
