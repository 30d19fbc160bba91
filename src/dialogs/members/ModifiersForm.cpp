#include "dialogs/members/ModifiersForm.h"
#include "sourcemodel/languages/Languages.h"

static constexpr TModifiers BindingModifiers{mdAbstract, mdOverride, mdSealed, mdStatic, mdVirtual};

TLWQCSModifiersForm::TLWQCSModifiersForm(const TModifiersData& data)
    : TDialog(L"Change Modifiers"), Classifier(CSharp().ClassifierOfItemKind(data.OwnerKind)) {
    Name = L"TLWQCSModifiersForm";
    auto& options = ModifiersFrame.DirectivesGroup;
    options.Layout = Column(options.Layout, ReadonlyBox, VolatileBox);
    Info.Layout = Column(Explained);
    Layout = Column(VisibilityCombo, ModifiersFrame, Info);
    VisibilityCombo.SetLanguage(CSharp());
    VisibilityCombo.SetEnabledVisibilities(Classifier.Visibilities);
    VisibilityCombo.ItemIndex = 0;
    for (auto* box : {&ReadonlyBox, &VolatileBox})
        box->AllowGrayed = box->Grayed = true;
}

void TLWQCSModifiersForm::Update() {
    ModifiersFrame.UpdateBindingOptions(Classifier, mkMethod);
    ReadonlyBox.Enabled = VolatileBox.Enabled = Classifier.ChildKinds.Has(ckField);
    TDialog::Update();
}

void TLWQCSModifiersForm::StoreTo(TModifiersData& data) const {
    data.Mask = {};
    if (VisibilityCombo.ItemIndex > 0) data.Mask = VisibilityModifiers;
    if (ModifiersFrame.GetBinding() != cbUnchanged) data.Mask = data.Mask + BindingModifiers;
    const std::pair<const TCheckBox&, TModifier> boxes[] = {{ModifiersFrame.NewBox, mdNew},
                                                            {ModifiersFrame.ExternBox, mdExtern},
                                                            {ModifiersFrame.UnsafeBox, mdUnsafe},
                                                            {ReadonlyBox, mdReadOnly},
                                                            {VolatileBox, mdVolatile}};
    data.Values = ModifiersFrame.GetModifiers() + VisibilityToModifiers(VisibilityCombo.GetVisibility());
    for (auto& [box, modifier] : boxes) {
        if (!box.Grayed) data.Mask = data.Mask + modifier;
        data.Values.Set(modifier, box.Checked);
    }
}

bool EditModifiers(TEditable& object) {
    auto& data = static_cast<TModifiersData&>(object);
    TLWQCSModifiersForm form(data);
    if (form.ShowModal() != mrOk) return false;
    form.StoreTo(data);
    return true;
}
