#include "dialogs/types/DelegateForm.h"
#include "sourcemodel/languages/Languages.h"
#include "sourcemodel/model/Types.h"
#include "sourcemodel/services/DataTypes.h"

enum : int { dkProcedure, dkFunction, dkMethod };   // the method kinds offered

static int KindOf(const TDelegateItem& item) {
    if (item.MethodKind == mkMethod) return dkMethod;
    return item.MethodKind == mkFunction ? dkFunction : dkProcedure;
}

TLWDelegateEditorForm::TLWDelegateEditorForm(const TDelegateItem& item)
    : TDialog(L"Edit Delegate"), Parameters(*this, item.IsCSharp() ? L"&Parameters" : L"P&arameters",
                                            item.IsCSharp() ? L"CSParameters" : L"Parameters"),
      Item(item), IsCSharp(item.IsCSharp()) {
    Name = IsCSharp ? L"TLWCSDelegateEditorForm" : L"TLWPascalDelegateEditorForm";
    Parameters.ToggleAction.Name = L"Parameters";
    MethodKindGroup.Visible = DelegateKindCombo.Visible = DelegateKindHint.Visible = !IsCSharp;
    NewBox.Visible = UnsafeBox.Visible = IsCSharp;
    Layout = Column(EventNameEdit, TypeEdit, Parameters.Row(), Parameters.ParamWizard, MethodKindGroup,
                    Row(DelegateKindCombo, DelegateKindHint), VisibilityCombo, Row(NewBox, UnsafeBox, Space));
    Parameters.ParamWizard.RenameBox.Visible = false;   // nobody knows them by their names
    if (!IsCSharp) {
        TypeEdit.Label->Text = L"&Return type";
        Parameters.ParamWizard.TypeEdit.Label->Text = L"&Type";
        Parameters.ParamWizard.DefaultEdit.Label->Text = L"&Default";
    }
    TypeEdit.SetWizardButton(false);
    TypeEdit.OnChange = [this] {
        if (MethodKindGroup.ItemIndex != dkMethod)
            MethodKindGroup.ItemIndex = TypeEdit.GetDataType() == dtVoid ? dkProcedure : dkFunction;
    };
    MethodKindGroup.OnChange = [this] {
        if (MethodKindGroup.ItemIndex == dkProcedure) TypeEdit.Text = L"";
        if (MethodKindGroup.ItemIndex == dkFunction && TypeEdit.GetDataType() == dtVoid) TypeEdit.SetDataType(0);
    };
    Load();
}

void TLWDelegateEditorForm::Load() {
    const auto language = Item.GetLanguageKind();
    EventNameEdit.Text = Item.Name;
    MarkDefaultName(Item, EventNameEdit);
    TypeEdit.SetLanguage(language);
    TypeEdit.AllowsVoid = true;
    TypeEdit.Text = Item.GetDataName();
    Parameters.SetLanguage(language);
    Parameters.Load(Item.Parameters, false);
    LoadedKind = KindOf(Item);
    MethodKindGroup.ItemIndex = LoadedKind;
    if (Item.Kind != ckMethodReference) LoadedDelegateKind = Item.OfObject ? 0 : 1;
    DelegateKindCombo.ItemIndex = LoadedDelegateKind;
    VisibilityCombo.SetLanguage(LanguageOf(Item));
    const bool isNested = dynamic_cast<const TClassItem*>(Item.GetOwnerItem());
    if (!IsCSharp || !isNested) VisibilityCombo.SetEnabledVisibilities({scDefault, scPrivate, scPublic});
    const bool isDelphi = Item.GetLanguage().IsDelphi();   // it knows neither
    VisibilityCombo.Enabled = !isDelphi;
    MethodKindGroup.Buttons[dkMethod]->Enabled = !isDelphi;
    VisibilityCombo.SetVisibility(Item.Visibility);
    LoadedVisibility = VisibilityCombo.GetVisibility();
    NewBox.Checked = Item.Directives.Has(doReintroduce);
    UnsafeBox.Checked = Item.Directives.Has(doUnsafe);
}

void TLWDelegateEditorForm::Update() {
    Parameters.Update();
    TDialog::Update();
}

void TLWDelegateEditorForm::Accept() {
    CheckNewName(Item, EventNameEdit);
    Parameters.Check();
    CheckResultType(TypeEdit, Item.GetDataName(), Item.GetLanguageKind());
    const bool isChanged = MethodKindGroup.ItemIndex != LoadedKind || *TypeEdit.Text != Item.GetDataName();
    if (!IsCSharp && isChanged && MethodKindGroup.ItemIndex == dkFunction && TypeEdit.GetDataType() == dtVoid)
        TypeEdit.Refuse(L"Functions cannot be void");
}

void TLWDelegateEditorForm::StoreToItem(TDelegateItem& item) {
    static constexpr TMethodKind kinds[] = {mkProcedure, mkFunction, mkMethod};
    item.Name = EventNameEdit.Text;
    if (*TypeEdit.Text != item.GetDataName()) item.SetDataName(Trim(*TypeEdit.Text));
    item.Parameters = Parameters.GetParameters();
    TakeIfChanged(item.Visibility, LoadedVisibility, VisibilityCombo.GetVisibility());
    if (MethodKindGroup.ItemIndex != LoadedKind) item.MethodKind = kinds[size_t(*MethodKindGroup.ItemIndex)];
    if (DelegateKindCombo.ItemIndex != LoadedDelegateKind) {
        item.OfObject = DelegateKindCombo.ItemIndex == 0;
        item.SetDelegateKind(item.OfObject ? ckDelegate : ckFunctionPointer);
    }
    item.Directives.Set(doReintroduce, NewBox.Checked);
    item.Directives.Set(doUnsafe, UnsafeBox.Checked);
    TypeEdit.AddToHistory();
    Parameters.SaveHistories();
}
