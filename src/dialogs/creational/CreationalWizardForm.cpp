#include "dialogs/creational/CreationalWizardForm.h"
#include "controls/KindPictures.h"
#include "refactoring/templates/CreationalTemplates.h"

static void Reset(TCreationalWizardMember& member, const TConstructionPlace&) {
    member.ConstructionCode.clear();
    member.DestructionCode.clear();
    member.ParamName.clear();
    member.ParamModifier = pmNone;
}

TLWQCreationalWizardForm::TLWQCreationalWizardForm(TCreationalWizardData& data)
    : TDialog(L"Creational Wizard"),
      CompositionAction(
          ListView, L"Composition (Created)", kCtrl | 'C', [this] { Change(ListView.Marked(), CreateInConstructor); },
          TPicture::Constructor),
      AggregateAction(
          ListView, L"Aggregate (Reference)", kCtrl | 'A',
          [this] {
              CheckTakesParameters(*Fields.ConstructorCombo.GetMethod());
              Change(ListView.Marked(), [](TMember& member, const TConstructionPlace& place) {
                  TakeFromParameter(member, place);
                  member.DestructionCode.clear();
              });
          },
          TPicture::AddParameter),
      OwnedAction(
          ListView, L"Owned (Destroyed)", kCtrl | 'D', [this] { Change(ListView.Marked(), FreeInDestructor); },
          TPicture::Destructor),
      DefaultValueAction(
          ListView, L"Assign default value", kCtrl | 'V', [this] { Change(ListView.Marked(), AssignDefaultValue); },
          TPicture::Constant),
      AllDefaultValuesAction(
          ListView, L"Assign all default values", 0, [this] { AssignAllDefaultValues(); }, TPicture::ShowAll),
      MoveDownAction(
          ListView, L"Move Down", kCtrl | kDown, [this] { MoveTo(ListView.ItemIndex + 1); }, TPicture::MoveDown),
      MoveUpAction(
          ListView, L"Move Up", kCtrl | kUp, [this] { MoveTo(ListView.ItemIndex - 1); }, TPicture::MoveUp),
      ResetAction(
          ListView, L"Reset Member", kCtrl | 'R', [this] { Change(ListView.Marked(), Reset); }, TPicture::Undo),
      ResetAllAction(
          ListView, L"Reset All Members", kCtrl | kAlt | 'R', [this] { Change(AllRows(), Reset); }, TPicture::Refresh),
      RemoveAction(
          ListView, L"Remove from list", kDelete, [this] { Remove(); }, TPicture::Close, L"Reset and Remove from list"),
      ToolBar(*this, {CompositionAction, AggregateAction, OwnedAction, DefaultValueAction, AllDefaultValuesAction, Line,
                      MoveDownAction, MoveUpAction, Line, ResetAction, ResetAllAction, RemoveAction}),
      Fields(*this, data.GetClassItem()->GetLanguageKind(), [this] { return Members[size_t(*ListView.ItemIndex)]; }),
      Language(data.GetClassItem()->GetLanguageKind()) {
    Name = L"TLWQCreationalWizardForm";
    ListView.Name = L"ListView";
    Layout = Column(MembersLabel, ToolBar, ListView, OrderLabel, Fields);
    Fields.Layout = Row(Fields.ConstructorGroup, Fields.DestructorGroup);
    Fields.ParamNameEdit.Label->Text = L"&Parameter Name";
    Fields.ConstructorCodeEdit.Label->Text = L"&Initialization Code";
    ListView.SortsByClick = false;
    ListView.MultiSelect = ListView.CanDrag = true;
    ListView.Menu = {CompositionAction, AggregateAction, OwnedAction, DefaultValueAction, AllDefaultValuesAction, Line,
                     ResetAction,       ResetAllAction,  RemoveAction};
    ListView.OnChange = [this] { ShowCurrent(); };
    ListView.OnDragOver = [this](TDrag& drag) { drag.May = drag.Row >= 0 && drag.Row != ListView.ItemIndex; };
    ListView.OnDrop = [this](TDrag& drag) { MoveTo(drag.Row); };
    CustomizeBtn.OnClick = EditCreationalTemplates;

    Fields.SetMethods(data);
    Fields.ConstructorCombo.ItemIndex = Fields.ConstructorCombo.Enabled ? 1 : 0;
    Fields.DestructorCombo.ItemIndex = Fields.DestructorCombo.Enabled && Language == lanPascal ? 1 : 0;
    Fields.ConstructorCombo.OnChange = [this] { ForgetConstruction(); };
    Fields.DestructorCombo.OnChange = [this] {
        Change(AllRows(), [](TMember& member, const TConstructionPlace&) { member.DestructionCode.clear(); });
    };
    Fields.OnChange = [this] {
        Fields.StoreTo(Members[size_t(*ListView.ItemIndex)]);
        ShowMembers();
    };

    data.AddMembers({ckField, ckProperty});
    Members = data.Members;
    ShowMembers();
    std::vector<int> chosen;
    for (int row : AllRows())
        if (Contains(data.ChosenItems, Members[size_t(row)].Member)) chosen.push_back(row);
    if (chosen.empty() && !Members.empty()) chosen = {0};
    ListView.Mark(chosen, chosen.empty() ? -1 : chosen.back());
    ListView.SetFocus();
}

