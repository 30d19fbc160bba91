#include "dialogs/members/MethodForm.h"
#include "dialogs/DirectiveWords.h"
#include "refactoring/pascal/Operators.h"
#include "rtl/text/Format.h"
#include "sourcemodel/languages/Languages.h"
#include "sourcemodel/services/DataTypes.h"
#include "sourcemodel/services/Preferences.h"

// As the groups have them
static constexpr TMethodKind Kinds[] = {mkConstructor, mkDestructor, mkOperator, mkProcedure, mkFunction, mkMethod};
enum : int { biStatic, biVirtual, biOverride, biDynamic, biMessage };
static constexpr TBindingKind MethodBindings[] = {bkStatic, bkVirtual, bkOverride, bkDynamic, bkMessage};
static int PlaceOf(TMethodKind kind) { return int(std::ranges::find(Kinds, kind) - Kinds); }

static TLines ExtractModes() { return {L"Leave", L"Comment with (* *)", L"Comment with (*TODO: *)", L"Remove"}; }

TLWMethodEditorForm::TLWMethodEditorForm(const TMethodInfoItem& item)
    : TDialog(MethodTitle(item)), ImplementationGroup(*this, item, ExtractModes()), Item(item),
      Classifier(OwnerClassifier(item)), IsDelphi(item.GetLanguage().IsDelphi()) {
    Name = L"TLWMethodEditorForm";
    DirectivesGroup.Name = L"ShowOptions";
    BindingGroup.Layout = Column(BindingGroup.Layout, AbstractBox);
    DirectivesGroup.Layout = Row(ReintroduceBox, FinalBox, UnsafeBox, ExternalBox, AsyncBox, LockedBox, EmptyBox,
                                 Space);
    Layout = Column(
        NameEdit, TypeEdit, MsgIdentifier, Parameters.Row(), Parameters.ParamWizard,
        Row(Column(MethodKindGroup, Row(ClassMethodBox, Space, OperatorPresetsBtn)), VisibilitySelector, BindingGroup),
        DirectivesGroup, ImplementationGroup);

    OperatorPresetsBtn.Hint = L"@operator presets|Click to select from available operator names.\r\n\r\n"
                              L"Tip: To add multiple operators at once, use the\r\n"
                              L"Add operators command from Members view popup\r\nor the IDE main menu.";
    OperatorPresetsBtn.OnDropDown = [this] { OperatorPresetsBtn.DropDown = OperatorMenu(); };
    TypeEdit.Suggest = [this] { return PreferencesOf(lanPascal).ClassPrefix + *NameEdit.Text; };
    TypeEdit.OnChange = [this] { ChangeType(); };
    MethodKindGroup.OnChange = [this] { ChangeKind(); };
    BindingGroup.OnChange = [this] { ChangeBinding(); };
    ClassMethodBox.OnClick = [this] { ChangeClassMethod(); };
    AbstractBox.OnClick = [this] {
        if (AbstractBox.Checked && (BindingGroup.ItemIndex == biStatic || BindingGroup.ItemIndex == biMessage))
            BindingGroup.ItemIndex = biVirtual;
    };
    PresetsBtn.Current = [this] { return CurrentSettings(); };
    PresetsBtn.Apply = [this](auto& preset) { ApplyPreset(preset); };
    Load();
}

std::vector<TLWMethodEditorForm::TDirectiveBox> TLWMethodEditorForm::DirectiveBoxes() {
    return {{pdClassMethod, &ClassMethodBox},
            {pdAbstract, &AbstractBox},
            {pdReintroduce, &ReintroduceBox},
            {pdSealed, &FinalBox},
            {pdUnsafe, &UnsafeBox},
            {pdExternal, &ExternalBox},
            {pdAsync, &AsyncBox},
            {pdLocked, &LockedBox},
            {pdEmpty, &EmptyBox}};
}

void TLWMethodEditorForm::Load() {
    NameEdit.Text = Item.Name;
    MarkDefaultName(Item, NameEdit);
    TypeEdit.Text = Item.GetDataName();
    Parameters.Load(Item.Parameters, Item.DialogMode != mdAdd);
    if (IsDelphi) MethodKindGroup.Buttons[size_t(PlaceOf(mkDestructor))]->Text = L"d&estructor";
    SetKind(Item.MethodKind);
    FormerKind = Kind();
    VisibilitySelector.SetLanguage(LanguageOf(Item));
    VisibilitySelector.SetVisibility(Item.Visibility);
    LoadedVisibility = VisibilitySelector.GetVisibility();
    LoadedBinding = int(std::ranges::find(MethodBindings, Item.GetBindingKind()) - MethodBindings);
    BindingGroup.ItemIndex = LoadedBinding;
    LoadedMessage = ArgumentOfDirective(Item.WordsAfter, L"message");
    MsgIdentifier.Text = LoadedMessage;
    for (auto& [directive, box] : DirectiveBoxes())
        box->Checked = Item.HasDirective(directive);
}

