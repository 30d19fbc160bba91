#pragma once
#include "dialogs/commands/UnitFiles.h"
#include "dialogs/commands/UnitList.h"

// Which units come into a uses clause, and into which one; or which units the host opens.
class TLWQUseUnitsForm : public TDialog {
public:
    enum class TUse { InClause, ToOpen };
    explicit TLWQUseUnitsForm(TUse);
    ~TLWQUseUnitsForm();

    TEdit ModulesEdit;
    TButton PredefinedBtn{*this, {}};
    TUnitList ListBox{*this};
    TAction ShowPathsAction{*this, L"Show Paths", 0, [this] { ShowPathsAction.Checked = !ShowPathsAction.Checked; }};
    TLabel SelectedLabel{*this, L"Selected file: "}, FileLbl{*this, {}};
    TRadioGroup VisibilityCombo{
        *this,
        L"Operation",
        {L"&Add to interface uses clause  (Alt+Up)", L"Add to &implementation uses clause  (Alt+Down)"},
        1};
    TButton OpenBtn{*this, L"Open &File", mrYes}, AddBtn{*this, L"Add &Selected"};

    TBox Body() const override { return Column(Layout, Row(OpenBtn, AddBtn, Space, Ok, Cancel)); }

    void OpenSelected() const;   // in the host
    bool Key(TKey) override;
    void Update() override;
    void Accept() override;

private:
    void Filter() { ListUnits(Trim(ModulesEdit.Typed())); }
    void ListUnits(const std::wstring& typed);
    void GoIntoList(TKey);
    TLines SelectedFiles() const;
    void TakeSelected();
    void AddPreset(const std::wstring& units, bool interfaceSide);

    const TUse Use;
    const TUnitFiles Files;
    TLines Names;
    std::function<void(const std::wstring&, bool)> FormerReceiver;   // of presets
};

bool ExecuteUseUnitsDialog(std::wstring& units, bool& addToInterface);   // false: the user changed his mind
void ExecuteOpenUnitDialog();
