#include "dialogs/members/PropertyForm.h"
#include "engine/EditData.h"
#include "refactoring/templates/CodeSnippets.h"
#include "rtl/text/Format.h"
#include "sourcemodel/languages/Languages.h"
#include "sourcemodel/model/CodeItemModel.h"
#include "sourcemodel/services/DataTypes.h"
#include "sourcemodel/services/Preferences.h"

static constexpr TBindingKind AccessorBindings[] = {bkStatic, bkVirtual, bkAbstract, bkOverride};

static TLines AccessKinds(bool reads) {
    if (reads) return {L"None", L"&Field", L"&Method", L"&Custom"};
    return {L"None", L"Fi&eld", L"Met&hod", L"C&ustom"};
}

TPropertyAccessPanel::TPropertyAccessPanel(TControl& owner, bool reads)
    : TPanel(owner), AccessGroup(*this, reads ? L"Read Access" : L"Write Access", AccessKinds(reads), -1, 2),
      SnippetCombo(*this, reads ? L"Read Code" : L"Write Code", lanPascal, reads ? GetterSnippets : SetterSnippets) {
    Layout = Column(AccessGroup, SpecEdit, SnippetCombo, BindingCombo, VisibilityCombo);
    SpecEdit.Chars = 18;
    SnippetCombo.Hint = L"Access code is only inserted in new access methods";
}

bool TPropertyAccessPanel::UsesFieldName() const {
    const auto name = SnippetCombo.GetSnippetName();
    if (name.empty()) return false;
    auto* type = CodeSnippets(lanPascal).FindSnippetType(SnippetCombo.Label->Text == L"Read Code" ? GetterSnippets
                                                                                                  : SetterSnippets);
    auto* snippet = type ? type->FindSnippet(name) : nullptr;
    return snippet && FindText(L"<!FieldName!>", snippet->Code) != std::wstring::npos;
}

static TCreationalWizardData* CreationalDataOf(TPropertyItem& item) {
    auto* info = dynamic_cast<TPropertyEditInfo*>(&item);
    return info ? &info->Creational : nullptr;
}

static std::wstring TitleOf(TPropertyItem& item) {
    auto* links = dynamic_cast<TPascalPropertyEditLinks*>(&item.GetLinks());
    const bool extracts = links && links->EditMode == pdExtract;
    return Format(extracts ? L"Extract %s property" : L"Edit %s property", item.GetOwnerItemName());
}

TLWPropertyEditorForm::TLWPropertyEditorForm(TPropertyItem& item)
    : TDialog(TitleOf(item)), CreationalWizard(PageControl, CreationalDataOf(item), [this] { return Described(); }),
      Item(item), Links(static_cast<TPascalPropertyLinks&>(item.GetLinks())),
      EditLinks(dynamic_cast<TPascalPropertyEditLinks*>(&Links)), Classifier(OwnerClassifier(item)) {
    Name = L"TLWChromePropertyEditorForm";
    BindingGroup.Name = L"ShowBinding";
    BindingGroup.Layout = Column(Row(BindingCombo, FinalBox, ReintroduceBox, StaticBox), Row(IsNotifiedBox, NotifyEdit),
                                 ImplementsEdit);
    StandardSheet.Layout = Column(NameEdit, TypeEdit, Row(ArrayBox, ArrayEdit, DefaultArrayBox),
                                  Row(Read, Write, VisibilitySelector), Row(WriteParEdit, ConstParBox), StateFieldBox,
                                  BindingGroup);
    Layout = Column(PageControl);

    TypeEdit.Suggest = [this] { return PreferencesOf(lanPascal).ClassPrefix + NewName(); };
    for (auto* access : {&Read, &Write})
        access->AccessGroup.OnChange = [this, access] { ChangeAccess(*access); };
    StateFieldBox.OnClick = [this] {
        ChangeAccess(Read);
        ChangeAccess(Write);
    };
    ArrayBox.OnClick = [this] { ChangeArray(); };
    DefaultArrayBox.OnClick = [this] {
        if (!DefaultArrayBox.Checked || ArrayBox.Checked) return;
        ArrayBox.Checked = true;
        ChangeArray();
    };
    Load();
}

// Loading

static int BindingOf(const TPropertyItem& item) {
    if (item.HasDirective(prAbstract)) return 2;
    if (item.HasDirective(prVirtual)) return 1;
    return item.HasDirective(prOverride) ? 3 : 0;
}

