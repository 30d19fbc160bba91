#include "dialogs/members/MethodForm.h"
#include "dialogs/DirectiveWords.h"
#include "refactoring/pascal/Operators.h"
#include "rtl/text/Format.h"
#include "sourcemodel/languages/Languages.h"
#include "sourcemodel/services/DataTypes.h"
#include "sourcemodel/services/Preferences.h"

static constexpr TBindingKind Bindings[] = {bkStatic, bkVirtual, bkOverride};

static TLines ExtractModes() { return {L"Leave", L"Comment with (* *)", L"Comment with (*TODO: *)", L"Remove"}; }

TLWMethodEditorForm::TLWMethodEditorForm(const TMethodInfoItem& item)
    : TDialog(MethodTitle(item)), ImplementationGroup(*this, item, ExtractModes()), Item(item),
      Classifier(OwnerClassifier(item)) {
    Name = L"TLWMethodEditorForm";
    DirectivesGroup.Name = L"ShowOptions";
    DirectivesGroup.Layout = Column(Row(ClassMethodBox, AbstractBox, ReintroduceBox, FinalBox, UnsafeBox, Space),
                                    Row(ExternalBox, AsyncBox, LockedBox, EmptyBox, Space));
    Layout = Column(NameEdit, TypeEdit, Parameters.Row(), Parameters.ParamWizard,
                    Row(Column(MethodKindGroup, OperatorPresetsBtn), VisibilitySelector, BindingGroup), DirectivesGroup,
                    ImplementationGroup);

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
        if (AbstractBox.Checked && BindingGroup.ItemIndex != 1 && BindingGroup.ItemIndex != 2)
            BindingGroup.ItemIndex = 1;
    };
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
    MarkDefaultName(Item, *NameEdit.Label);
    TypeEdit.Text = Item.GetDataName();
    Parameters.Load(Item.Parameters, Item.DialogMode == mdEdit);
    MethodKindGroup.ItemIndex = Item.MethodKind;
    VisibilitySelector.SetVisibility(Item.Visibility);
    LoadedVisibility = VisibilitySelector.GetVisibility();
    const auto binding = std::ranges::find(Bindings, Item.GetBindingKind());
    if (binding != std::end(Bindings)) LoadedBinding = int(binding - Bindings);
    BindingGroup.ItemIndex = LoadedBinding;
    for (auto& [directive, box] : DirectiveBoxes())
        box->Checked = Item.HasDirective(directive);
}

// Rules

void TLWMethodEditorForm::Update() {
    Parameters.Update();
    const bool isOperator = Kind() == mkOperator;
    for (int i = 0; i < int(MethodKindGroup.Buttons.size()); i++)
        MethodKindGroup.Buttons[size_t(i)]->Enabled = Classifier.MethodKinds.Has(TMethodKind(i));
    OperatorPresetsBtn.Enabled = Classifier.MethodKinds.Has(mkOperator);
    const bool isFixed = isOperator || Kind() == mkDestructor;   // and not virtual
    for (size_t i = 0; i < std::size(Bindings); i++)
        BindingGroup.Buttons[i]->Enabled = Classifier.BindingKinds.Has(Bindings[i]) && (!isFixed || !i);
    AbstractBox.Enabled = Classifier.BindingKinds.Has(bkAbstract) && !isFixed;
    ClassMethodBox.Enabled = Classifier.SupportsClassMethods && !isOperator;
    ReintroduceBox.Enabled = Classifier.SupportsReintroduce && !isOperator;
    UnsafeBox.Enabled = Classifier.MembersRequireBodies && !isOperator;
    VisibilitySelector.EnableVisibilities(Classifier.Visibilities);
    ImplementationGroup.NeedsBody = Classifier.MembersRequireBodies && !AbstractBox.Checked && !EmptyBox.Checked &&
                                    !ExternalBox.Checked;
    TDialog::Update();
}

