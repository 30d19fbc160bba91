#include "dialogs/members/CSPropertyForm.h"
#include "engine/EditData.h"
#include "refactoring/templates/CodeSnippets.h"
#include "rtl/text/Format.h"
#include "sourcemodel/languages/Languages.h"
#include "sourcemodel/services/Preferences.h"

TLWCSPropertyEditorForm::TLWCSPropertyEditorForm(TPropertyItem& item)
    : TDialog(Format(L"Edit %s property", item.GetOwnerItemName())),
      GetterCombo(AccessorsGroup, {}, lanCSharp, GetterSnippets),
      SetterCombo(AccessorsGroup, {}, lanCSharp, SetterSnippets),
      CreationalWizard(PageControl, CreationalDataOf(item), [this] { return Described(); }), Item(item),
      Links(static_cast<TCSharpPropertyLinks&>(item.GetLinks())),
      EditLinks(dynamic_cast<TCSharpPropertyEditLinks*>(&Links)), Classifier(OwnerClassifier(item)) {
    Name = L"TLWCSPropertyEditorForm";
    if (Extracts()) Text = Format(L"Extract %s property", item.GetOwnerItemName());
    SignatureGroup.Layout = Column(NameEdit, TypeEdit, Row(ArrayBox, ArrayEdit));
    AccessorsGroup.Layout = Column(Row(AutoImplementedBox, AutoImplementedHint, StateFieldBox, Space), AccessCodeLbl,
                                   Row(GetBox, GetterCombo), Row(SetBox, SetterCombo));
    StandardSheet.Layout = Column(SignatureGroup, Row(VisibilitySelector, AccessorsGroup), ModifiersFrame);
    Layout = Column(PageControl);
    GetterCombo.Hint = SetterCombo.Hint = AccessCodeLbl.Hint = L"Access code is only inserted in new access methods";
    TypeEdit.Suggest = [this] { return PreferencesOf(lanCSharp).ClassPrefix + Trim(*NameEdit.Text); };
    ArrayBox.OnClick = [this] { ChangeArray(); };
    AutoImplementedBox.OnClick = [this] {
        if (AutoImplementedBox.Checked) {
            GetBox.Checked = SetBox.Checked = true;
            StateFieldBox.Checked = false;
        }
        ChooseSnippets();
    };
    GetBox.OnClick = SetBox.OnClick = StateFieldBox.OnClick = [this] { ChooseSnippets(); };
    Load();
}

void TLWCSPropertyEditorForm::Load() {
    LoadHistories(*this);
    NameEdit.Text = Item.Name;
    MarkDefaultName(Item, NameEdit);
    TypeEdit.Text = Item.GetDataName();
    ArrayBox.Checked = Item.HasDirective(prArray);
    ArrayEdit.Text = Item.ArrayStr;
    const auto modifiers = Item.GetModifiers();
    VisibilitySelector.SetLanguage(CSharp());
    VisibilitySelector.EnableVisibilities(Classifier.Visibilities);
    VisibilitySelector.SetVisibility(ModifiersToVisibility(modifiers));
    ModifiersFrame.SetModifiers(modifiers);
    LoadedModifiers = Modifiers();

    HadGetter = Links.Read.Item && Item.RequiresAccessorBodies();
    HadSetter = Links.Write.Item && Item.RequiresAccessorBodies();
    GetBox.Checked = Links.Read.Kind != rwNone;
    SetBox.Checked = Links.Write.Kind != rwNone;
    StateFieldBox.Checked = Links.HasStateField;
    AutoImplementedBox.Checked = Item.HasDirective(prAutoImplemented);
    if (!EditLinks) return;
    GetterCombo.SelectSnippet(EditLinks->GetterSnippet);
    SetterCombo.SelectSnippet(EditLinks->SetterSnippet);
}

TModifiers TLWCSPropertyEditorForm::Modifiers() const {
    return ModifiersFrame.GetModifiers() + VisibilityToModifiers(VisibilitySelector.GetVisibility());
}

// Rules

void TLWCSPropertyEditorForm::Update() {
    const bool isAuto = AutoImplementedBox.Checked, isIndexer = ArrayBox.Checked;
    ModifiersFrame.UpdateBindingOptions(Classifier, mkMethod, !isIndexer);
    const bool hasBodies = HasBodies();
    NameEdit.Enabled = !isIndexer;
    ArrayEdit.Enabled = isIndexer;
    Allow(AutoImplementedBox, Classifier.MembersRequireBodies && !isIndexer && CSharpLanguageMode() >= clmCSharp3);
    GetBox.Enabled = !isAuto && !Extracts();
    SetBox.Enabled = !isAuto;
    Allow(StateFieldBox, hasBodies && !isIndexer && !isAuto);
    GetterCombo.Enabled = EditLinks && hasBodies && !HadGetter && GetBox.Checked && !isAuto && !Extracts();
    SetterCombo.Enabled = EditLinks && hasBodies && !HadSetter && SetBox.Checked && !isAuto;
    TDialog::Update();
}

bool TLWCSPropertyEditorForm::HasBodies() const {
    return Classifier.MembersRequireBodies && !ModifiersFrame.IsAbstractBinding() && !ModifiersFrame.ExternBox.Checked;
}

