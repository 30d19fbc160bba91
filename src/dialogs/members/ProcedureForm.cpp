#include "dialogs/members/ProcedureForm.h"
#include "dialogs/DirectiveWords.h"
#include "engine/EditData.h"
#include "sourcemodel/services/DataTypes.h"
#include "sourcemodel/services/Preferences.h"
#include "sourcemodel/tokens/CodeText.h"

TLWProcedureEditorForm::TLWProcedureEditorForm(const TProcData& item) : TDialog(L"Edit Procedure"), Item(item) {
    Name = L"TLWQProcedureEditorForm";
    DirectivesGroup.Name = L"ShowOptions";
    DirectivesGroup.Layout = Column(Row(CallConvBox, HintDirsBtn), Row(ExternalBox, ExternalEdit),
                                    Row(OverloadBox, ForwardBox, UnsafeBox, InlineBox, IsDelayedBox, Space));
    Layout = Column(NameEdit, TypeEdit, Parameters.Row(), Parameters.ParamWizard, Row(MethodKindGroup, VisibilityGroup),
                    DirectivesGroup);

    TypeEdit.Suggest = [this] { return PreferencesOf(lanPascal).ClassPrefix + *NameEdit.Text; };
    TypeEdit.OnChange = [this] { MethodKindGroup.ItemIndex = TypeEdit.GetDataType() == dtVoid ? 0 : 1; };
    MethodKindGroup.OnChange = [this] { ChangeKind(); };
    ExternalBox.OnClick = [this] { ChangeExternal(); };
    Load();
}

void TLWProcedureEditorForm::Load() {
    LoadHistories(*this);
    NameEdit.Text = Item.Name;
    MarkDefaultName(Item, NameEdit);
    TypeEdit.Text = Item.GetDataName();
    Parameters.Load(Item.Parameters, dynamic_cast<const TProcedureInfoItem*>(&Item));
    LoadedKind = Item.HasResult() ? 1 : 0;
    MethodKindGroup.ItemIndex = LoadedKind;
    VisibilityGroup.ItemIndex = Item.IsPublic() ? 1 : 0;
    VisibilityGroup.Visible = Item.ShowPublic;

    CallConvBox.SetCallConvention(Item.CallConvention);
    HintDirsBtn.SetHintDirectives(Item.HintDirectives);
    OverloadBox.Checked = Item.IsOverload();
    ForwardBox.Checked = Item.HasDirective(pdForward);
    UnsafeBox.Checked = Item.HasDirective(pdUnsafe);
    InlineBox.Checked = Item.HasDirective(pdInline);
    IsDelayedBox.Checked = Item.HasDirective(pdDelayed);
    ExternalBox.Checked = Item.HasDirective(pdExternal);
    LoadedExternal = OneLine(Item.ExternalSpec, lanPascal);
    ExternalEdit.Text = LoadedExternal;
    InlineBox.Enabled = IsDelayedBox.Enabled = false;   // .NET has neither
}

// Rules

void TLWProcedureEditorForm::Update() {
    Parameters.Update();
    ExternalEdit.Enabled = ExternalBox.Checked;
    TDialog::Update();
}

void TLWProcedureEditorForm::ChangeKind() {
    if (!IsFunction())
        TypeEdit.Text = L"";
    else if (TypeEdit.GetDataType() == dtVoid)
        TypeEdit.SetDataType(0);
}

void TLWProcedureEditorForm::ChangeExternal() {
    if (!ExternalBox.Checked)
        ExternalEdit.Text = L"";
    else if (ExternalEdit.Text->empty())
        ExternalEdit.Text = L"dllname";
}

// Checks and the result

void TLWProcedureEditorForm::Accept() {
    Parameters.Check();
    TProcData changed;   // it is told from others by its parameters, too
    changed.DetachedOwner = Item.GetOwnerItem();
    changed.Assign(Item);
    changed.Parameters = Parameters.GetParameters();
    CheckNewName(changed, NameEdit);

    CheckResultType(TypeEdit, Item.GetDataName(), lanPascal);
    CheckTypeIsKnown(TypeEdit, NameEdit.Text);
    const bool isChanged = MethodKindGroup.ItemIndex != LoadedKind || *TypeEdit.Text != Item.GetDataName();
    if (isChanged && IsFunction() && TypeEdit.GetDataType() == dtVoid) TypeEdit.Refuse(L"Functions cannot be void");
    if (VisibilityGroup.Visible && VisibilityGroup.ItemIndex == 1 && ForwardBox.Checked &&
        !(Item.IsPublic() && Item.HasDirective(pdForward)))
        ForwardBox.Refuse(L"Forward declarations in interface not supported");
}

void TLWProcedureEditorForm::StoreToItem(TProcData& item) {
    item.Name = NameEdit.Text;
    item.SetDataName(Trim(*TypeEdit.Text));
    if (MethodKindGroup.ItemIndex != LoadedKind) item.MethodKind = IsFunction() ? mkFunction : mkProcedure;
    item.Parameters = Parameters.GetParameters();
    if (item.ShowPublic) item.SetIsPublic(VisibilityGroup.ItemIndex == 1);

    item.SetDirective(pdForward, ForwardBox.Checked);
    item.SetDirective(pdUnsafe, UnsafeBox.Checked);
    item.SetDirective(pdExternal, ExternalBox.Checked);
    if (*ExternalEdit.Text != LoadedExternal) item.ExternalSpec = Trim(*ExternalEdit.Text);
    ChooseOverload(item, OverloadBox.Checked);
    ChooseCallConvention(item, CallConvBox.GetCallConvention());
    ChooseHintDirectives(item, HintDirsBtn.HintDirectives());

    if (auto* info = dynamic_cast<TProcedureInfoItem*>(&item)) info->ParamRenames = Parameters.Renames();
    TypeEdit.AddToHistory();
    Parameters.SaveHistories();
}
