#include "dialogs/members/CSMethodForm.h"
#include "rtl/text/Format.h"
#include "sourcemodel/languages/Languages.h"
#include "sourcemodel/services/Preferences.h"

static constexpr TMethodKind CSharpMethodKinds[] = {mkConstructor, mkDestructor, mkOperator, mkMethod};

static constexpr const wchar_t* Operators[] = {L"+", L"-", L"*",  L"/",  L"%",    L"&",     L"|",        L"^",
                                               L"!", L"~", L"++", L"--", L"<<",   L">>",    L"==",       L"!=",
                                               L">", L"<", L">=", L"<=", L"true", L"false", L"implicit", L"explicit"};

static TLines OperatorPresets() {
    TLines names(std::begin(Operators), std::end(Operators));
    names.insert(names.begin(), L"<operators>");
    return names;
}

static TLines CSharpExtractModes() { return {L"Leave", L"Comment with /* */", L"Comment with /*TODO: */", L"Remove"}; }

TLWCSMethodEditorForm::TLWCSMethodEditorForm(const TMethodInfoItem& item)
    : TDialog(MethodTitle(item)), OpPresetCombo(ModifiersFrame, {}, OperatorPresets()),
      ImplementationGroup(*this, item, CSharpExtractModes()), Item(item), Classifier(OwnerClassifier(item)),
      TypeName(CSharp().Validator().RemoveGenericSuffix(item.GetOwnerItemName())) {
    Name = L"TLWCSMethodEditorForm";
    Layout = Column(NameEdit, TypeEdit, Parameters.Row(), Parameters.ParamWizard, ModifiersFrame, ImplementationGroup);
    auto& frame = ModifiersFrame;
    frame.Layout = Column(Row(Column(MethodKindGroup, OpPresetCombo), VisibilitySelector, frame.BindingGroup),
                          frame.DirectivesGroup);
    frame.DirectivesGroup.Layout = Row(frame.NewBox, frame.ExternBox, frame.UnsafeBox, IsPartialBox, IsAsyncBox, Space);
    OpPresetCombo.DropDownCount = int(OpPresetCombo.Items->size());
    OpPresetCombo.OnChange = [this] { TakeOperator(); };
    OpPresetCombo.OnExit = [this] { OpPresetCombo.ItemIndex = 0; };   // until then the arrow keys go on in its list
    TypeEdit.AllowsVoid = true;
    TypeEdit.Suggest = [this] { return PreferencesOf(lanCSharp).ClassPrefix + *NameEdit.Text; };
    MethodKindGroup.OnChange = ModifiersFrame.OnChange = [this] { ApplyKind(); };
    Load();
}

void TLWCSMethodEditorForm::Load() {
    NameEdit.Text = Item.Name;
    MarkDefaultName(Item, NameEdit);
    TypeEdit.Text = Item.GetDataName();
    Parameters.SetLanguage(lanCSharp);
    Parameters.Load(Item.Parameters, Item.DialogMode != mdAdd);
    LoadedKind = int(std::ranges::find(CSharpMethodKinds, NormalizeMethodKind(Item.MethodKind)) - CSharpMethodKinds);
    MethodKindGroup.ItemIndex = LoadedKind;
    const auto modifiers = Item.GetModifiers();
    VisibilitySelector.SetLanguage(CSharp());
    VisibilitySelector.SetVisibility(ModifiersToVisibility(modifiers));
    ModifiersFrame.SetModifiers(modifiers);
    IsAsyncBox.Checked = modifiers.Has(mdAsync);
    IsPartialBox.Checked = Item.HasDirective(pdPartial);
    LoadedModifiers = Modifiers();
}

TMethodKind TLWCSMethodEditorForm::Kind() const {
    return CSharpMethodKinds[size_t(std::max(0, *MethodKindGroup.ItemIndex))];
}

TModifiers TLWCSMethodEditorForm::Modifiers() const {
    auto modifiers = ModifiersFrame.GetModifiers() + VisibilityToModifiers(VisibilitySelector.GetVisibility());
    modifiers.Set(mdAsync, IsAsyncBox.Checked);
    return modifiers;
}

// Rules

void TLWCSMethodEditorForm::Update() {
    const auto kind = Kind();
    Parameters.Allowed = TakesParameters();
    Parameters.Update();
    for (size_t i = 0; i < std::size(CSharpMethodKinds); i++)
        MethodKindGroup.Buttons[i]->Enabled = Classifier.MethodKinds.Has(CSharpMethodKinds[i]);
    OpPresetCombo.Enabled = Classifier.MethodKinds.Has(mkOperator);
    NameEdit.Enabled = kind == mkOperator || kind == mkMethod;
    ModifiersFrame.UpdateBindingOptions(Classifier, kind);

    auto visibilities = Classifier.Visibilities;
    if (kind == mkDestructor || IsStaticConstructor()) visibilities = scDefault;
    if (kind == mkOperator) visibilities = scPublic;
    VisibilitySelector.EnableVisibilities(visibilities);
    // What is wrong for another kind can be taken back.
    const bool hasBody = Classifier.MembersRequireBodies, isPlain = kind == mkMethod && hasBody;
    IsPartialBox.Enabled = IsPartialBox.Checked || (isPlain && CSharpLanguageMode() >= clmCSharp3);
    IsAsyncBox.Enabled = IsAsyncBox.Checked || (isPlain && CSharpLanguageMode() >= clmCSharp5);
    ImplementationGroup.NeedsBody = hasBody && !ModifiersFrame.IsAbstractBinding() && !ModifiersFrame.ExternBox.Checked;
    TDialog::Update();
}