// New accessors get the user's usual code, as long as there is the field that it needs.
void TLWCSPropertyEditorForm::ChooseSnippets() {
    auto& preferences = PreferencesOf(lanCSharp);
    auto choose = [&](TSnippetCombo& combo, bool isNew, const wchar_t* type, const std::wstring& usual) {
        const auto chosen = combo.GetSnippetName().empty() ? usual : combo.GetSnippetName();
        const bool hasItsField = StateFieldBox.Checked || !NeedsStateField(lanCSharp, type, chosen);
        const bool isWritten = isNew && HasBodies() && !AutoImplementedBox.Checked;
        combo.SelectSnippet(isWritten && hasItsField ? chosen : std::wstring());
    };
    if (!Extracts()) choose(GetterCombo, GetBox.Checked && !HadGetter, GetterSnippets, preferences.PropReadSnippet);
    choose(SetterCombo, SetBox.Checked && !HadSetter, SetterSnippets, preferences.PropWriteSnippet);
}

void TLWCSPropertyEditorForm::ChangeArray() {
    const std::wstring indexer = L"this";
    if (ArrayBox.Checked) {
        ArrayEdit.Text = Item.ArrayStr.empty() ? L"int Index" : Item.ArrayStr;
        NameEdit.Text = indexer;
        StateFieldBox.Checked = AutoImplementedBox.Checked = false;
        ChooseSnippets();
        if (ModifiersFrame.GetBinding() == cbStatic) ModifiersFrame.SetBinding(cbNonVirtual);
        return;
    }
    ArrayEdit.Text = L"";
    auto* owner = Item.GetOwnerItem();
    if (*NameEdit.Text != indexer) return;
    NameEdit.Text = Item.Name != indexer || !owner ? Item.Name : owner->UniqueChildName(L"NewProperty");
}

TDescribedMember TLWCSPropertyEditorForm::Described() const {
    const auto name = Trim(*NameEdit.Text);
    return {StateFieldBox.Checked ? PreferencesOf(lanCSharp).StateFieldName(name) : name, Trim(*TypeEdit.Text)};
}

// Checks: of what the user has changed

void TLWCSPropertyEditorForm::Accept() {
    CheckNewProperty(Item, NameEdit, ArrayEdit, ArrayBox.Checked);
    if (!GetBox.Checked && !SetBox.Checked && (Links.Read.Kind != rwNone || Links.Write.Kind != rwNone))
        GetBox.Refuse(L"Property without read or write access is not allowed");
    if (Modifiers() != LoadedModifiers)
        ModifiersFrame.CheckVisibility(VisibilitySelector, VisibilitySelector.GetVisibility(), Classifier,
                                       L"properties");
    CheckCode(TypeEdit, Item.GetDataName(), lanCSharp);
    const bool isVoid = TypeEdit.Text->empty() || *TypeEdit.Text == L"void";
    if (isVoid && *TypeEdit.Text != Item.GetDataName()) TypeEdit.Refuse(L"Void properties are not allowed");
    if (StateFieldBox.Checked && !Links.HasStateField && Described().Name == *NameEdit.Text)
        StateFieldBox.Refuse(L"Cannot create / update state field: field would have same name as property");
    CreationalWizard.Validate();

    const bool needsField = (GetterCombo.Enabled &&
                             NeedsStateField(lanCSharp, GetterSnippets, GetterCombo.GetSnippetName())) ||
                            (SetterCombo.Enabled &&
                             NeedsStateField(lanCSharp, SetterSnippets, SetterCombo.GetSnippetName()));
    if (needsField && !StateFieldBox.Checked)
        AskWarning(L"Access code refers to state field although no state field is created.\r\nAccept anyway?");
    if (Extracts() && bool(Modifiers() * TModifiers{mdAbstract, mdExtern}))
        AskWarning(L"Abstract or External property cannot contain extracted code. Continue anyway?");
}

void TLWCSPropertyEditorForm::StoreToItem(TPropertyItem& item) {
    item.Name = NameEdit.Text;
    if (*TypeEdit.Text != item.GetDataName()) item.SetDataName(Trim(*TypeEdit.Text));
    if (Modifiers() != LoadedModifiers) item.SetModifiers(Modifiers());
    item.SetDirective(prArray, ArrayBox.Checked);
    item.SetDirective(prAutoImplemented, AutoImplementedBox.Checked);
    item.ArrayStr = ArrayEdit.Text;
    auto setAccess = [](TPropertyAccess& access, bool has) {
        if (has != (access.Kind != rwNone)) access.Kind = has ? rwMethod : rwNone;
    };
    setAccess(Links.Read, GetBox.Checked);
    setAccess(Links.Write, SetBox.Checked);
    Links.HasStateField = StateFieldBox.Checked;
    if (EditLinks) {
        EditLinks->GetterSnippet = GetterCombo.Enabled ? GetterCombo.GetSnippetName() : std::wstring();
        EditLinks->SetterSnippet = SetterCombo.Enabled ? SetterCombo.GetSnippetName() : std::wstring();
    }
    CreationalWizard.StoreSettings();
    TypeEdit.AddToHistory();
}
