#include "dialogs/members/EventForm.h"
#include "rtl/text/Format.h"
#include "sourcemodel/languages/Languages.h"
#include "sourcemodel/model/CodeItemModel.h"
#include "sourcemodel/services/DataTypes.h"
#include "sourcemodel/services/Preferences.h"

static constexpr TBindingKind Bindings[] = {bkStatic, bkVirtual, bkDynamic};

TLWEventEditorForm::TLWEventEditorForm(const TEventInfoItem& item)
    : TDialog(Format(L"Edit %s Event", item.GetOwnerItemName())), Item(item), Language(item.GetLanguageKind()),
      Classifier(OwnerClassifier(item)) {
    const bool isCSharp = Language == lanCSharp;
    Name = isCSharp ? L"TLWCSEventEditorForm" : L"TLWPascalEventEditorForm";
    StaticBox.Visible = !isCSharp;
    MulticastBox.Visible = ModifiersFrame.Visible = isCSharp;
    ModifiersFrame.BindingGroup.Text = L"Event Binding &Kind";
    DispatchGroup.Name = L"DispatchMethod";
    EventGroup.Layout = Column(NameEdit, DataNameCombo, VisibilitySelector, StaticBox, MulticastBox, ModifiersFrame);
    DispatchGroup.Layout = Column(Row(HasDispatchBox, DispatchHint, Space), Row(DispatchNameEdit, CopyBtn),
                                  DispatchVisibilitySelector, DispatchBindingBox);
    Layout = Column(EventGroup, DispatchGroup);
    HasDispatchBox.Hint = L"Add a Dispatch Method, even if one already exists. "
                          L"This option does not modify an existing dispatch method";
    if (!isCSharp) SharedMnemonics = L"C";   // of the static property as well
    if (isCSharp) DispatchBindingBox.Items = {L"Non Virtual", L"Virtual"};
    CopyBtn.Picture = TPicture::Copy;
    CopyBtn.Hint = L"Copy event name";
    CopyBtn.OnClick = [this] { DispatchNameEdit.Text = DispatchName(); };
    HasDispatchBox.OnClick = [this] {
        if (HasDispatchBox.Checked && DispatchNameEdit.Text->empty()) DispatchNameEdit.Text = DispatchName();
    };
    Load();
}

void TLWEventEditorForm::Load() {
    NameEdit.Text = Item.Name;
    MarkDefaultName(Item, NameEdit);
    auto types = CodeItemModel().CollectGlobalDelegateNames(Language);
    types.push_back(Language == lanCSharp ? L"EventHandler" : L"TNotifyEvent");
    DataNameCombo.Items = SortedNames(types);
    DataNameCombo.Text = Item.GetDataName();
    for (auto* selector : {&VisibilitySelector, &DispatchVisibilitySelector}) {
        selector->SetLanguage(LanguageOf(Item));
        selector->SetEnabledVisibilities(Classifier.Visibilities);
    }
    VisibilitySelector.Enabled = Classifier.HasMemberVisibility;
    VisibilitySelector.SetVisibility(Item.Visibility);
    LoadedVisibility = VisibilitySelector.GetVisibility();
    StaticBox.Checked = Item.IsStatic();
    StaticBox.Enabled = Classifier.SupportsClassMethods;
    MulticastBox.Checked = Item.UsesAddRemove;
    ModifiersFrame.SetModifiers(Item.GetModifiers());
    LoadedModifiers = Modifiers();
    DispatchVisibilitySelector.SetVisibility(Item.DispatchVisibility);
    const auto binding = size_t(std::ranges::find(Bindings, Item.DispatchBinding) - Bindings);
    DispatchBindingBox.ItemIndex = binding < DispatchBindingBox.Items->size() ? int(binding) : 0;
}

TModifiers TLWEventEditorForm::Modifiers() const {
    return ModifiersFrame.GetModifiers() + VisibilityToModifiers(VisibilitySelector.GetVisibility());
}

void TLWEventEditorForm::Update() {
    ModifiersFrame.UpdateBindingOptions(Classifier, mkMethod);
    Allow(MulticastBox,
          Classifier.MembersRequireBodies && !ModifiersFrame.IsAbstractBinding() && !ModifiersFrame.ExternBox.Checked);
    HasDispatchBox.Enabled = Classifier.ChildKinds.Has(ckField) && Classifier.ChildKinds.Has(ckMethod);
    const bool dispatches = HasDispatchBox.Enabled && HasDispatchBox.Checked;
    DispatchNameEdit.Enabled = CopyBtn.Enabled = dispatches;
    DispatchVisibilitySelector.Enabled = dispatches && Classifier.HasMemberVisibility;
    DispatchBindingBox.Enabled = dispatches && Classifier.BindingKinds.Has(bkVirtual);
    TDialog::Update();
}

std::wstring TLWEventEditorForm::DispatchName() const {
    const std::wstring event = Trim(*NameEdit.Text);
    auto name = event.substr(event.rfind(L'.') + 1);
    if (StartsText(L"On", name)) name.erase(0, 2);
    name = PreferencesOf(Language).EventDispatchPrefix + name;
    return name != event && LanguageOfKind(Language).Validator().IsValidIdentifier(name) ? name : L"_" + name;
}

void TLWEventEditorForm::Accept() {
    CheckNewName(Item, NameEdit);
    if (Language == lanCSharp && Modifiers() != LoadedModifiers)
        ModifiersFrame.CheckVisibility(VisibilitySelector, VisibilitySelector.GetVisibility(), Classifier, L"events");
    CheckCode(DataNameCombo, Item.GetDataName(), Language);
    if (*DataNameCombo.Text != Item.GetDataName() && DataTypeOfName(Language, DataNameCombo.Text) == dtVoid)
        DataNameCombo.Refuse(L"Void events are not allowed");
    if (HasDispatchBox.Checked) CheckDispatch();
}

void TLWEventEditorForm::CheckDispatch() {
    DispatchNameEdit.Text = Trim(*DispatchNameEdit.Text);
    if (LanguageOfKind(Language).SameIdentifier(*DispatchNameEdit.Text, *NameEdit.Text))
        DispatchNameEdit.Refuse(L"Dispatch method cannot have the same name as the event");
    TMethodItem method;
    method.DetachedOwner = Item.GetOwnerItem();
    DispatchNameEdit.SetFocus();
    method.ValidateRename({}, DispatchNameEdit.Text);
}

void TLWEventEditorForm::StoreToItem(TEventInfoItem& item) {
    item.Name = NameEdit.Text;
    item.SetDataName(DataNameCombo.Text);
    if (Language == lanCSharp) {
        if (Modifiers() != LoadedModifiers) item.SetModifiers(Modifiers());
        item.UsesAddRemove = MulticastBox.Checked;
    } else {
        TakeIfChanged(item.Visibility, LoadedVisibility, VisibilitySelector.GetVisibility());
        item.SetStatic(StaticBox.Checked);
    }
    item.CreateDispatch = HasDispatchBox.Checked;
    item.DispatchName = DispatchNameEdit.Text;
    item.DispatchVisibility = DispatchVisibilitySelector.GetVisibility();
    item.DispatchBinding = Bindings[size_t(*DispatchBindingBox.ItemIndex)];
}