void TLWPropertyEditorForm::LoadAccess(TPropertyAccessPanel& panel, const TPropertyAccess& access,
                                       const std::wstring& spec, const std::wstring& method) {
    auto* owner = Item.GetOwnerItem();
    panel.HasMethod = owner && owner->FindChildByScopedName(method);
    panel.LoadedAccess = access.Kind;
    panel.AccessGroup.ItemIndex = access.Kind;
    panel.SpecEdit.Text = spec;
    panel.VisibilityCombo.SetEnabledVisibilities(Classifier.Visibilities);
}

void TLWPropertyEditorForm::Load() {
    LoadHistories(*this);
    NameEdit.Text = Item.Name;
    MarkDefaultName(Item, *NameEdit.Label);
    TypeEdit.Text = Item.GetDataName();
    ArrayBox.Checked = Item.HasDirective(prArray);
    ArrayEdit.Text = Item.ArrayStr;
    DefaultArrayBox.Checked = Item.HasDirective(prDefaultArray);
    LoadAccess(Read, Links.Read, Item.ReadSpec, Item.GetReadMethodName());
    LoadAccess(Write, Links.Write, Item.WriteSpec, Item.GetWriteMethodName());
    if (EditLinks) {
        auto bindingIndex = [](TBindingKind kind) {
            const auto found = std::ranges::find(AccessorBindings, kind);
            return found == std::end(AccessorBindings) ? 0 : int(found - AccessorBindings);
        };
        Read.BindingCombo.ItemIndex = bindingIndex(EditLinks->ReadBinding);
        Write.BindingCombo.ItemIndex = bindingIndex(EditLinks->WriteBinding);
        Read.VisibilityCombo.SetVisibility(EditLinks->ReadVisibility);
        Write.VisibilityCombo.SetVisibility(EditLinks->WriteVisibility);
        Read.SnippetCombo.SelectSnippet(Read.HasMethod ? std::wstring() : EditLinks->GetterSnippet);
        Write.SnippetCombo.SelectSnippet(Write.HasMethod ? std::wstring() : EditLinks->SetterSnippet);
    }
    for (auto* panel : {&Read, &Write})
        panel->LoadedVisibility = panel->VisibilityCombo.GetVisibility();
    StateFieldBox.Checked = Links.HasStateField;
    ConstParBox.Checked = Links.SetterValueIsConst;
    WriteParEdit.Text = Links.SetterValueName;

    VisibilitySelector.EnableVisibilities(Classifier.Visibilities);
    VisibilitySelector.SetVisibility(Item.Visibility);
    LoadedVisibility = VisibilitySelector.GetVisibility();
    LoadedBinding = BindingOf(Item);
    BindingCombo.ItemIndex = LoadedBinding;
    FinalBox.Checked = Item.HasDirective(prSealed);
    ReintroduceBox.Checked = Item.HasDirective(prReintroduce);
    StaticBox.Checked = Item.IsStatic();
    IsNotifiedBox.Checked = Item.HasDirective(prNotify);
    NotifyEdit.Text = Item.NotifyStr;
    ImplementsEdit.Items = CodeItemModel().CollectTypeNames({ckInterface, ckDispInterface}, lanPascal);
    ImplementsEdit.Text = Item.ImplementsStr;
}

// Rules

bool TLWPropertyEditorForm::UsesStateField() const {
    return Read.Access() == rwField || Write.Access() == rwField || StateFieldBox.Checked;
}

// What a property names follows its own name, unless the user says it himself.
void TLWPropertyEditorForm::UpdateAccess(TPropertyAccessPanel& panel, const std::wstring& loadedSpec,
                                         const std::wstring& method) {
    const auto access = panel.Access();
    const bool isLoaded = access == panel.LoadedAccess && NewName() == Item.Name;
    if (access != rwCustom) {
        std::wstring spec;
        if (access == rwField) spec = PreferencesOf(lanPascal).StateFieldName(NewName());
        if (access == rwMethod) spec = method;
        panel.SpecEdit.Text = isLoaded ? loadedSpec : spec;
    }
    const bool isMethod = access == rwMethod, isInterface = Classifier.IsInterfaceKind();
    panel.AccessGroup.Buttons[rwField]->Enabled = !isInterface && !ArrayBox.Checked;
    panel.SpecEdit.Enabled = access == rwCustom;
    panel.SnippetCombo.Enabled = EditLinks && isMethod && !isInterface;
    panel.BindingCombo.Enabled = EditLinks && isMethod && !StaticBox.Checked && Classifier.BindingKinds.Has(bkVirtual);
    panel.VisibilityCombo.Enabled = EditLinks && isMethod && Classifier.HasMemberVisibility && !panel.HasMethod;
}

