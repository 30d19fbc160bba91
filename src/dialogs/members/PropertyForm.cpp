#include "dialogs/members/PropertyForm.h"
#include "dialogs/DirectiveWords.h"
#include "engine/EditData.h"
#include "refactoring/templates/CodeSnippets.h"
#include "rtl/text/Format.h"
#include "sourcemodel/languages/Languages.h"
#include "sourcemodel/model/CodeItemModel.h"
#include "sourcemodel/services/DataTypes.h"
#include "sourcemodel/services/Preferences.h"

// As the form offers them, of the property and of its methods
static constexpr TBindingKind PropertyBindings[] = {bkStatic, bkVirtual, bkAbstract, bkOverride};

static int PlaceOf(TBindingKind binding) {
    const auto found = std::ranges::find(PropertyBindings, binding);
    return found == std::end(PropertyBindings) ? 0 : int(found - PropertyBindings);
}

static TLines AccessKinds(bool reads) {
    if (reads) return {L"None", L"&Field", L"&Method", L"&Custom"};
    return {L"None", L"Fi&eld", L"Met&hod", L"C&ustom"};
}

TPropertyAccessPanel::TPropertyAccessPanel(TControl& owner, bool reads)
    : TPanel(owner), Reads(reads),
      AccessGroup(*this, reads ? L"Read Access" : L"Write Access", AccessKinds(reads), -1, 2),
      MethodGroup(*this, reads ? L"Read Method" : L"Write Method"),
      SnippetCombo(MethodGroup, reads ? L"Read Code" : L"Write Code", lanPascal,
                   reads ? GetterSnippets : SetterSnippets) {
    AccessGroup.Layout = Column(AccessGroup.Layout, SpecEdit);
    MethodGroup.Layout = Column(SnippetCombo, BindingCombo, VisibilityCombo);
    Layout = Column(AccessGroup, MethodGroup);
    SpecEdit.Chars = 18;
    SnippetCombo.Hint = SnippetCombo.Label->Hint = L"Access code is only inserted in new access methods";
    BindingCombo.Hint = L"Method Binding";
    VisibilityCombo.Hint = L"Method Visibility";
}

TBindingKind TPropertyAccessPanel::Binding() const { return PropertyBindings[size_t(*BindingCombo.ItemIndex)]; }

