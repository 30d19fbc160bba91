#pragma once
#include "rtl/system/Services.h"
#include "rtl/text/Strings.h"

// Sets of units that users keep to add them in one step. All who share a settings folder see the same ones.
struct TUsesPreset {
    std::wstring Name, Units;
    bool InterfaceSide = true;
};

class TUsesClauseServer : public TService<TUsesClauseServer> {
public:
    virtual ~TUsesClauseServer() = default;
    std::vector<TUsesPreset> LoadPresets();   // as the file has them now; without any it gets two
    void Choose(const TUsesPreset&);          // asks for units when it has none
    void EditPresets();                       // opens the file

    std::function<void(const std::wstring& units, bool interfaceSide)> OnAddUnits;   // of whoever shows the menu
    virtual bool AskUnits(std::wstring& units, bool& interfaceSide);                 // false: the user changed his mind
};
inline TUsesClauseServer& UsesClauseServer() { return TUsesClauseServer::Get(); }