void TLWPropertyEditorForm::Update() {
    const auto name = NewName();
    UpdateAccess(Read, Item.ReadSpec, Item.ReadMethodNameFor(name));
    UpdateAccess(Write, Item.WriteSpec, Item.WriteMethodNameFor(name));
    const bool hasField = Read.Access() == rwField || Write.Access() == rwField;
    const bool hasAccess = Read.Access() != rwNone || Write.Access() != rwNone;
    StateFieldBox.Enabled = !Classifier.IsInterfaceKind() && !hasField && hasAccess && !ArrayBox.Checked;
    ArrayEdit.Enabled = ArrayBox.Checked;
    WriteParEdit.Enabled = ConstParBox.Enabled = Write.Access() == rwMethod;
    BindingGroup.Enabled = !Classifier.IsInterfaceKind();
    NotifyEdit.Enabled = IsNotifiedBox.Checked;
    StaticBox.Enabled = Classifier.SupportsClassMethods;
    TDialog::Update();
}

void TLWPropertyEditorForm::ChangeAccess(TPropertyAccessPanel& panel) {
    if (panel.Access() == rwCustom && panel.SpecEdit.Text->empty())
        panel.SpecEdit.Text = &panel == &Read ? Item.ReadMethodNameFor(NewName()) : Item.WriteMethodNameFor(NewName());
    auto& preferences = PreferencesOf(lanPascal);
    if (&panel == &Write && panel.Access() == rwMethod && WriteParEdit.Text->empty())
        WriteParEdit.Text = preferences.PropWriteParam;
    const bool isNewMethod = panel.Access() == rwMethod && !panel.HasMethod;
    if (isNewMethod && panel.SnippetCombo.GetSnippetName().empty())
        panel.SnippetCombo.SelectSnippet(&panel == &Read ? preferences.PropReadSnippet : preferences.PropWriteSnippet);
    if (!UsesStateField() && panel.UsesFieldName()) panel.SnippetCombo.SelectSnippet({});
}

void TLWPropertyEditorForm::ChangeArray() {
    if (!ArrayBox.Checked) {
        ArrayEdit.Text = L"";
        DefaultArrayBox.Checked = false;
        return;
    }
    ArrayEdit.Text = Item.ArrayStr.empty() ? L"Index: Integer" : Item.ArrayStr;
    StateFieldBox.Checked = false;
    for (auto* panel : {&Read, &Write}) {
        if (panel->Access() != rwField) continue;
        panel->AccessGroup.ItemIndex = rwMethod;
        ChangeAccess(*panel);
    }
}

TDescribedMember TLWPropertyEditorForm::Described() const {
    const auto name = NewName();
    return {UsesStateField() ? PreferencesOf(lanPascal).StateFieldName(name) : name, Trim(*TypeEdit.Text),
            Item.DefaultStr};
}

// Checks: of what the user has changed

void TLWPropertyEditorForm::Accept() {
    ArrayEdit.Text = Trim(*ArrayEdit.Text);
    if (*ArrayEdit.Text != Item.ArrayStr) {
        ArrayEdit.SetFocus();
        std::wstring params = ArrayEdit.Text;
        CheckParamListText(params, lanPascal);
        ArrayEdit.Text = params;
    }
    TPropertyItem changed;   // an indexer is told from others by its parameters
    changed.DetachedOwner = Item.GetOwnerItem();
    changed.Assign(Item);
    changed.SetDirective(prArray, ArrayBox.Checked);
    changed.ArrayStr = ArrayEdit.Text;
    CheckNewName(changed, NameEdit);
    WriteParEdit.Text = Trim(*WriteParEdit.Text);
    const bool isNewParam = *WriteParEdit.Text != Links.SetterValueName || Write.LoadedAccess != rwMethod;
    if (Write.Access() == rwMethod && isNewParam && !Chrome().Validator().IsValidName(ckVar, *WriteParEdit.Text))
        WriteParEdit.Refuse(Format(L"%s is not a valid write method parameter", *WriteParEdit.Text));
    if (*TypeEdit.Text != Item.GetDataName() && TypeEdit.GetDataType() == dtVoid)
        TypeEdit.Refuse(L"Void properties are not allowed");
    CreationalWizard.Validate();
    CheckSnippets();
    CheckVisibilities();
}

