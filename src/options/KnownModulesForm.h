#pragma once
#include "sourcemodel/cache/KnownModules.h"
#include "ui/Forms.h"

// Which of the modules that are known from earlier runs count, and which modules of installed packages don't.
class TLWQKnownModulesForm : public TDialog {
public:
    explicit TLWQKnownModulesForm(TKnownModulesCache&);
    void Apply();

    TListView List{*this, {{L"Module name", 30}, {L"Path", 50}}};
    TAction Enable{*this, L"Enable", kInsert, [this] { CheckSelected(TCheck::On); }, {}, L"Enable selected modules"};
    TAction Disable{
        *this, L"Disable", kDelete, [this] { CheckSelected(TCheck::Off); }, {}, L"Disable selected modules"};
    TAction Exclude{*this, L"Exclude package module",
                    0,     [this] { ExcludePackage(); },
                    {},    L"Exclude module contained by an installed package"};
    TAction Rename{*this, L"Rename package module", kF2, [this] { List.EditLabel(); }};
    TAction Remove{*this, L"Remove excluded package module", kCtrl + kDelete, [this] { RemovePackage(); }};
    TButton EnableButton{*this, L"Enable"}, DisableButton{*this, L"Disable"}, Packages{*this, L"Packages..."};

    void Update() override;

private:
    struct TKnown {
        TSourceLanguageKind Language;
        std::wstring FileName;
    };
    void Sort();
    void CheckSelected(TCheck);
    void ExcludePackage();
    void RemovePackage();
    bool IsPackage(int row) const { return row >= 0 && List.EntryOf(row).Item < 0; }

    TKnownModulesCache& Cache;
    std::vector<TKnown> Known;   // by the numbers of their rows; packages have none
};

void ShowKnownModulesDialog();
