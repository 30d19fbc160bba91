#include "dialogs/commands/UseUnitsForm.h"
#include "engine/IDEServices.h"
#include "engine/pascal/uses/UsesMenu.h"
#include "shared/files/FileUtil.h"
#include "shared/settings/InputHistories.h"

TLWQUseUnitsForm::TLWQUseUnitsForm(TUse use)
    : TDialog(use == TUse::InClause ? L"Use units" : L"Open Unit"),
      ModulesEdit(*this, use == TUse::InClause ? L"&Units to add" : L"&Unit to open"), Use(use),
      Files(use == TUse::InClause ? FindUnits() : FindFilesToOpen()) {
    const bool inClause = Use == TUse::InClause;
    Name = inClause ? L"LWQUseUnitDialog" : L"LWQOpenUnitDialog";
    ShowPathsAction.Name = L"ShowPaths";
    ShowPathsAction.Checked = true;
    ShowPathsAction.Hint = L"@Show Paths|If enabled and units are displayed in a single column,\r\n"
                           L"file paths are displayed behind the module name.";
    PredefinedBtn.Visible = VisibilityCombo.Visible = OpenBtn.Visible = AddBtn.Visible = inClause;
    PredefinedBtn.Picture = TPicture::UseUnit;
    PredefinedBtn.Hint = L"Add predefined modules";
    OpenBtn.Hint = L"Just open selected file(s).\r\nDon't add to uses clause";
    AddBtn.Hint = L"Add all selected units.";
    FileLbl.Cut = TLabel::TCut::Path;
    Layout = Column(Row(ModulesEdit, PredefinedBtn), ListBox, Row(SelectedLabel, FileLbl), VisibilityCombo);

    for (auto& [name, file] : Files)
        Names.push_back(name);
    ModulesEdit.Completions = &Names;
    ModulesEdit.OnChange = [this] { Filter(); };
    ListBox.MultiSelect = true;
    ListBox.Lines = 12;
    ListBox.OnMenu = [this] {
        ListBox.Menu = ListBox.ColumnsMenu();
        ListBox.Menu.push_back(Line);
        ListBox.Menu.push_back(ShowPathsAction);
    };
    ListBox.OnChange = [this] { ModulesEdit.Text = ListBox.LabelOf(ListBox.ItemIndex); };
    ListBox.OnActivate = [this] { Close(mrOk); };
    PredefinedBtn.OnDropDown = [this] { PredefinedBtn.DropDown = UsesPresetsMenu(); };
    AddBtn.OnClick = [this] { TakeSelected(); };
    OpenBtn.OnClick = [this] { SelectedFiles(); };   // refuses when there is nothing to open
    FormerReceiver = std::exchange(UsesClauseServer().OnAddUnits,
                                   [this](auto& units, bool interfaceSide) { AddPreset(units, interfaceSide); });
    ListUnits({});
}

TLWQUseUnitsForm::~TLWQUseUnitsForm() { UsesClauseServer().OnAddUnits = FormerReceiver; }

// The list shows what contains the typed text

void TLWQUseUnitsForm::ListUnits(const std::wstring& typed) {
    std::vector<TListView::TRow> rows;
    int candidate = -1;
    for (auto& [name, file] : Files) {
        const size_t found = FindText(typed, name);
        if (found == name.npos) continue;
        if (found == 0 && candidate < 0 && !typed.empty()) candidate = int(rows.size());
        rows.push_back({name, file});
    }
    const bool isOnlyOne = Use == TUse::ToOpen && rows.size() == 1 && !typed.empty();
    if (isOnlyOne) candidate = 0;
    ListBox.Rows = std::move(rows);
    ListBox.Mark(candidate < 0 ? std::vector<int>() : std::vector{candidate}, candidate);
}

void TLWQUseUnitsForm::Update() {
    ListBox.ShowPaths = ShowPathsAction.Checked;
    const int row = ListBox.ItemIndex;
    const auto unit = row < 0 ? Files.end() : Files.find(ListBox.LabelOf(row));
    FileLbl.Text = unit == Files.end() ? std::wstring() : unit->second;
    OpenBtn.Enabled = AddBtn.Enabled = !ListBox.Marked().empty();
    TDialog::Update();
}