void TLWMethodEditorForm::ChooseKind(TMethodKind kind) {
    MethodKindGroup.ItemIndex = kind;
    ChangeKind();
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
        NameEdit.Text = Kind() == mkConstructor ? L"Create" : L"Finalize";
    }
    if (Kind() != mkDestructor) return;
    Parameters.SetText(L"");
    BindingGroup.ItemIndex = 0;
    AbstractBox.Checked = FinalBox.Checked = EmptyBox.Checked = ReintroduceBox.Checked = false;
}

void TLWMethodEditorForm::ChangeType() {
    const bool hasType = TypeEdit.GetDataType() != dtVoid;
    if (hasType && !HasResult()) MethodKindGroup.ItemIndex = mkMethod;
    if (!hasType && (Kind() == mkFunction || Kind() == mkOperator)) MethodKindGroup.ItemIndex = mkProcedure;
}

void TLWMethodEditorForm::ChangeBinding() {
    if (BindingGroup.ItemIndex != 1) AbstractBox.Checked = false;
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
    ChooseKind(mkOperator);
    NameEdit.Text = std::wstring(data.Name);
    const bool isBinary = data.Use == ouComparison || data.Use == ouBinary;
    if (Parameters.ParametersEdit.Text->empty())
        Parameters.SetText((isBinary ? L"A, B: " : L"A: ") + Item.GetOwnerItemName());
    if (data.Use == ouComparison) TypeEdit.SetDataType(DataTypeOfName(lanPascal, L"Boolean"));
    if (data.Use == ouConversion) MarkOverload = true;
}

// Checks: of what the user has changed

void TLWMethodEditorForm::CheckKind() {
    const std::wstring name = Trim(*NameEdit.Text);
    const bool isNewKind = Kind() != Item.MethodKind, isNewName = name != Item.Name;
    // Delphi's have names of their own, and those that are there tell in which language the source is written.
    auto mustBe = [&](const wchar_t* wanted) {
        return !SameText(name, wanted) && (isNewKind || (isNewName && SameText(Item.Name, wanted)));
    };
    const bool isClassMethod = ClassMethodBox.Checked && !Item.IsClassMethod();
    if (isClassMethod && Kind() == mkDestructor) ClassMethodBox.Refuse(L"Class Destructors not allowed");
    if (isClassMethod && Kind() == mkConstructor) {
        if (VisibilitySelector.GetVisibility() != scStrictPrivate)
            VisibilitySelector.Refuse(
                Format(L"Class Constructors must be %s", Chrome().VisibilityToText(scStrictPrivate)));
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

    const bool isChanged = Kind() != Item.MethodKind || *TypeEdit.Text != Item.GetDataName();
    if (isChanged && (Kind() == mkFunction || Kind() == mkOperator) && TypeEdit.GetDataType() == dtVoid)
        TypeEdit.Refuse(L"Functions cannot be void");
}

void TLWMethodEditorForm::StoreToItem(TMethodInfoItem& item) {
    item.Name = NameEdit.Text;
    item.MethodKind = Kind();
    item.SetDataName(Trim(*TypeEdit.Text));
    item.Parameters = Parameters.GetParameters();
    TakeIfChanged(item.Visibility, LoadedVisibility, VisibilitySelector.GetVisibility());
    if (BindingGroup.ItemIndex != LoadedBinding) {
        item.SetBindingKind(Bindings[size_t(*BindingGroup.ItemIndex)]);
        for (auto* word : {L"dynamic", L"message"})
            SetDirectiveWord(item.WordsAfter, word, false);
    }
    for (auto& [directive, box] : DirectiveBoxes())
        item.SetDirective(directive, box->Checked);
    if (MarkOverload) item.MarkOverload = true;
    item.ParamRenames = Parameters.Renames();
    ImplementationGroup.StoreToItem(item);
    if (HasResult()) TypeEdit.AddToHistory();
    Parameters.SaveHistories();
}
