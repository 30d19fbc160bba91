#include "dialogs/creational/CreationalFields.h"
#include "engine/csharp/LocalVariables.h"
#include "refactoring/templates/CreationalTemplates.h"
#include "rtl/text/Format.h"
#include "sourcemodel/cache/ModuleTexts.h"
#include "sourcemodel/services/Preferences.h"

// The member, where a parameter or a variable may have its name
static std::wstring NameAt(const TConstructionPlace& place, const TCreationalWizardMember& member) {
    const auto& name = member.GetName();
    const bool isHidden = std::ranges::find(place.Names, name) != place.Names.end() || name == member.ParamName;
    if (place.Language != lanCSharp || !isHidden) return name;
    const auto* field = dynamic_cast<const TFieldItem*>(member.Member);
    const auto* property = dynamic_cast<const TPropertyItem*>(member.Member);
    const bool isStatic = (field && field->FieldKind == fkStatic) || (property && property->IsStatic());
    return (isStatic ? member.Member->GetOwnerItemName() : L"this") + L"." + name;
}

static std::wstring Assignment(const TCreationalWizardMember& member, const std::wstring& value,
                               const TConstructionPlace& place) {
    return Format(place.Language == lanCSharp ? L"%s = %s;" : L"%s := %s;", NameAt(place, member), value);
}

static std::wstring Construction(const TCreationalWizardMember& member, const TConstructionPlace& place) {
    return GetConstructionCode(place.Language, NameAt(place, member), member.GetTypeName());
}

void CreateInConstructor(TCreationalWizardMember& member, const TConstructionPlace& place) {
    member.ParamName.clear();
    member.ParamModifier = pmNone;
    member.ConstructionCode = Construction(member, place);
}

void TakeFromParameter(TCreationalWizardMember& member, const TConstructionPlace& place) {
    member.ParamName = PreferencesOf(place.Language).FieldParamName(member.GetName());
    member.ParamModifier = GetParameterModifier(place.Language, member.GetTypeName());
    member.ConstructionCode = Assignment(member, member.ParamName, place);
}

void AssignDefaultValue(TCreationalWizardMember& member, const TConstructionPlace& place) {
    const auto value = member.GetDefaultValue();
    member.ParamName.clear();
    member.ParamModifier = pmNone;
    member.ConstructionCode = value.empty()
                                  ? GetDefaultValueCode(place.Language, NameAt(place, member), member.GetTypeName())
                                  : Assignment(member, value, place);
}

void FreeInDestructor(TCreationalWizardMember& member, const TConstructionPlace& place) {
    member.DestructionCode = GetDestructionCode(place.Language, member.GetName(), member.GetTypeName(),
                                                member.Member->GetModule());
}

bool TakesParameters(const TMethodItem& constructor) {
    return constructor.MethodKind == mkConstructor && constructor.GetBindingKind() == bkStatic &&
           !constructor.HasDirective(pdStatic);
}

void CheckTakesParameters(const TMethodItem& constructor) {
    if (TakesParameters(constructor)) return;
    if (constructor.HasDirective(pdStatic)) throw EZERavuvException(L"Static constructors cannot have parameters");
    throw EZERavuvException(constructor.MethodKind == mkConstructor
                                ? L"Virtual constructors cannot have additional parameters"
                                : L"Designer methods cannot have additional parameters");
}

TCreationalFields::TCreationalFields(TControl& owner, TSourceLanguageKind language,
                                     std::function<TCreationalWizardMember()> describe)
    : TPanel(owner), ParamSpecCombo(ConstructorGroup, L"&Modifier", language), Language(language),
      Describe(std::move(describe)) {
    ConstructorGroup.Layout = Column(ConstructorCombo, ConstructorParamBox, Row(ParamNameEdit, ParamSpecCombo),
                                     Row(ConstructorCodeEdit, SuggestCtorBtn));
    DestructorGroup.Layout = Column(DestructorCombo, Row(DestructorCodeEdit, SuggestDtorBtn));
    Layout = Column(ConstructorGroup, DestructorGroup);
    SuggestCtorBtn.Hint = SuggestDtorBtn.Hint = L"Suggest...";

    ConstructorParamBox.OnClick = [this] {
        Apply(ConstructorParamBox.Checked ? TakeFromParameter : CreateInConstructor);
    };
    ParamNameEdit.OnChange = SuggestCtorBtn.OnClick = [this] { SuggestConstruction(); };
    SuggestDtorBtn.OnClick = [this] { Apply(FreeInDestructor); };
    ParamSpecCombo.OnChange = ConstructorCodeEdit.OnChange = DestructorCodeEdit.OnChange = [this] { OnChange(); };
}