// Rules

TMethodKind TLWMethodEditorForm::Kind() const { return Kinds[std::max(0, *MethodKindGroup.ItemIndex)]; }
void TLWMethodEditorForm::SetKind(TMethodKind kind) { MethodKindGroup.ItemIndex = PlaceOf(kind); }

void TLWMethodEditorForm::Update() {
    Parameters.Update();
    const bool isOperator = Kind() == mkOperator, isMessage = Binding() == bkMessage;
    MsgIdentifier.Visible = isMessage;
    TypeEdit.Visible = !isMessage;
    for (size_t i = 0; i < std::size(Kinds); i++)
        MethodKindGroup.Buttons[i]->Enabled = Classifier.MethodKinds.Has(Kinds[i]) && !isMessage;
    OperatorPresetsBtn.Enabled = Classifier.MethodKinds.Has(mkOperator) && !isMessage;
    const bool isDestructor = Kind() == mkDestructor;
    const bool wasDestructor = std::exchange(FormerKind, Kind()) == mkDestructor;
    if (wasDestructor && !isDestructor && Item.MethodKind != mkDestructor)
        BindingGroup.ItemIndex = LoadedBinding;                       // nothing else overrides that of TObject
    const bool isFixed = isOperator || (isDestructor && !IsDelphi);   // and not virtual
    for (int i = biStatic; i <= biMessage; i++) {
        auto& button = *BindingGroup.Buttons[size_t(i)];
        button.Enabled = Classifier.BindingKinds.Has(MethodBindings[i]) && (!isFixed || i == biStatic);
        button.Visible = i < biDynamic || i == LoadedBinding || i == BindingGroup.ItemIndex;
    }
    AbstractBox.Enabled = Classifier.BindingKinds.Has(bkAbstract) && !isOperator && !isDestructor;
    ClassMethodBox.Enabled = Classifier.SupportsClassMethods && !isOperator && !isMessage;
    ReintroduceBox.Enabled = Classifier.SupportsReintroduce && !isOperator;
    UnsafeBox.Enabled = Classifier.MembersRequireBodies && !isOperator && !isMessage;
    for (auto& [box, directive] : {std::pair{&AsyncBox, pdAsync}, {&LockedBox, pdLocked}, {&EmptyBox, pdEmpty}})
        box->Enabled = !IsDelphi || Item.HasDirective(directive);   // Chrome's alone
    VisibilitySelector.EnableVisibilities(Classifier.Visibilities);
    ImplementationGroup.NeedsBody = Classifier.MembersRequireBodies && !AbstractBox.Checked && !EmptyBox.Checked &&
                                    !ExternalBox.Checked;
    TDialog::Update();
}

void TLWMethodEditorForm::ChangeKind() {
    auto* owner = Item.GetOwnerItem();
    if (Kind() == mkOperator) {
        VisibilitySelector.SetVisibility(scPublic);
        for (auto& [directive, box] : DirectiveBoxes())
            box->Checked = directive == pdClassMethod;
        BindingGroup.ItemIndex = 0;
        if (TypeEdit.GetDataType() == dtVoid && owner) TypeEdit.Text = owner->Name;
    }
    if (!HasResult()) TypeEdit.Text = L"";
    if (HasResult() && TypeEdit.GetDataType() == dtVoid) TypeEdit.SetDataType(0);
    if (Kind() == mkConstructor || Kind() == mkDestructor) {
        VisibilitySelector.SetVisibility(scPublic);
        NameEdit.Text = Kind() == mkConstructor ? L"Create" : IsDelphi ? L"Destroy" : L"Finalize";
    }
    if (Kind() != mkDestructor) return;
    Parameters.SetText(L"");
    const bool isOfDelphiClass = IsDelphi && Classifier.ClassKind == clClass;   // "Free" calls that of TObject
    BindingGroup.ItemIndex = isOfDelphiClass ? biOverride : biStatic;
    AbstractBox.Checked = FinalBox.Checked = EmptyBox.Checked = ReintroduceBox.Checked = false;
}

void TLWMethodEditorForm::ChangeType() {
    const bool hasType = TypeEdit.GetDataType() != dtVoid;
    if (hasType && !HasResult()) SetKind(IsDelphi ? mkFunction : mkMethod);
    if (!hasType && (Kind() == mkFunction || Kind() == mkOperator)) SetKind(mkProcedure);
}

