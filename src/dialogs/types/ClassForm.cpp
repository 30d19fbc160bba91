#include "dialogs/types/ClassForm.h"
#include "rtl/text/Format.h"
#include "shared/settings/InputHistories.h"
#include "sourcemodel/languages/Languages.h"
#include "sourcemodel/model/CodeItemModel.h"

static constexpr wchar_t InterfaceHistory[] = L"InterfaceSupport";

TLWClassEditorForm::TLWClassEditorForm(const TClassItem& item)
    : TDialog(Format(L"Edit %s", ClassKindToText(item.ClassKind(), item.GetLanguageKind()))), Item(item),
      IsCSharp(item.IsCSharp()), IsNested(item.GetOwnerItem() && ClassKinds.Has(item.GetOwnerItem()->Kind)) {
    Name = IsCSharp ? L"TLWCSharpClassEditorForm" : L"TLWPascalClassEditorForm";
    Layout = Column(NameEdit, AncestorBox, InfoEdit, Row(VisibilityCombo, DirectiveCombo),
                    Row(PartialBox, StaticBox, PackedBox, NewBox, UnsafeBox, Space),
                    Row(ForwardBox, Space, HintDirsBtn));
    NameEdit.Chars = AncestorBox.Chars = InfoEdit.Chars = 45;
    PackedBox.Visible = ForwardBox.Visible = HintDirsBtn.Visible = !IsCSharp;
    HintDirsBtn.Enabled = false;   // they only stay as they are
    NewBox.Visible = UnsafeBox.Visible = IsCSharp;
    ForwardBox.Hint = L"Add a forward declaration to the code - even if there is already one.";
    Load();
}

bool TLWClassEditorForm::IsHelper() const { return Item.ClassKind() == clHelper || Item.ClassKind() == clRecordHelper; }
bool TLWClassEditorForm::HasInterfaces() const { return Item.SupportsInterfaces() && !IsHelper(); }
int TLWClassEditorForm::Style() const {
    if (Item.Directives.Has(cldAbstract)) return 1;
    return Item.Directives.Has(cldSealed) ? 2 : 0;
}

static TLines KnownTypes(TCodeItems kinds, const TClassItem& item, const TLines& others = {}) {
    auto names = CodeItemModel().CollectTypeNames(kinds, item.GetLanguageKind());
    names.insert(names.end(), others.begin(), others.end());
    return SortedNames(names);
}

void TLWClassEditorForm::Load() {
    auto& classifier = Item.Classifier();
    NameEdit.Text = Item.Name;
    MarkDefaultName(Item, NameEdit);
    LoadedAncestors = Item.Ancestor + (Item.AdditionalAncestors.empty() ? L"" : L", " + Item.AdditionalAncestors);
    AncestorBox.Enabled = classifier.SupportsInheritance;
    if (AncestorBox.Enabled) AncestorBox.Items = KnownTypes(Item.Kind, Item);
    AncestorBox.Text = LoadedAncestors;
    InfoEdit.Enabled = HasInterfaces() || IsHelper();
    if (HasInterfaces()) InfoEdit.Items = KnownTypes(ckInterface, Item, HistoryManager().GetHistory(InterfaceHistory));
    InfoEdit.Text = HasInterfaces() ? Item.Interfaces : Item.TypeText;
    if (IsHelper() && !Item.Interfaces.empty())
        Prompts().ShowMessage(L"This dialog cannot be used to edit interface support for helpers.\r\n"
                              L"Using this dialog is safe and does not modify existing interface support.\r\n"
                              L"To change interface support, please, use the IDE code editor.");

    VisibilityCombo.SetLanguage(LanguageOf(Item));
    if (!IsCSharp || !IsNested) VisibilityCombo.SetEnabledVisibilities({scDefault, scPrivate, scPublic});
    VisibilityCombo.Enabled = IsCSharp || (!IsNested && !Item.GetLanguage().IsDelphi());   // where types have none
    VisibilityCombo.SetVisibility(Item.Visibility);
    LoadedVisibility = VisibilityCombo.GetVisibility();

    DirectiveCombo.ItemIndex = Style();
    DirectiveCombo.Enabled = IsCSharp ? Item.ClassKind() == clClass : classifier.AllowsStyle;
    PartialBox.Checked = Item.Directives.Has(cldPartial);
    StaticBox.Checked = Item.Directives.Has(cldStatic);
    const bool isClass = Item.ClassKind() == clClass, isDelphi = Item.GetLanguage().IsDelphi();
    const bool isNewCSharp = IsCSharp && CSharpLanguageMode() >= clmCSharp2;
    PartialBox.Enabled = isNewCSharp || (!IsCSharp && isClass && (!isDelphi || PartialBox.Checked));
    StaticBox.Enabled = isClass && (isNewCSharp || (!IsCSharp && (!isDelphi || StaticBox.Checked)));
    PackedBox.Checked = Item.Directives.Has(cldPacked);
    PackedBox.Enabled = classifier.AllowsPacking;
    HintDirsBtn.SetHintDirectives(Item.HintDirectives);
    NewBox.Checked = Item.Directives.Has(cldReintroduce);
    UnsafeBox.Checked = Item.Directives.Has(cldUnsafe);
    ForwardBox.Enabled = !IsNested;
}

// Checks: of what the user has changed