bool TLWQCreationalWizardForm::TMemberList::Key(TKey key) {
    const bool isCommand = std::ranges::any_of(Components, [key](auto* component) {
        auto* action = dynamic_cast<TAction*>(component);
        return action && action->ShortCut == key;
    });
    return !isCommand && TListView::Key(key);
}

// The list

std::vector<int> TLWQCreationalWizardForm::AllRows() const {
    std::vector<int> rows;
    for (int row = 0; row < int(Members.size()); row++)
        rows.push_back(row);
    return rows;
}

void TLWQCreationalWizardForm::ShowMembers() {
    std::vector<TListView::TRow> rows;
    for (auto& member : Members) {
        TListView::TRow row{member.GetName(), member.ConstructionCode, member.DestructionCode};
        const bool isHandled = !member.ConstructionCode.empty() || !member.DestructionCode.empty() ||
                               member.IsConstructorParam();
        row.Picture = KindPicture(member.Member->Kind);
        row.More[0] = isHandled ? TPicture::Check : TPicture::None;
        row.Places = 2;
        rows.push_back(std::move(row));
    }
    ListView.Rows = std::move(rows);
}

void TLWQCreationalWizardForm::ShowCurrent() {
    const int row = ListView.ItemIndex;
    if (row >= 0) Fields.Show(Members[size_t(row)]);
}

template <class F> void TLWQCreationalWizardForm::Change(const std::vector<int>& rows, F change) {
    const auto place = Fields.ConstructionPlace();
    for (int row : rows)
        change(Members[size_t(row)], place);
    ShowMembers();
    ShowCurrent();
}

void TLWQCreationalWizardForm::MoveTo(int row) {
    auto moved = std::move(Members[size_t(*ListView.ItemIndex)]);
    Members.erase(Members.begin() + ListView.ItemIndex);
    Members.insert(Members.begin() + row, std::move(moved));
    ShowMembers();
    ListView.Select(row);
}

void TLWQCreationalWizardForm::Remove() {
    const auto rows = ListView.Marked();
    for (auto row = rows.rbegin(); row != rows.rend(); ++row)
        Members.erase(Members.begin() + *row);
    ShowMembers();
    ListView.Select(std::min(rows.front(), int(Members.size()) - 1));
}

// Those of the properties that declare one.
void TLWQCreationalWizardForm::AssignAllDefaultValues() {
    auto rows = AllRows();
    std::erase_if(rows, [this](int row) { return Members[size_t(row)].GetDefaultValue().empty(); });
    if (Fields.ConstructorCombo.ItemIndex <= 0) Fields.ConstructorCombo.Select(1);
    Change(rows, AssignDefaultValue);
}

// Another constructor begins anew.
void TLWQCreationalWizardForm::ForgetConstruction() {
    Change(AllRows(), [](TMember& member, const TConstructionPlace& place) {
        const auto destruction = member.DestructionCode;
        Reset(member, place);
        member.DestructionCode = destruction;
    });
}

// Rules and the result

void TLWQCreationalWizardForm::Update() {
    auto* constructor = Fields.ConstructorCombo.GetMethod();
    const int row = ListView.ItemIndex, last = int(Members.size()) - 1;
    const bool hasRow = row >= 0;
    CompositionAction.Enabled = AggregateAction.Enabled = DefaultValueAction.Enabled = hasRow && constructor;
    OwnedAction.Enabled = hasRow && Fields.DestructorCombo.GetMethod();
    AllDefaultValuesAction.Enabled = Fields.ConstructorCombo.Enabled;
    ResetAction.Enabled = RemoveAction.Enabled = hasRow;
    MoveUpAction.Enabled = row > 0;
    MoveDownAction.Enabled = hasRow && row < last;
    Fields.HasMember = hasRow;
    Fields.MayPassParameter = constructor && TakesParameters(*constructor);
    TDialog::Update();
}

void TLWQCreationalWizardForm::Accept() { Fields.CheckConstructor(Members); }

void TLWQCreationalWizardForm::StoreTo(TCreationalWizardData& data) const {
    data.Constructor = Fields.ConstructorCombo.GetMethod();
    data.Destructor = Fields.DestructorCombo.GetMethod();
    data.Members = Members;
}

bool EditCreationalCode(TEditable& object) {
    auto& data = static_cast<TCreationalWizardData&>(object);
    TLWQCreationalWizardForm form(data);
    if (form.ShowModal() != mrOk) return false;
    form.StoreTo(data);
    return true;
}
