#include "dialogs/members/ResClauseForm.h"
#include "rtl/text/Format.h"
#include "sourcemodel/languages/Languages.h"
#include "sourcemodel/model/CodeItemModel.h"
#include "sourcemodel/model/Types.h"

TLWResClauseEditorForm::TLWResClauseEditorForm(const TResClauseItem& item)
    : TDialog(Format(L"Edit %s Method Resolution Clause", item.GetOwnerItemName())), Item(item) {
    Name = L"TLWResClauseEditorForm";
    InterfaceNameEdit.Chars = 52;   // as wide as its title
    InterfaceGroup.Layout = Column(InterfaceNameEdit, IntfMethodEdit);
    ImpByGroup.Layout = Column(ImpMethodEdit);
    VisGroup.Layout = Column(VisibilityCombo);
    Layout = Column(InterfaceGroup, ImpByGroup, MethodKindGroup, VisGroup);
    IntfMethodEdit.OnDropDown = [this] {
        TLines names;
        if (auto* type = Item.FindInterface(*InterfaceNameEdit.Text))
            for (auto& child : type->Children)
                if (child->Kind == ckMethod) names.push_back(child->Name);
        IntfMethodEdit.Items = names;
    };
    IntfMethodEdit.OnChange = [this] {
        TakeKindOf(Item.FindInterfaceMethod(*InterfaceNameEdit.Text, *IntfMethodEdit.Text));
    };
    ImpMethodEdit.OnChange = [this] {
        if (auto* owner = Item.GetOwnerItem()) TakeKindOf(owner->FindChild(*ImpMethodEdit.Text, ckMethod));
    };
    Load();
}

void TLWResClauseEditorForm::Load() {
    auto* type = Item.GetOwnerClass();
    auto interfaces = type ? type->GetInterfaceList() : TLines();
    for (auto& name : CodeItemModel().CollectTypeNames({ckInterface, ckDispInterface}, lanPascal))
        interfaces.push_back(name);
    RemoveDuplicateLines(interfaces);
    InterfaceNameEdit.Items = interfaces;
    TLines methods;
    for (auto& child : type ? type->Children : Item.Children) {
        auto* method = dynamic_cast<TMethodItem*>(child.get());
        const bool isPlain = method && TMethodKinds{mkProcedure, mkFunction, mkMethod}.Has(method->MethodKind);
        if (isPlain && method->Visibility != scStrictPrivate) methods.push_back(method->Name);
    }
    ImpMethodEdit.Items = methods;
    InterfaceNameEdit.Text = Item.GetInterfaceName();
    IntfMethodEdit.Text = Item.GetMethodName();
    ImpMethodEdit.Text = Item.ImplMethod;
    if (Item.MethodKind == mkProcedure || Item.MethodKind == mkFunction) LoadedKind = Item.MethodKind == mkFunction;
    MethodKindGroup.ItemIndex = LoadedKind;
    VisibilityCombo.SetLanguage(LanguageOf(Item));
    VisibilityCombo.SetEnabledVisibilities(OwnerClassifier(Item).Visibilities - TVisibilities{scAutomated});
    VisibilityCombo.SetVisibility(Item.Visibility);
    LoadedVisibility = VisibilityCombo.GetVisibility();
}

void TLWResClauseEditorForm::TakeKindOf(const TCodeItem* method) {
    if (auto* routine = dynamic_cast<const TProcItem*>(method))
        MethodKindGroup.ItemIndex = routine->MethodKind == mkFunction ? 1 : 0;
}

void TLWResClauseEditorForm::Accept() {
    auto& validator = Item.GetLanguage().Validator();
    for (auto* field : {&InterfaceNameEdit, &IntfMethodEdit, &ImpMethodEdit}) {
        TakeOutBlanks(*field);
        field->SetFocus();
        if (field == &InterfaceNameEdit)
            validator.ValidateDottedName(Trim(field->Text->substr(0, field->Text->find(L'<'))));
        else
            validator.ValidateName(ckMethod, *field->Text);
    }
    const auto name = *InterfaceNameEdit.Text + L"." + *IntfMethodEdit.Text;
    if (name != Item.Name) Item.ValidateRename(Item.Name, name);
}

void TLWResClauseEditorForm::StoreToItem(TResClauseItem& item) const {
    item.SetFullName(InterfaceNameEdit.Text, IntfMethodEdit.Text);
    item.ImplMethod = ImpMethodEdit.Text;
    if (MethodKindGroup.ItemIndex != LoadedKind)
        item.MethodKind = MethodKindGroup.ItemIndex == 1 ? mkFunction : mkProcedure;
    TakeIfChanged(item.Visibility, LoadedVisibility, VisibilityCombo.GetVisibility());
}