void TCreationalFields::SetMethods(TCreationalWizardData& data) {
    Data = &data;
    ConstructorCombo.SetChoices(data.ConstructorChoices());
    DestructorCombo.SetChoices(data.DestructorChoices());
}

void TCreationalFields::Show(const TCreationalWizardMember& member) {
    ConstructorParamBox.Checked = member.IsConstructorParam();
    ParamNameEdit.Text = member.ParamName;
    ParamSpecCombo.SetModifier(member.ParamModifier);
    ConstructorCodeEdit.Text = member.ConstructionCode;
    DestructorCodeEdit.Text = member.DestructionCode;
}

void TCreationalFields::StoreTo(TCreationalWizardMember& member) const {
    const bool passes = ConstructorParamBox.Checked;
    member.ParamName = passes ? Trim(*ParamNameEdit.Text) : std::wstring();
    member.ParamModifier = passes ? ParamSpecCombo.GetModifier() : pmNone;
    member.ConstructionCode = ConstructorCodeEdit.Text;
    member.DestructionCode = DestructorCodeEdit.Text;
}

static TLines SourceOf(const TMethodItem& method) {
    try {
        return SplitLines(ModuleTexts().LoadFileText(method.GetModuleFileName()));
    } catch (const EError&) {
        return {};   // no host and no file has the module
    }
}

TConstructionPlace TCreationalFields::ConstructionPlace() const {
    const auto* constructor = ConstructorCombo.GetMethod();
    if (!constructor || Language != lanCSharp) return {Language, {}};
    const auto block = constructor->BlockPos.value_or(TBlockPos());
    const auto source = constructor->BlockPos ? SourceOf(*constructor) : TLines();
    const TTextPos closingBrace{block.CloseLine, block.CloseColumn - 2};
    return {Language, CSharpNamesAt(source, *constructor, closingBrace)};
}

void TCreationalFields::Apply(TWay way) {
    auto member = Describe();
    StoreTo(member);
    way(member, ConstructionPlace());
    Show(member);
    if (way != FreeInDestructor) Suggested = {ConstructorCodeEdit.Text, [=, this] { Apply(way); }};
    OnChange();
}

void TCreationalFields::SuggestConstruction() {
    auto member = Describe();
    StoreTo(member);
    ConstructorCodeEdit.Text = ConstructorParamBox.Checked ? Assignment(member, member.ParamName, ConstructionPlace())
                                                           : Construction(member, ConstructionPlace());
    Suggested = {ConstructorCodeEdit.Text, [this] { SuggestConstruction(); }};
    OnChange();
}

void TCreationalFields::FollowConstructor() {
    if (Suggested.Again && *ConstructorCodeEdit.Text == Suggested.Code) Suggested.Again();
}

void TCreationalFields::CheckConstructor(const std::vector<TCreationalWizardMember>& members) {
    auto* constructor = ConstructorCombo.GetMethod();
    auto* type = Data->GetClassItem();
    if (!constructor) return;
    TMethodItem wanted;
    wanted.AssignData(*constructor);
    wanted.DetachedOwner = type;
    TCreationalWizardData::AddConstructorParams(wanted, members);
    if (constructor->Parent == type && wanted.Parameters == constructor->Parameters) return;
    if (type->Kind == ckRecord && IsBlank(wanted.Parameters))
        ConstructorCombo.Refuse(Language == lanCSharp ? L"The constructor of a struct must have parameters"
                                                      : L"The constructor of a record must have parameters");
    if (Data->HasConstructorLike(wanted))
        ConstructorCombo.Refuse(Format(L"%s has a constructor with these parameters already", type->Name));
}

void TCreationalFields::Update() {
    const bool constructs = HasMember && ConstructorCombo.ItemIndex > 0;
    const bool destroys = HasMember && DestructorCombo.ItemIndex > 0;
    ConstructorCodeEdit.Enabled = SuggestCtorBtn.Enabled = constructs;
    ConstructorParamBox.Enabled = constructs && MayPassParameter;
    ParamNameEdit.Enabled = ParamSpecCombo.Enabled = constructs && ConstructorParamBox.Checked;
    DestructorCodeEdit.Enabled = SuggestDtorBtn.Enabled = destroys;
    TPanel::Update();
}
