#include "dialogs/members/FieldForm.h"
#include "dialogs/DirectiveWords.h"
#include "dialogs/TypeSuggestions.h"
#include "engine/EditData.h"
#include "rtl/text/Format.h"
#include "sourcemodel/languages/Languages.h"
#include "sourcemodel/services/DataTypes.h"
#include "sourcemodel/services/HungarianTypes.h"
#include "sourcemodel/services/Preferences.h"

TLWFieldEditorForm::TLWFieldEditorForm(TFieldItem& item)
    : TDialog(Format(L"Edit %s field", item.GetOwnerItemName())),
      CreationalWizard(PageControl, CreationalDataOf(item),
                       [this] {
                           return TDescribedMember{Trim(*NameEdit.Text), Trim(*TypeEdit.Text)};
                       }),
      Item(item), Language(item.GetLanguageKind()) {
    Name = L"TLWFieldEditorForm";
    ModifiersGroup.Layout = Column(ReadOnlyBox, NewBox, VolatileBox, UnsafeBox);
    FieldSheet.Layout = Column(NameEdit, TypeEdit, InitializerEdit,
                               Row(FieldKindGroup, ModifiersGroup, VisibilitySelector), Row(HintDirsBtn, Space));
    Layout = Column(PageControl);
    TypeEdit.SetLanguage(Language);
    TypeEdit.Suggest = [this] { return SuggestedFieldType(); };
    NameEdit.OnChange = [this] {
        if (TakeColon(NameEdit)) TypeEdit.RunWizard();
    };
    ReadOnlyBox.OnClick = [this] {
        if (ReadOnlyBox.Checked) VolatileBox.Checked = false;
    };
    VolatileBox.OnClick = [this] {
        if (VolatileBox.Checked) ReadOnlyBox.Checked = false;
    };
    Load();
}

void TLWFieldEditorForm::Load() {
    auto& classifier = OwnerClassifier(Item);
    NameEdit.Text = Item.Name;
    MarkDefaultName(Item, NameEdit);
    TypeEdit.Text = Item.GetDataName();
    InitializerEdit.Text = Item.Initializer;
    if (Item.FieldKind <= fkConst) LoadedKind = Item.FieldKind;
    FieldKindGroup.ItemIndex = LoadedKind;
    FieldKindGroup.Enabled = bool(classifier.FieldKinds - TFieldKinds{fkInstance});
    for (int kind = fkInstance; kind <= fkConst; kind++)
        FieldKindGroup.Buttons[size_t(kind)]->Enabled = classifier.FieldKinds.Has(TFieldKind(kind)) ||
                                                        kind == LoadedKind;

    ReadOnlyBox.Checked = Item.Directives.Has(foReadOnly);
    NewBox.Checked = Item.Directives.Has(foReintroduce);
    VolatileBox.Checked = Item.Directives.Has(foVolatile);
    UnsafeBox.Checked = Item.Directives.Has(foUnsafe);
    NewBox.Visible = VolatileBox.Visible = UnsafeBox.Visible = Language == lanCSharp;
    HintDirsBtn.Visible = Language == lanPascal;
    HintDirsBtn.SetHintDirectives(Item.HintDirectives);

    VisibilitySelector.SetLanguage(LanguageOf(Item));
    VisibilitySelector.EnableVisibilities(classifier.Visibilities);
    VisibilitySelector.SetVisibility(Item.Visibility);
    LoadedVisibility = VisibilitySelector.GetVisibility();
}

std::wstring TLWFieldEditorForm::SuggestedFieldType() const {
    const auto name = PreferencesOf(Language).StripStateFieldPrefix(Trim(*NameEdit.Text));
    std::wstring typeName;
    return HungarianTypeOf(Language, name, typeName) ? typeName : ClassCalledLike(name, Language);
}

void TLWFieldEditorForm::Update() {
    const bool isConstant = FieldKindGroup.ItemIndex == fkConst, isDelphi = Item.GetLanguage().IsDelphi();
    InitializerEdit.Enabled = isConstant || !isDelphi || !Item.Initializer.empty();
    Allow(ReadOnlyBox, !isConstant && (!isDelphi || Item.Directives.Has(foReadOnly)));
    Allow(VolatileBox, !isConstant);
    TDialog::Update();
}

void TLWFieldEditorForm::Accept() {
    CheckNewName(Item, NameEdit);
    CheckCode(TypeEdit, Item.GetDataName(), Language);
    CheckCode(InitializerEdit, Item.Initializer, Language);
    const bool isConstant = FieldKindGroup.ItemIndex == fkConst, isNewKind = FieldKindGroup.ItemIndex != LoadedKind;
    const bool isNewValue = *InitializerEdit.Text != Item.Initializer, isNewType = *TypeEdit.Text != Item.GetDataName();
    if (isConstant && (isNewKind || isNewValue) && IsBlank(*InitializerEdit.Text))
        InitializerEdit.Refuse(L"Constant initializer cannot be empty");
    const bool isVoid = IsBlank(*TypeEdit.Text) || TypeEdit.GetDataType() == dtVoid;
    if ((isNewKind || isNewType) && isVoid) TypeEdit.Refuse(L"Void fields are not allowed");
    CreationalWizard.Validate();
}

void TLWFieldEditorForm::StoreToItem(TFieldItem& item) {
    item.Name = NameEdit.Text;
    if (*TypeEdit.Text != item.GetDataName()) item.SetDataName(Trim(*TypeEdit.Text));
    item.Initializer = InitializerEdit.Text;
    if (FieldKindGroup.ItemIndex != LoadedKind) item.FieldKind = TFieldKind(*FieldKindGroup.ItemIndex);
    item.Directives.Set(foReadOnly, ReadOnlyBox.Checked);
    item.Directives.Set(foReintroduce, NewBox.Checked);
    item.Directives.Set(foVolatile, VolatileBox.Checked);
    item.Directives.Set(foUnsafe, UnsafeBox.Checked);
    TakeIfChanged(item.Visibility, LoadedVisibility, VisibilitySelector.GetVisibility());
    if (Language == lanPascal) ChooseHintDirectives(item, HintDirsBtn.HintDirectives());
    CreationalWizard.StoreSettings();
    TypeEdit.AddToHistory();
}