TBindingKind TLWMethodEditorForm::Binding() const { return MethodBindings[std::max(0, *BindingGroup.ItemIndex)]; }

void TLWMethodEditorForm::ChangeBinding() {
    if (Binding() != bkVirtual && Binding() != bkDynamic) AbstractBox.Checked = false;
    if (Binding() != bkMessage || !MsgIdentifier.Text->empty()) return;
    // "WMPaint" handles WM_PAINT.
    const auto name = Trim(*NameEdit.Text);
    const auto ownPart = name.begin() + std::min<int>(2, int(name.size()));
    auto identifier = std::wstring(name.begin(), ownPart) + L"_" + std::wstring(ownPart, name.end());
    for (wchar_t& c : identifier)
        c = UpperCase(c);
    MsgIdentifier.Text = identifier;
    SetKind(mkProcedure);
    TypeEdit.Text = L"";
    VisibilitySelector.SetVisibility(Item.GetLanguage().FromPreferences(scProtected));
    Parameters.SetText(L"var Message: TMessage");
    ClassMethodBox.Checked = UnsafeBox.Checked = false;
}

void TLWMethodEditorForm::ChangeClassMethod() {
    if (!ClassMethodBox.Checked || (Kind() != mkConstructor && Kind() != mkDestructor)) return;
    Parameters.SetText(L"");
    if (Kind() != mkConstructor) return;
    VisibilitySelector.SetVisibility(scStrictPrivate);
    NameEdit.Text = L"Create";
    BindingGroup.ItemIndex = 0;
}

// Operators

TMenu TLWMethodEditorForm::OperatorMenu() {
    TMenu menu;
    for (auto& data : DelphiOperators()) {
        menu.emplace_back(std::wstring(data.Name), [this, &data] { TakeOperator(data); });
        menu.back().Action->Hint = Format(L"@%s ( %s )|%s", data.Name, data.Symbol,
                                          OperatorDeclaration(data, Item.GetOwnerItemName()));
    }
    return menu;
}

void TLWMethodEditorForm::TakeOperator(const TDelphiOperatorData& data) {
    SetKind(mkOperator);
    ChangeKind();
    NameEdit.Text = std::wstring(data.Name);
    const bool isBinary = data.Use == ouComparison || data.Use == ouBinary;
    if (Parameters.ParametersEdit.Text->empty())
        Parameters.SetText((isBinary ? L"A, B: " : L"A: ") + Item.GetOwnerItemName());
    if (data.Use == ouComparison) TypeEdit.SetDataType(DataTypeOfName(lanPascal, L"Boolean"));
    if (data.Use == ouConversion) MarkOverload = true;
}

// Presets

TDictionary TLWMethodEditorForm::CurrentSettings() const {
    TDictionary settings{
        {L"parameters", *Parameters.ParametersEdit.Text},
        {L"methodkind", std::wstring(MethodKindToText(Kind()))},
        {L"returntype", *TypeEdit.Text},
        {L"visibility", std::wstring(Item.GetLanguage().VisibilityToText(VisibilitySelector.GetVisibility()))}};
    settings.AddIfNotEmpty(L"binding", BindingKindToText(Binding()));
    settings.AddBool(L"abstract", AbstractBox.Checked);
    settings.AddBool(L"class-method", ClassMethodBox.Checked);
    return settings;
}

void TLWMethodEditorForm::ApplyPreset(const TDictionary& preset) {
    if (preset.Contains(L"name")) NameEdit.Type(preset.Value(L"name"));
    if (preset.Contains(L"parameters")) Parameters.SetText(preset.Value(L"parameters"));
    auto kind = mkProcedure;
    if (TextToMethodKind(preset.Value(L"methodkind"), kind) && Classifier.MethodKinds.Has(kind))
        MethodKindGroup.Select(PlaceOf(kind));
    auto binding = bkStatic;
    const bool hasBinding = preset.Contains(L"binding") && TextToBindingKind(preset.Value(L"binding"), binding);
    if (hasBinding && Classifier.BindingKinds.Has(binding) && Kind() != mkOperator)
        BindingGroup.Select(int(std::ranges::find(MethodBindings, binding) - MethodBindings));
    if (preset.Contains(L"returntype")) TypeEdit.Type(preset.Value(L"returntype"));
    const auto visibility = VisibilityNamed(preset.Value(L"visibility"));
    if (preset.Contains(L"visibility") && visibility && Classifier.Visibilities.Has(*visibility))
        VisibilitySelector.SetVisibility(*visibility);
    for (auto& [name, box] : {std::pair{L"abstract", &AbstractBox}, std::pair{L"class-method", &ClassMethodBox}})
        if (box->Enabled && preset.ValueAsBoolDef(name, box->Checked) != box->Checked) box->Click();
}