// A a, or A left, A right
void TLWCSMethodEditorForm::ProposeOperands() {
    static constexpr std::wstring_view unary[] = {L"!",    L"~",     L"++",       L"--",
                                                  L"true", L"false", L"implicit", L"explicit"};
    const auto type = Item.GetOwnerItemName();
    std::wstring name = TypeName;
    if (!name.empty()) name[0] = LowerCase(name[0]);
    const auto one = type + L" " + name, two = Format(L"%s left, %s right", type, type);
    const std::wstring known = Parameters.ParametersEdit.Text;
    if (!known.empty() && known != one && known != two) return;
    const bool isUnary = std::ranges::find(unary, *NameEdit.Text) != std::end(unary);
    Parameters.SetText(isUnary ? one : two);
}

void TLWCSMethodEditorForm::ApplyKind() {
    const auto kind = Kind();
    if (kind == mkMethod) return;
    ModifiersFrame.NewBox.Checked = false;
    if (kind == mkOperator) {
        ModifiersFrame.SetBinding(cbStatic);
        VisibilitySelector.SetVisibility(scPublic);
        if (TypeEdit.Text->empty() || *TypeEdit.Text == L"void") TypeEdit.Text = Item.GetOwnerItemName();
        return ProposeOperands();
    }
    NameEdit.Text = TypeName;
    TypeEdit.Text = L"void";
    if (kind == mkDestructor || !IsStaticConstructor()) ModifiersFrame.SetBinding(cbNonVirtual);
    if (TakesParameters()) return;
    VisibilitySelector.SetVisibility(scDefault);
    Parameters.SetText(L"");
}

void TLWCSMethodEditorForm::TakeOperator() {
    if (OpPresetCombo.ItemIndex <= 0) return;
    const std::wstring name = OpPresetCombo.Text;
    NameEdit.Text = name;
    MethodKindGroup.ItemIndex = 2;
    ApplyKind();
    if (name == L"true" || name == L"false") TypeEdit.Text = L"bool";
}

// Checks: of what the user has changed

void TLWCSMethodEditorForm::CheckKind() {
    const auto kind = Kind();
    const bool isVoid = TypeEdit.Text->empty() || *TypeEdit.Text == L"void";
    const auto visibility = VisibilitySelector.GetVisibility();
    const bool isNewModifier = Modifiers() != LoadedModifiers;
    if (isNewModifier) ModifiersFrame.CheckVisibility(VisibilitySelector, visibility, Classifier, L"methods");
    if (IsPartialBox.Checked && !Item.HasDirective(pdPartial)) {
        if (!isVoid) TypeEdit.Refuse(L"Partial methods must be void");
        if (visibility != scDefault && visibility != scStrictPrivate)
            VisibilitySelector.Refuse(L"Partial methods must have default or private visibility");
    }
    const auto word = std::wstring(MethodKindToText(kind));
    if (kind != mkMethod && IsPartialBox.Checked) IsPartialBox.Refuse(Format(L"%s methods cannot be partial", word));
    if (kind != mkMethod && IsAsyncBox.Checked) IsAsyncBox.Refuse(Format(L"%s methods cannot be async", word));
    if ((kind == mkConstructor || kind == mkDestructor) && !isVoid)
        TypeEdit.Refuse(word + L"s must have void return type");
    const auto name = Trim(*NameEdit.Text);
    const bool isNewKind = MethodKindGroup.ItemIndex != LoadedKind;
    if (kind == mkMethod && isNewKind) {   // the name may still be that of an operator or a constructor
        if (!CSharp().Validator().IsValidName(ckMethod, name))
            NameEdit.Refuse(Format(L"\"%s\" is not a valid identifier", name));
        if (name == TypeName) NameEdit.Refuse(Format(L"Only constructors can be named %s", name));
    }
    if (kind != mkOperator || (!isNewKind && name == Item.Name && !Parameters.IsChanged())) return;
    if (std::find(std::begin(Operators), std::end(Operators), name) == std::end(Operators))
        NameEdit.Refuse(Format(L"\"%s\" is not a valid operator", name));
    const auto count = TParamList(Parameters.GetParameters(), lanCSharp).Items.size();
    if (count < 1 || count > 2) MethodKindGroup.Refuse(L"Illegal number of parameters for operator");
    if (isVoid) TypeEdit.Refuse(L"operators cannot have void return type");
}

void TLWCSMethodEditorForm::Accept() {
    Parameters.Check();
    CheckCode(TypeEdit, Item.GetDataName(), lanCSharp);
    CheckKind();
    TMethodInfoItem changed(Item.InsertionMode);
    changed.Assign(Item);
    changed.DetachedOwner = Item.GetOwnerItem();
    changed.MethodKind = Kind();
    changed.Parameters = Parameters.GetParameters();
    CheckNewName(changed, NameEdit);
}

void TLWCSMethodEditorForm::StoreToItem(TMethodInfoItem& item) {
    item.Name = NameEdit.Text;
    if (MethodKindGroup.ItemIndex != LoadedKind) item.MethodKind = Kind();
    if (*TypeEdit.Text != item.GetDataName()) item.SetDataName(Trim(*TypeEdit.Text));
    if (Modifiers() != LoadedModifiers) item.SetModifiers(Modifiers());
    item.Parameters = Parameters.GetParameters();
    item.SetDirective(pdPartial, IsPartialBox.Checked);
    item.ParamRenames = Parameters.Renames();
    ImplementationGroup.StoreToItem(item);
    if (Kind() == mkMethod || Kind() == mkOperator) TypeEdit.AddToHistory();
    Parameters.SaveHistories();
}