// "TList<Integer>, IOrder"
static TLines TypesIn(const std::wstring& text) {
    TLines types;
    if (IsBlank(text)) return types;
    types.emplace_back();
    int depth = 0;
    for (wchar_t c : text) {
        if (c == L'<') depth++;
        if (c == L'>') depth--;
        if (c == L',' && !depth)
            types.emplace_back();
        else
            types.back() += c;
    }
    for (auto& type : types)
        type = Trim(type);
    return types;
}

void TLWClassEditorForm::CheckTypes(TEditCombo& field, const std::wstring& loaded, bool several, const wchar_t* invalid,
                                    const wchar_t* duplicate) {
    field.Text = Trim(*field.Text);
    if (*field.Text == loaded) return;
    auto& language = LanguageOf(Item);
    const auto types = TypesIn(field.Text);
    if (types.size() > 1 && !several) field.Refuse(invalid);
    for (size_t i = 0; i < types.size(); i++) {
        const auto name = Trim(types[i].substr(0, types[i].find(L'<')));
        if (!language.Validator().IsValidDottedName(name)) field.Refuse(invalid);
        for (size_t other = 0; other < i; other++)
            if (language.SameIdentifier(types[i], types[other])) field.Refuse(duplicate);
    }
}

void TLWClassEditorForm::CheckStyle() {
    const bool isStyled = DirectiveCombo.ItemIndex > 0 && DirectiveCombo.ItemIndex != Style();
    if (NewBox.Checked && !Item.Directives.Has(cldReintroduce) && !IsNested)
        NewBox.Refuse(L"New modifier only allowed for nested classifiers");
    if (!StaticBox.Checked || !IsCSharp) return;
    const bool isNew = !Item.Directives.Has(cldStatic);
    const bool inherits = !AncestorBox.Text->empty() || !InfoEdit.Text->empty();
    const bool isNewHeritage = *AncestorBox.Text != LoadedAncestors || *InfoEdit.Text != Item.Interfaces;
    if (inherits && (isNew || isNewHeritage))
        StaticBox.Refuse(L"Static classes cannot specify ancestor or interface support");
    const auto visibility = VisibilityCombo.GetVisibility();
    const bool isProtected = visibility == scStrictProtected || visibility == scProtected;
    if (isProtected && (isNew || visibility != LoadedVisibility))
        StaticBox.Refuse(L"Static classes cannot have (internal) protected visibility");
    if (isStyled || (isNew && DirectiveCombo.ItemIndex > 0))
        StaticBox.Refuse(L"Static classes cannot be sealed or abstract");
}

void TLWClassEditorForm::Accept() {
    CheckNewName(Item, NameEdit);
    CheckTypes(AncestorBox, LoadedAncestors, Item.Classifier().MultipleAncestors, L"Invalid ancestor specification",
               L"Duplicate ancestor defined");
    if (HasInterfaces())
        CheckTypes(InfoEdit, Item.Interfaces, true, L"Invalid interface specification", L"Duplicate interface defined");
    if (IsHelper()) {
        const auto invalid = Format(L"\"%s\" is not a valid identifier", Trim(*InfoEdit.Text));
        CheckTypes(InfoEdit, Item.TypeText, false, invalid.c_str(), invalid.c_str());
    }
    const bool isNewHeritage = *AncestorBox.Text != LoadedAncestors ||
                               (HasInterfaces() && *InfoEdit.Text != Item.Interfaces);
    const bool implements = HasInterfaces() ? !InfoEdit.Text->empty() : !Item.Interfaces.empty();
    if (!IsCSharp && Item.Classifier().SupportsInheritance && isNewHeritage && AncestorBox.Text->empty() && implements)
        AncestorBox.Refuse(HasInterfaces() ? L"Ancestor must be defined to support interfaces."
                                           : L"Ancestor must be defined for supported interfaces.");
    CheckStyle();
}

void TLWClassEditorForm::StoreToItem(TClassItem& item) {
    item.Name = NameEdit.Text;
    if (*AncestorBox.Text != LoadedAncestors) {
        auto ancestors = TypesIn(AncestorBox.Text);
        item.Ancestor = ancestors.empty() ? std::wstring() : ancestors[0];
        if (!ancestors.empty()) ancestors.erase(ancestors.begin());
        item.AdditionalAncestors = JoinStrings(ancestors, L", ");
    }
    if (HasInterfaces()) {
        item.Interfaces = InfoEdit.Text;
        AddHistoryEntry(InfoEdit.Text, HistoryManager().GetHistory(InterfaceHistory), 0);
    }
    if (IsHelper()) item.TypeText = InfoEdit.Text;
    TakeIfChanged(item.Visibility, LoadedVisibility, VisibilityCombo.GetVisibility());
    if (DirectiveCombo.ItemIndex != Style()) {
        item.SetDirective(cldAbstract, DirectiveCombo.ItemIndex == 1);
        item.SetDirective(cldSealed, DirectiveCombo.ItemIndex == 2);
    }
    item.SetDirective(cldPartial, PartialBox.Checked);
    item.SetDirective(cldStatic, StaticBox.Checked);
    item.SetDirective(cldPacked, PackedBox.Checked);
    item.SetDirective(cldReintroduce, NewBox.Checked);
    item.SetDirective(cldUnsafe, UnsafeBox.Checked);
    if (!IsCSharp) item.ForwardDecl = ForwardBox.Checked;
}