// Checks: of what the user has changed

void TLWMethodEditorForm::CheckKind() {
    const std::wstring name = Trim(*NameEdit.Text);
    const bool isNewKind = Kind() != Item.MethodKind, isNewName = name != Item.Name;
    auto mustBe = [&](const wchar_t* wanted) {
        return !IsDelphi && !SameText(name, wanted) && (isNewKind || (isNewName && SameText(Item.Name, wanted)));
    };
    const bool isClassMethod = ClassMethodBox.Checked && !Item.IsClassMethod();
    if (isClassMethod && Kind() == mkDestructor) ClassMethodBox.Refuse(L"Class Destructors not allowed");
    if (isClassMethod && Kind() == mkConstructor) {
        if (VisibilitySelector.GetVisibility() != scStrictPrivate)
            VisibilitySelector.Refuse(
                Format(L"Class Constructors must be %s", Item.GetLanguage().VisibilityToText(scStrictPrivate)));
        if (!SameText(name, L"Create")) NameEdit.Refuse(L"Class Constructors must be named Create");
        if (!IsBlank(*Parameters.ParametersEdit.Text))
            ClassMethodBox.Refuse(L"Class Constructors cannot have parameters");
        if (BindingGroup.ItemIndex > 0) BindingGroup.Refuse(L"Class Constructors must be non-virtual");
    }
    if (Kind() == mkConstructor && mustBe(L"Create")) NameEdit.Refuse(L"Constructors must be named Create");
    if (Kind() == mkDestructor && mustBe(L"Finalize")) NameEdit.Refuse(L"Finalizers must be named Finalize");
    if (Kind() == mkDestructor && Parameters.IsChanged() && !IsBlank(*Parameters.ParametersEdit.Text))
        Parameters.ParametersEdit.Refuse(L"Finalizer cannot have parameters");
}

void TLWMethodEditorForm::Accept() {
    CheckKind();
    Parameters.Check();
    TMethodInfoItem changed(Item.InsertionMode);
    changed.Assign(Item);
    changed.DetachedOwner = Item.GetOwnerItem();
    changed.MethodKind = Kind();
    changed.Parameters = Parameters.GetParameters();
    CheckNewName(changed, NameEdit);
    const bool isNewName = *NameEdit.Text != Item.Name;
    if (isNewName && changed.DuplicateCode(Item.GetOwnerItem(), NameEdit.Text) == mdupOverload) MarkOverload = true;

    CheckResultType(TypeEdit, Item.GetDataName(), lanPascal);
    CheckTypeIsKnown(TypeEdit, NameEdit.Text);
    const bool isChanged = Kind() != Item.MethodKind || *TypeEdit.Text != Item.GetDataName();
    if (isChanged && (Kind() == mkFunction || Kind() == mkOperator) && TypeEdit.GetDataType() == dtVoid)
        TypeEdit.Refuse(L"Functions cannot be void");
    MsgIdentifier.Text = Trim(*MsgIdentifier.Text);
    if (Binding() == bkMessage && *MsgIdentifier.Text != LoadedMessage && MsgIdentifier.Text->empty())
        MsgIdentifier.Refuse(L"Message handlers need a message identifier");
}

void TLWMethodEditorForm::StoreToItem(TMethodInfoItem& item) {
    item.Name = NameEdit.Text;
    item.MethodKind = Kind();
    item.SetDataName(Trim(*TypeEdit.Text));
    item.Parameters = Parameters.GetParameters();
    TakeIfChanged(item.Visibility, LoadedVisibility, VisibilitySelector.GetVisibility());
    if (BindingGroup.ItemIndex != LoadedBinding || *MsgIdentifier.Text != LoadedMessage)
        ChooseBinding(item, Binding(), MsgIdentifier.Text);
    const bool isNewKind = ClassMethodBox.Checked != item.IsClassMethod() || BindingGroup.ItemIndex != LoadedBinding;
    if (isNewKind && (!ClassMethodBox.Checked || Binding() != bkStatic)) {
        item.SetDirective(pdStatic, false);   // only class methods that nobody overrides can be that
        SetDirectiveWord(item.WordsAfter, L"static", false);
    }
    for (auto& [directive, box] : DirectiveBoxes())
        item.SetDirective(directive, box->Checked);
    if (MarkOverload) item.MarkOverload = true;
    item.ParamRenames = Parameters.Renames();
    ImplementationGroup.StoreToItem(item);
    if (HasResult()) TypeEdit.AddToHistory();
    Parameters.SaveHistories();
}