void TLWPropertyEditorForm::CheckSnippets() {
    auto replaces = [](const TPropertyAccessPanel& panel) {
        return panel.HasMethod && panel.SnippetCombo.Enabled && !panel.SnippetCombo.GetSnippetName().empty();
    };
    std::wstring replaced = replaces(Read) ? L"Read Code" : L"";
    if (replaces(Write)) replaced += replaced.empty() ? L"Write Code" : L" and Write Code";
    if (!replaced.empty())
        AskToGoOn(L"Existing Property " + replaced + L"\r\nwill be replaced by selected code snippets.\r\nContinue?");
    const bool needsField = (Read.SnippetCombo.Enabled && Read.UsesFieldName()) ||
                            (Write.SnippetCombo.Enabled && Write.UsesFieldName());
    if (needsField && !UsesStateField())
        AskWarning(L"Access code refers to state field although no state field is created.\r\nAccept anyway?");
    if (EditLinks && EditLinks->EditMode == pdExtract && Read.BindingCombo.ItemIndex == 2)
        AskWarning(L"Abstract read access method cannot contain extracted code. Continue anyway?");
}

void TLWPropertyEditorForm::CheckVisibilities() {
    const auto own = VisibilitySelector.GetVisibility();
    auto highest = own;
    for (auto* panel : {&Read, &Write}) {
        const auto visibility = panel->VisibilityCombo.GetVisibility();
        const bool isChanged = own != LoadedVisibility || visibility != panel->LoadedVisibility;
        if (panel->VisibilityCombo.Enabled && isChanged) highest = std::max(highest, visibility);
    }
    if (highest == own) return;
    AskWarning(Format(L"Access method visibility (%s) less restricted\r\nthan property visibility (%s). Accept anyway?",
                      VisibilityToText(highest), VisibilityToText(own)));
}

// The result

void TLWPropertyEditorForm::StoreToItem(TPropertyItem& item) {
    item.Name = NameEdit.Text;
    item.SetDataName(Trim(*TypeEdit.Text));
    TakeIfChanged(item.Visibility, LoadedVisibility, VisibilitySelector.GetVisibility());
    item.SetDirective(prArray, ArrayBox.Checked);
    item.SetDirective(prDefaultArray, DefaultArrayBox.Checked);
    item.ArrayStr = ArrayEdit.Text;
    item.ReadSpec = Trim(*Read.SpecEdit.Text);
    item.WriteSpec = Trim(*Write.SpecEdit.Text);
    item.SetStatic(StaticBox.Checked);
    item.SetDirective(prSealed, FinalBox.Checked);
    item.SetDirective(prReintroduce, ReintroduceBox.Checked);
    item.SetDirective(prNotify, IsNotifiedBox.Checked);
    item.NotifyStr = IsNotifiedBox.Checked ? *NotifyEdit.Text : std::wstring();
    item.ImplementsStr = ImplementsEdit.Text;
    if (BindingCombo.ItemIndex != LoadedBinding) {
        item.SetDirective(prVirtual, BindingCombo.ItemIndex == 1 || BindingCombo.ItemIndex == 2);
        item.SetDirective(prAbstract, BindingCombo.ItemIndex == 2);
        item.SetDirective(prOverride, BindingCombo.ItemIndex == 3);
    }

    Links.Read.Kind = Read.Access();
    Links.Write.Kind = Write.Access();
    Links.HasStateField = StateFieldBox.Checked;
    Links.SetterValueIsConst = ConstParBox.Checked;
    Links.SetterValueName = WriteParEdit.Text;
    if (EditLinks) {
        EditLinks->ReadBinding = AccessorBindings[size_t(*Read.BindingCombo.ItemIndex)];
        EditLinks->WriteBinding = AccessorBindings[size_t(*Write.BindingCombo.ItemIndex)];
        TakeIfChanged(EditLinks->ReadVisibility, Read.LoadedVisibility, Read.VisibilityCombo.GetVisibility());
        TakeIfChanged(EditLinks->WriteVisibility, Write.LoadedVisibility, Write.VisibilityCombo.GetVisibility());
        auto snippetOf = [](const TPropertyAccessPanel& panel) {
            return panel.SnippetCombo.Enabled ? panel.SnippetCombo.GetSnippetName() : std::wstring();
        };
        EditLinks->GetterSnippet = snippetOf(Read);
        EditLinks->SetterSnippet = snippetOf(Write);
    }
    CreationalWizard.StoreSettings();
    TypeEdit.AddToHistory();
}