bool TPropertyAccessPanel::UsesFieldName() const {
    return NeedsStateField(lanPascal, Reads ? GetterSnippets : SetterSnippets, SnippetCombo.GetSnippetName());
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
    SharedMnemonics = L"P";   // of the presets and a parameter's name
    BindingGroup.Name = L"ShowBinding";
    BindingGroup.Layout = Row(BindingKindGroup, Column(FinalBox, ReintroduceBox, StaticBox),
                              Column(Row(IsNotifiedBox, NotifyEdit), ImplementsEdit));
    Write.MethodGroup.Layout = Column(Write.SnippetCombo, Write.BindingCombo, Write.VisibilityCombo, WriteParEdit,
                                      ConstParBox);
    StandardSheet.Layout = Column(NameEdit, TypeEdit, Row(ArrayBox, ArrayEdit, DefaultArrayBox),
                                  Row(Column(Read), Column(Write), VisibilitySelector), StateFieldBox, BindingGroup);
    Layout = Column(PageControl);

    if (item.UsesAddRemove) {
        Read.AccessGroup.Text = L"Add";
        Write.AccessGroup.Text = L"Remove";
        Read.MethodGroup.Text = L"Add Method";
        Write.MethodGroup.Text = L"Remove Method";
    }
    TypeEdit.Suggest = [this] { return PreferencesOf(lanPascal).ClassPrefix + NewName(); };
    for (auto* access : {&Read, &Write}) {
        access->AccessGroup.OnChange = [this, access] {
            if (access->Access() == rwCustom) ProposeSpec(*access);
            ChangeAccess(*access);
        };
        access->BindingCombo.OnChange = [this, access] { ChangeAccessorBinding(*access); };
        access->SpecEdit.OnDropDown = [this, access] { access->SpecEdit.Items = AccessorsInType(access->Reads); };
    }
    PresetsBtn.Current = [this] { return CurrentSettings(); };
    PresetsBtn.Apply = [this](auto& preset) { ApplyPreset(preset); };
    IsNotifiedBox.OnClick = [this] {
        if (!IsNotifiedBox.Checked) NotifyEdit.Text = L"";
    };
    StateFieldBox.OnClick = [this] {
        ChooseSnippet(Read);
        ChooseSnippet(Write);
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

static TBindingKind BindingOf(const TPropertyItem& item) {
    if (item.HasDirective(prAbstract)) return bkAbstract;
    if (item.HasDirective(prVirtual)) return bkVirtual;
    return item.HasDirective(prOverride) ? bkOverride : bkStatic;
}

void TLWPropertyEditorForm::LoadAccess(TPropertyAccessPanel& panel, const TPropertyAccess& access,
                                       const std::wstring& spec, const std::wstring& method) {
    auto* owner = Item.GetOwnerItem();
    panel.HasMethod = owner && owner->FindChildByScopedName(method);
    if (panel.HasMethod) panel.SnippetCombo.Label->Text = L"Replace " + panel.SnippetCombo.Label->Text;
    panel.LoadedAccess = access.Kind;
    panel.AccessGroup.ItemIndex = access.Kind;
    panel.SpecEdit.Text = spec;
    panel.VisibilityCombo.SetLanguage(LanguageOf(Item));
    panel.VisibilityCombo.SetEnabledVisibilities(Classifier.Visibilities);
}

void TLWPropertyEditorForm::Load() {
    LoadHistories(*this);
    NameEdit.Text = Item.Name;
    MarkDefaultName(Item, NameEdit);
    TypeEdit.Text = Item.GetDataName();
    ArrayBox.Checked = Item.HasDirective(prArray);
    ArrayEdit.Text = Item.ArrayStr;
    DefaultArrayBox.Checked = Item.HasDirective(prDefaultArray);
    LoadAccess(Read, Links.Read, Item.ReadSpec, Item.GetReadMethodName());
    LoadAccess(Write, Links.Write, Item.WriteSpec, Item.GetWriteMethodName());
    if (EditLinks) {
        Read.BindingCombo.ItemIndex = PlaceOf(EditLinks->ReadBinding);
        Write.BindingCombo.ItemIndex = PlaceOf(EditLinks->WriteBinding);
        Read.VisibilityCombo.SetVisibility(EditLinks->ReadVisibility);
        Write.VisibilityCombo.SetVisibility(EditLinks->WriteVisibility);
        Read.SnippetCombo.SelectSnippet(Read.HasMethod ? std::wstring() : EditLinks->GetterSnippet);
        Write.SnippetCombo.SelectSnippet(Write.HasMethod ? std::wstring() : EditLinks->SetterSnippet);
    }
    for (auto* panel : {&Read, &Write})
        panel->LoadedVisibility = panel->VisibilityCombo.GetVisibility();
    StateFieldBox.Checked = Links.HasStateField;
    ConstParBox.Checked = Links.SetterValueIsConst;
    if (Write.Access() == rwMethod) WriteParEdit.Text = Links.SetterValueName;

    VisibilitySelector.SetLanguage(LanguageOf(Item));
    VisibilitySelector.EnableVisibilities(Classifier.Visibilities);
    VisibilitySelector.SetVisibility(Item.Visibility);
    LoadedVisibility = VisibilitySelector.GetVisibility();
    LoadedBinding = BindingOf(Item);
    BindingKindGroup.ItemIndex = PlaceOf(LoadedBinding);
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
        panel.SpecEdit.Text = isLoaded && !loadedSpec.empty() ? loadedSpec : spec;
    }
    const bool isMethod = access == rwMethod, isInterface = Classifier.IsInterfaceKind();
    const bool isExtracted = panel.Reads && Extracts();   // the code becomes a method, which reads it
    panel.AccessGroup.Enabled = !isExtracted;
    panel.AccessGroup.Buttons[rwField]->Enabled = !isInterface && !ArrayBox.Checked;
    panel.SpecEdit.Enabled = access == rwCustom;
    const bool isOfEvent = Item.UsesAddRemove;   // its code and visibility follow from that
    panel.SnippetCombo.Enabled = EditLinks && isMethod && !isInterface && !isExtracted && !isOfEvent;
    panel.BindingCombo.Enabled = EditLinks && isMethod && !StaticBox.Checked && Classifier.BindingKinds.Has(bkVirtual);
    panel.VisibilityCombo.Enabled = EditLinks && isMethod && Classifier.HasMemberVisibility && !panel.HasMethod &&
                                    !isOfEvent;
}

void TLWPropertyEditorForm::Update() {
    const auto name = NewName();
    UpdateAccess(Read, Item.ReadSpec, Item.ReadMethodNameFor(name));
    UpdateAccess(Write, Item.WriteSpec, Item.WriteMethodNameFor(name));
    const bool hasField = Read.Access() == rwField || Write.Access() == rwField;
    const bool hasAccess = Read.Access() != rwNone || Write.Access() != rwNone;
    Allow(StateFieldBox, !Classifier.IsInterfaceKind() && !hasField && hasAccess && !ArrayBox.Checked);
    ArrayEdit.Enabled = ArrayBox.Checked;
    WriteParEdit.Enabled = Write.Access() == rwMethod;
    Allow(ConstParBox, Write.Access() == rwMethod);
    BindingGroup.Enabled = !Classifier.IsInterfaceKind();
    const bool isDelphi = Item.GetLanguage().IsDelphi();
    BindingKindGroup.Enabled = !isDelphi || LoadedBinding != bkStatic;   // Delphi's properties have no binding
    Allow(FinalBox, !isDelphi || Item.HasDirective(prSealed));
    Allow(ReintroduceBox, !isDelphi || Item.HasDirective(prReintroduce));
    Allow(IsNotifiedBox, !isDelphi || Item.HasDirective(prNotify));
    ImplementsEdit.Enabled = Classifier.SupportsInterfaces;
    NotifyEdit.Enabled = IsNotifiedBox.Checked;
    StaticBox.Enabled = Classifier.SupportsClassMethods;
    TDialog::Update();
}

// The user goes on from what it named before.
void TLWPropertyEditorForm::ProposeSpec(TPropertyAccessPanel& panel) {
    const auto& loaded = panel.Reads ? Item.ReadSpec : Item.WriteSpec;
    const auto method = panel.Reads ? Item.ReadMethodNameFor(NewName()) : Item.WriteMethodNameFor(NewName());
    panel.SpecEdit.Text = loaded.empty() ? method : loaded;
}

void TLWPropertyEditorForm::ChangeWriteParam() {
    auto& preferences = PreferencesOf(lanPascal);
    const bool hasParam = Write.Access() == rwMethod;
    const auto& usual = Links.SetterValueName.empty() ? preferences.SetterParam() : Links.SetterValueName;
    if (!hasParam)
        WriteParEdit.Text = L"";
    else if (WriteParEdit.Text->empty())
        WriteParEdit.Text = usual;
    if (preferences.PropConstWriteParam) ConstParBox.Checked = hasParam;
}

void TLWPropertyEditorForm::ChangeAccess(TPropertyAccessPanel& panel) {
    if (!panel.Reads) ChangeWriteParam();
    ChooseSnippet(Read);   // the code of both may need the state field, which one of them has kept alone
    ChooseSnippet(Write);
}

// A new method gets the user's usual code, as long as there is the field that it needs.
void TLWPropertyEditorForm::ChooseSnippet(TPropertyAccessPanel& panel) {
    if (panel.Reads && Extracts()) return;
    auto& preferences = PreferencesOf(lanPascal);
    const bool isMethod = panel.Access() == rwMethod, isNewMethod = isMethod && !panel.HasMethod;
    if (!isMethod) panel.SnippetCombo.SelectSnippet({});
    if (isNewMethod && panel.SnippetCombo.GetSnippetName().empty())
        panel.SnippetCombo.SelectSnippet(panel.Reads ? preferences.PropReadSnippet : preferences.PropWriteSnippet);
    if (!UsesStateField() && panel.UsesFieldName()) panel.SnippetCombo.SelectSnippet({});
}

// What can be overridden must be seen by descendants.
void TLWPropertyEditorForm::ChangeAccessorBinding(TPropertyAccessPanel& panel) {
    if (panel.Binding() == bkStatic || panel.VisibilityCombo.GetVisibility() != scStrictPrivate) return;
    const auto own = VisibilitySelector.GetVisibility();
    panel.VisibilityCombo.SetVisibility(own <= scStrictProtected ? own
                                                                 : Item.GetLanguage().FromPreferences(scProtected));
}

// The members that could read or write a property of this type.
TLines TLWPropertyEditorForm::AccessorsInType(bool reads) const {
    TLines names;
    auto* owner = Item.GetOwnerItem();
    if (!owner) return names;
    const auto typeName = Trim(*TypeEdit.Text);
    TPropertyItem property;
    property.DetachedOwner = owner;
    property.SetDataName(typeName);
    property.SetDirective(prArray, ArrayBox.Checked);
    property.ArrayStr = ArrayEdit.Text;
    const bool isIndexed = Item.HasDirective(prIndex);
    property.SetDirective(prIndex, isIndexed);
    TMethodItem accessor;
    accessor.DetachedOwner = owner;
    const bool hasResult = reads && !Item.UsesAddRemove;
    accessor.Parameters = hasResult ? PropertyReaderParams(property) : PropertyWriterParams(property, false, L"Value");
    for (auto& child : owner->Children) {
        auto* field = dynamic_cast<TFieldItem*>(child.get());
        if (field && !ArrayBox.Checked && !isIndexed && SameText(field->GetDataName(), typeName))
            for (auto name : SplitWords(field->Name, L", "))
                names.emplace_back(name);
        auto* method = dynamic_cast<TMethodItem*>(child.get());
        if (!method || method->GetParamSignature() != accessor.GetParamSignature()) continue;
        const bool fits = hasResult ? method->HasResult() && SameText(method->GetDataName(), typeName)
                                    : method->MethodKind == mkProcedure;
        if (fits) names.push_back(method->Name);
    }
    return names;
}

void TLWPropertyEditorForm::ChangeArray() {
    if (!ArrayBox.Checked) {
        ArrayEdit.Text = L"";
        DefaultArrayBox.Checked = false;
        return;
    }
    ArrayEdit.Text = Item.ArrayStr.empty() ? L"Index: Integer" : Item.ArrayStr;
    StateFieldBox.Checked = false;
    for (auto* panel : {&Read, &Write})
        if (panel->Access() == rwField) panel->AccessGroup.ItemIndex = rwMethod;
    ChangeAccess(Read);
    ChangeAccess(Write);
}

TDescribedMember TLWPropertyEditorForm::Described() const {
    const auto name = NewName();
    return {UsesStateField() ? PreferencesOf(lanPascal).StateFieldName(name) : name, Trim(*TypeEdit.Text)};
}

// Presets

static constexpr const wchar_t* AccessWords[] = {L"none", L"field", L"method", L"custom"};

static std::wstring NameOfPreset(const TPropertyAccessPanel& panel, const wchar_t* what = L"") {
    return (panel.Reads ? L"read" : L"write") + std::wstring(what);
}

TDictionary TLWPropertyEditorForm::CurrentSettings() const {
    TDictionary settings{
        {L"visibility", std::wstring(Item.GetLanguage().VisibilityToText(VisibilitySelector.GetVisibility()))},
        {L"typename", *TypeEdit.Text},
        {L"read", AccessWords[Read.Access()]},
        {L"write", AccessWords[Write.Access()]}};
    if (StateFieldBox.Enabled) settings.AddBool(L"field", StateFieldBox.Checked);
    settings.AddBool(L"isArray", ArrayBox.Checked);
    if (ArrayBox.Checked) {
        settings.Add(L"array-params", ArrayEdit.Text);
        settings.AddBool(L"default-array", DefaultArrayBox.Checked);
    }
    for (auto* panel : {&Read, &Write}) {
        if (panel->Access() != rwMethod) continue;
        const auto visibility = panel->VisibilityCombo.GetVisibility();
        if (panel->SnippetCombo.Enabled)
            settings.Add(NameOfPreset(*panel, L"-code"), panel->SnippetCombo.GetSnippetName());
        if (panel->BindingCombo.Enabled && panel->Binding() != bkStatic)
            settings.Add(NameOfPreset(*panel, L"-binding"), BindingKindToText(panel->Binding()));
        if (panel->VisibilityCombo.Enabled && visibility != PreferencesOf(lanPascal).AccessVisibility())
            settings.Add(NameOfPreset(*panel, L"-visibility"), Item.GetLanguage().VisibilityToText(visibility));
    }
    return settings;
}

void TLWPropertyEditorForm::ApplyPreset(const TDictionary& preset) {
    auto check = [&](TCheckBox& box, const wchar_t* name) {
        if (box.Enabled && preset.ValueAsBoolDef(name, box.Checked) != box.Checked) box.Click();
    };
    auto visibilityIn = [&](const std::wstring& name) {
        const auto visibility = preset.Contains(name) ? VisibilityNamed(preset.Value(name)) : std::nullopt;
        return visibility && Classifier.Visibilities.Has(*visibility) ? visibility : std::nullopt;
    };
    if (preset.Contains(L"name")) NameEdit.Type(preset.Value(L"name"));
    if (auto visibility = visibilityIn(L"visibility")) VisibilitySelector.SetVisibility(*visibility);
    if (preset.Contains(L"typename")) TypeEdit.Type(preset.Value(L"typename"));
    check(ArrayBox, L"isArray");
    if (ArrayBox.Checked && preset.Contains(L"array-params")) ArrayEdit.Type(preset.Value(L"array-params"));
    if (ArrayBox.Checked) check(DefaultArrayBox, L"default-array");

    for (auto* panel : {&Read, &Write}) {
        const auto word = preset.Value(NameOfPreset(*panel));
        for (int access = rwNone; access <= rwCustom; access++)
            if (SameText(word, AccessWords[access]) && panel->AccessGroup.Buttons[size_t(access)]->IsEnabled())
                panel->AccessGroup.Select(access);
    }
    check(StateFieldBox, L"field");
    for (auto* panel : {&Read, &Write}) {
        const auto code = NameOfPreset(*panel, L"-code");
        if (panel->SnippetCombo.Enabled && preset.Contains(code)) panel->SnippetCombo.SelectSnippet(preset.Value(code));
        auto binding = bkStatic;
        const bool isNamed = TextToBindingKind(preset.Value(NameOfPreset(*panel, L"-binding")), binding);
        if (panel->BindingCombo.Enabled && isNamed && PlaceOf(binding) > 0)
            panel->BindingCombo.Select(PlaceOf(binding));
        const auto visibility = visibilityIn(NameOfPreset(*panel, L"-visibility"));
        if (panel->VisibilityCombo.Enabled && visibility) panel->VisibilityCombo.SetVisibility(*visibility);
    }
}

// Checks: of what the user has changed

void TLWPropertyEditorForm::Accept() {
    CheckNewProperty(Item, NameEdit, ArrayEdit, ArrayBox.Checked);
    WriteParEdit.Text = Trim(*WriteParEdit.Text);
    const bool isNewParam = *WriteParEdit.Text != Links.SetterValueName || Write.LoadedAccess != rwMethod;
    if (Write.Access() == rwMethod && isNewParam &&
        !Item.GetLanguage().Validator().IsValidName(ckVar, *WriteParEdit.Text))
        WriteParEdit.Refuse(Format(L"%s is not a valid write method parameter", *WriteParEdit.Text));
    if (Item.UsesAddRemove && (Read.Access() == rwNone || Write.Access() == rwNone))
        throw EZERavuvException(L"Multicast Event without add or remove specifier is not allowed");
    CheckCode(TypeEdit, Item.GetDataName(), lanPascal);
    if (*TypeEdit.Text != Item.GetDataName() && TypeEdit.GetDataType() == dtVoid)
        TypeEdit.Refuse(L"Void properties are not allowed");
    if (Read.Access() == rwCustom) CheckCode(Read.SpecEdit, Item.ReadSpec, lanPascal);
    if (Write.Access() == rwCustom) CheckCode(Write.SpecEdit, Item.WriteSpec, lanPascal);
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
    if (Extracts() && Read.Binding() == bkAbstract)
        AskWarning(L"Abstract read access method cannot contain extracted code. Continue anyway?");
}

void TLWPropertyEditorForm::CheckVisibilities() {
    const auto own = VisibilitySelector.GetVisibility();
    auto highest = own;
    for (auto* panel : {&Read, &Write}) {
        const auto visibility = panel->VisibilityCombo.GetVisibility();
        const bool isChanged = own != LoadedVisibility || visibility != panel->LoadedVisibility;
        const bool isNarrow = visibility == scPublished && !Item.GetLanguage().IsDelphi();   // "assembly and protected"
        if (panel->VisibilityCombo.Enabled && isChanged && !isNarrow) highest = std::max(highest, visibility);
    }
    if (highest == own) return;
    const auto& language = Item.GetLanguage();   // whose words the dialog has
    AskWarning(Format(L"Access method visibility (%s) less restricted\r\nthan property visibility (%s). Accept anyway?",
                      language.VisibilityToText(highest), language.VisibilityToText(own)));
}

// The result

static bool CanHaveDefault(int dataType) {
    const bool isNumber = dataType >= dtInteger && dataType <= dtLongBool;
    const bool isChar = dataType >= dtChar && dataType <= dtWideChar;
    return isNumber || isChar || dataType == dtUserDefined;
}

// There are no controls for them.
void TLWPropertyEditorForm::DropWordsRuledOut(TPropertyItem& item) const {
    const bool isNewArray = ArrayBox.Checked && !item.HasDirective(prArray);
    const bool isNewStatic = StaticBox.Checked && !item.IsStatic();
    const bool isNewType = Trim(*TypeEdit.Text) != item.GetDataName();
    if (isNewArray || isNewStatic) {
        item.SetDirective(prStored, false);
        item.StorageStr = {};
        DropSpecifier(item.WordsBefore, L"stored");
    }
    if (isNewArray || (isNewType && !CanHaveDefault(TypeEdit.GetDataType()))) {
        item.DefaultSpec = dsUnspecified;
        item.DefaultStr = {};
        DropSpecifier(item.WordsBefore, L"default");
        DropSpecifier(item.WordsBefore, L"nodefault");
    }
    for (auto* access : {&Read, &Write}) {
        if (access->Access() != rwField || access->LoadedAccess == rwField) continue;
        item.SetDirective(prIndex, false);
        item.IndexStr = {};
    }
}

void TLWPropertyEditorForm::StoreToItem(TPropertyItem& item) {
    DropWordsRuledOut(item);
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
    item.ImplementsStr = *ImplementsEdit.Text;
    const auto binding = PropertyBindings[size_t(*BindingKindGroup.ItemIndex)];
    if (binding != LoadedBinding) {
        item.SetDirective(prVirtual, binding == bkVirtual || binding == bkAbstract);
        item.SetDirective(prAbstract, binding == bkAbstract);
        item.SetDirective(prOverride, binding == bkOverride);
    }

    Links.Read.Kind = Read.Access();
    Links.Write.Kind = Write.Access();
    Links.HasStateField = StateFieldBox.Checked;
    Links.SetterValueIsConst = ConstParBox.Checked;
    if (Write.Access() == rwMethod) Links.SetterValueName = WriteParEdit.Text;
    if (EditLinks) {
        EditLinks->ReadBinding = Read.Binding();
        EditLinks->WriteBinding = Write.Binding();
        TakeIfChanged(EditLinks->ReadVisibility, Read.LoadedVisibility, Read.VisibilityCombo.GetVisibility());
        TakeIfChanged(EditLinks->WriteVisibility, Write.LoadedVisibility, Write.VisibilityCombo.GetVisibility());
        auto snippetOf = [this](const TPropertyAccessPanel& panel) {
            const bool isExtracted = panel.Reads && Extracts();   // what the user sees, though he can't change it
            return panel.SnippetCombo.Enabled || isExtracted ? panel.SnippetCombo.GetSnippetName() : std::wstring();
        };
        EditLinks->GetterSnippet = snippetOf(Read);
        EditLinks->SetterSnippet = snippetOf(Write);
    }
    CreationalWizard.StoreSettings();
    TypeEdit.AddToHistory();
}