bool TLWQUseUnitsForm::Key(TKey key) {
    static constexpr TKey intoList[] = {kUp, kDown, kF4, kCtrl | kEnd};
    if (Use == TUse::InClause && (key == (kAlt | kUp) || key == (kAlt | kDown))) {
        VisibilityCombo.Select(key == (kAlt | kUp) ? 0 : 1);
        return true;
    }
    const bool goes = Focused == &ModulesEdit && ListBox.RowCount() &&
                      std::ranges::find(intoList, key) != std::end(intoList);
    if (!goes) return TDialog::Key(key);
    GoIntoList(key);
    return true;
}

void TLWQUseUnitsForm::GoIntoList(TKey key) {
    const int last = ListBox.RowCount() - 1, current = ListBox.ItemIndex;
    ListBox.SetFocus();
    if (key == (kCtrl | kEnd))
        ListBox.Pick(last);
    else if (current < 0)
        ListBox.Pick(0);
    else if (key != kF4)
        ListBox.Key(key);
}

// Units for the clause

void TLWQUseUnitsForm::TakeSelected() {
    TLines names;
    for (int row : ListBox.Marked())
        names.push_back(ListBox.LabelOf(row));
    ModulesEdit.Text = JoinStrings(names, L", ");
    Close(mrOk);
}

static TLines UnitsIn(const std::wstring& text) {
    auto units = SplitDelimited(text);
    RemoveEmptyLines(units);
    return units;
}

void TLWQUseUnitsForm::AddPreset(const std::wstring& units, bool interfaceSide) {
    auto all = UnitsIn(ModulesEdit.Text);
    for (auto& unit : UnitsIn(units))
        all.push_back(unit);
    RemoveDuplicateLines(all);
    ModulesEdit.Text = JoinStrings(all, L", ");
    VisibilityCombo.ItemIndex = interfaceSide ? 0 : 1;
}

void TLWQUseUnitsForm::Accept() {
    if (Use == TUse::ToOpen) return void(SelectedFiles());
    auto units = UnitsIn(ModulesEdit.Text);
    if (units.empty()) ModulesEdit.Refuse(L"No modules to add");
    for (auto& unit : units)
        if (const auto known = Files.find(unit); known != Files.end()) unit = known->first;   // as it spells itself
    ModulesEdit.Text = JoinStrings(units, L", ");
    const int mostUnits = 30;
    for (auto& unit : units)
        AddHistoryEntry(unit, UsedUnitsHistory(), mostUnits);
}

// Files to open

TLines TLWQUseUnitsForm::SelectedFiles() const {
    TLines files;
    for (int row : ListBox.Marked()) {
        const auto& file = Files.at(ListBox.LabelOf(row));
        if (!file.empty() && !SameText(ExtractFileExt(file), L".dcu")) files.push_back(file);
    }
    if (!files.empty()) return files;
    throw EZERavuvException(Use == TUse::ToOpen
                                ? L"No source file(s) selected to open."
                                : L"No source file(s) selected to open.\r\nNote: .dcu file cannot be opened.");
}

void TLWQUseUnitsForm::OpenSelected() const {
    for (auto& file : SelectedFiles())
        UseUnitsServices().OpenFile(file);
}

bool ExecuteUseUnitsDialog(std::wstring& units, bool& addToInterface) {
    TLWQUseUnitsForm form(TLWQUseUnitsForm::TUse::InClause);
    form.ModulesEdit.Text = units;
    form.VisibilityCombo.ItemIndex = addToInterface ? 0 : 1;
    const int result = form.ShowModal();
    if (result == mrYes) form.OpenSelected();
    if (result != mrOk) return false;
    units = form.ModulesEdit.Text;
    addToInterface = form.VisibilityCombo.ItemIndex == 0;
    return true;
}

void ExecuteOpenUnitDialog() {
    TLWQUseUnitsForm form(TLWQUseUnitsForm::TUse::ToOpen);
    if (form.ShowModal() == mrOk) form.OpenSelected();
}
