#include "dialogs/creational/CreationalFields.h"
#include "refactoring/templates/CreationalTemplates.h"
#include "rtl/text/Format.h"
#include "sourcemodel/services/Preferences.h"

static std::wstring Assignment(const TCreationalWizardMember& member, const std::wstring& value,
                               TSourceLanguageKind language) {
    return Format(language == lanCSharp ? L"%s = %s;" : L"%s := %s;", member.GetName(), value);
}

void CreateInConstructor(TCreationalWizardMember& member, TSourceLanguageKind language) {
    member.ParamName.clear();
    member.ParamModifier = pmNone;
    member.ConstructionCode = GetConstructionCode(language, member.GetName(), member.GetTypeName());
}

void TakeFromParameter(TCreationalWizardMember& member, TSourceLanguageKind language) {
    member.ParamName = PreferencesOf(language).FieldParamName(member.GetName());
    member.ParamModifier = GetParameterModifier(language, member.GetTypeName());
    member.ConstructionCode = Assignment(member, member.ParamName, language);
}

void AssignDefaultValue(TCreationalWizardMember& member, TSourceLanguageKind language) {
    const auto value = member.GetDefaultValue();
    member.ParamName.clear();
    member.ParamModifier = pmNone;
    member.ConstructionCode = value.empty() ? GetDefaultValueCode(language, member.GetName(), member.GetTypeName())
                                            : Assignment(member, value, language);
}

void FreeInDestructor(TCreationalWizardMember& member, TSourceLanguageKind language) {
    member.DestructionCode = GetDestructionCode(language, member.GetName(), member.GetTypeName(),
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
                                ? L"Virtual constructors cannot have additonal parameters"
                                : L"Designer methods cannot have additonal parameters");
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

void TCreationalFields::Apply(TWay way) {
    auto member = Describe();
    StoreTo(member);
    way(member, Language);
    Show(member);
    OnChange();
}

void TCreationalFields::SuggestConstruction() {
    const auto member = Describe();
    ConstructorCodeEdit.Text = ConstructorParamBox.Checked
                                   ? Assignment(member, Trim(*ParamNameEdit.Text), Language)
                                   : GetConstructionCode(Language, member.GetName(), member.GetTypeName());
    OnChange();
}

void TCreationalFields::CheckConstructor(bool getsParameters) {
    auto* constructor = ConstructorCombo.GetMethod();
    const bool isNew = constructor && constructor->LineNr < 0;
    if (!isNew || getsParameters || !IsBlank(constructor->Parameters)) return;
    if (constructor->GetOwnerItem()->Kind == ckRecord)
        ConstructorCombo.Refuse(Language == lanCSharp ? L"The constructor of a struct must have parameters"
                                                      : L"The constructor of a record must have parameters");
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
