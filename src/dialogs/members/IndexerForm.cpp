#include "dialogs/members/IndexerForm.h"
#include "engine/editor/PropertyLinks.h"
#include "refactoring/templates/IndexerTemplates.h"
#include "rtl/text/Format.h"
#include "sourcemodel/languages/Languages.h"
#include "sourcemodel/services/DataTypes.h"
#include "sourcemodel/services/Preferences.h"

static constexpr TBindingKind IndexerBindings[] = {bkStatic, bkVirtual, bkOverride};

TLWQIndexerForm::TAccessor::TAccessor(TControl& owner, const wchar_t* text, const wchar_t* created)
    : TGroupBox(owner, text), CreatedBox(*this, created) {
    Layout = Column(BindingCombo, VisibilityCombo, CreatedBox);
    BindingCombo.Hint = L"Method Binding";
    VisibilityCombo.Hint = L"Method Visibility";
    CreatedBox.Enabled = false;
}

void TLWQIndexerForm::TAccessor::SetBinding(TBindingKind binding) {
    const auto place = std::ranges::find(IndexerBindings, binding);
    BindingCombo.ItemIndex = place == std::end(IndexerBindings) ? 0 : int(place - IndexerBindings);
}

TLWQIndexerForm::TLWQIndexerForm(TIndexerTemplateInfo& item)
    : TDialog(Format(L"Add %s indexer property", item.GetOwnerItemName())), Item(item),
      Language(item.GetLanguageKind()), Templates(LoadIndexerTemplates(Language)) {
    Name = L"TLWQIndexerForm";
    CreationGroup.Layout = Column(ConstructorCombo, DestructorCombo);
    SharedMnemonics = L"L";   // of both accessors
    ImplementationGroup.Layout = Column(ImplementationCombo, Row(Getter, Setter), CreationGroup);
    Layout = Column(NameEdit, ArrayEdit, TypeEdit, VisibilityCombo, DefaultArrayBox, ImplementationGroup);

    TLines texts{Templates.empty() ? L"<no indexer implementations found>" : L"<do not apply indexer implementation>"};
    for (auto& each : Templates)
        texts.push_back(each.Description);
    Templates.insert(Templates.begin(), TIndexerImplementation());
    ImplementationCombo.Items = texts;
    ImplementationCombo.ItemIndex = 0;
    ImplementationCombo.Hint = L"Select Indexer implementation template. Templates stored in\r\n" + IndexersFolder();
    ImplementationCombo.OnChange = [this] { ChooseTemplate(); };
    TypeEdit.Suggest = [this] { return PreferencesOf(lanPascal).ClassPrefix + Trim(*NameEdit.Text); };
    Load(item);
}

void TLWQIndexerForm::Load(TIndexerTemplateInfo& item) {
    auto& language = LanguageOfKind(Language);
    const auto allowed = OwnerClassifier(Item).Visibilities;
    ArrayEdit.LoadHistory();
    NameEdit.Text = Item.Name;
    NameEdit.Enabled = DefaultArrayBox.Visible = Language == lanPascal;   // in C# it has no name of its own
    ArrayEdit.Text = Item.ArrayStr;
    TypeEdit.SetLanguage(Language);
    TypeEdit.Text = Item.GetDataName();
    DefaultArrayBox.Checked = Item.HasDirective(prDefaultArray);
    for (auto* combo : {&VisibilityCombo, &Getter.VisibilityCombo, &Setter.VisibilityCombo}) {
        combo->SetLanguage(language);
        combo->SetEnabledVisibilities(allowed);
    }
    VisibilityCombo.SetVisibility(Item.Visibility);
    if (auto* links = dynamic_cast<TPascalPropertyEditLinks*>(&item.GetLinks())) {
        Getter.SetBinding(links->ReadBinding);
        Setter.SetBinding(links->WriteBinding);
        Getter.VisibilityCombo.SetVisibility(links->ReadVisibility);
        Setter.VisibilityCombo.SetVisibility(links->WriteVisibility);
    }
    ConstructorCombo.SetChoices(item.Creational.ConstructorChoices());
    DestructorCombo.SetChoices(item.Creational.DestructorChoices());
}

void TLWQIndexerForm::Update() {
    Getter.CreatedBox.Checked = !HasTemplate() || !Template().GetterCode.empty();
    Setter.CreatedBox.Checked = !HasTemplate() || !Template().SetterCode.empty();
    for (auto* accessor : {&Getter, &Setter})   // in C# they are as the indexer itself
        accessor->BindingCombo.Enabled = accessor->VisibilityCombo.Enabled = Language == lanPascal &&
                                                                             accessor->CreatedBox.Checked;
    ConstructorCombo.Enabled = !Template().CtorCode.empty();
    DestructorCombo.Enabled = !Template().DtorCode.empty();
    TDialog::Update();
}

void TLWQIndexerForm::ChooseTemplate() {
    auto choose = [](TMethodCombo& combo, const std::wstring& code) {
        const int last = int(combo.Items->size()) - 1;
        combo.ItemIndex = code.empty() ? 0 : std::min(last, std::max(1, *combo.ItemIndex));
    };
    choose(ConstructorCombo, Template().CtorCode);
    choose(DestructorCombo, Template().DtorCode);
}

void TLWQIndexerForm::Accept() {
    if (IsBlank(*ArrayEdit.Text)) ArrayEdit.Refuse(L"Indexer requires array parameters.");
    CheckNewProperty(Item, NameEdit, ArrayEdit, true);
    if (!Getter.CreatedBox.Checked && !Setter.CreatedBox.Checked)
        ImplementationCombo.Refuse(L"Indexer property without accessors is not supported.");
    CheckCode(TypeEdit, Item.GetDataName(), Language);
    if (TypeEdit.GetDataType() == dtVoid) TypeEdit.Refuse(L"Void properties are not allowed");
}

void TLWQIndexerForm::StoreToItem(TIndexerTemplateInfo& item) {
    item.Name = NameEdit.Text;
    item.Visibility = VisibilityCombo.GetVisibility();
    item.SetDataName(Trim(*TypeEdit.Text));
    item.SetDirective(prDefaultArray, DefaultArrayBox.Checked);
    item.ArrayStr = ArrayEdit.Text;
    item.Implementation = Template();

    auto& links = static_cast<TPropertyLinks&>(item.GetLinks());
    links.Read.Kind = Getter.CreatedBox.Checked ? rwMethod : rwNone;
    links.Write.Kind = Setter.CreatedBox.Checked ? rwMethod : rwNone;
    if (auto* pascal = dynamic_cast<TPascalPropertyEditLinks*>(&links)) {
        pascal->ReadBinding = IndexerBindings[size_t(*Getter.BindingCombo.ItemIndex)];
        pascal->WriteBinding = IndexerBindings[size_t(*Setter.BindingCombo.ItemIndex)];
        pascal->ReadVisibility = Getter.VisibilityCombo.GetVisibility();
        pascal->WriteVisibility = Setter.VisibilityCombo.GetVisibility();
    }
    if (!item.Creational.Members.empty()) {
        item.Creational.Members[0].ConstructionCode = Template().CtorCode;
        item.Creational.Members[0].DestructionCode = Template().DtorCode;
    }
    item.Creational.Constructor = ConstructorCombo.GetMethod();
    item.Creational.Destructor = DestructorCombo.GetMethod();
    TypeEdit.AddToHistory();
}
