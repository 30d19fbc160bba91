#include "dialogs/creational/CreationalWizardFrame.h"
#include "refactoring/templates/CreationalTemplates.h"
#include "rtl/text/Format.h"
#include "sourcemodel/services/Preferences.h"

static TSourceLanguageKind LanguageOf(const TCreationalWizardData* data) {
    auto* type = data ? data->GetClassItem() : nullptr;
    return type ? type->GetLanguageKind() : lanPascal;
}

static bool IsApplicable(const TCreationalWizardData* data) {
    auto* type = data ? data->GetClassItem() : nullptr;
    if (!type || data->Members.empty()) return false;
    auto& classifier = type->Classifier();
    return classifier.MembersRequireBodies && classifier.ChildKinds.Has(ckMethod) &&
           bool(classifier.MethodKinds * TMethodKinds{mkConstructor, mkDestructor});
}

TCreationalWizardFrame::TCreationalWizardFrame(TPageControl& pages, TCreationalWizardData* data,
                                               std::function<TDescribedMember()> describe)
    : TPage(pages, L"Creational Wizard"), ParamSpecCombo(ConstructorGroup, L"&Modifier", LanguageOf(data)),
      Data(IsApplicable(data) ? data : nullptr), Language(LanguageOf(data)), Describe(std::move(describe)) {
    HasTab = bool(Data);
    ConstructorGroup.Layout = Column(ConstructorCombo, ConstructorParamBox, Row(ParamNameEdit, ParamSpecCombo),
                                     Row(ConstructorCodeEdit, SuggestCtorBtn));
    DestructorGroup.Layout = Column(DestructorCombo, Row(DestructorCodeEdit, SuggestDtorBtn));
    Layout = Column(Row(CompositionBtn, AggregateBtn, OwnedBtn), Row(DefaultValueBtn, ResetBtn, Space),
                    ConstructorGroup, DestructorGroup, Row(CustomizeBtn, Space));
    SuggestCtorBtn.Hint = SuggestDtorBtn.Hint = L"Suggest...";
    if (Data) {
        ConstructorCombo.SetChoices(Data->ConstructorChoices());
        DestructorCombo.SetChoices(Data->DestructorChoices());
    }

    ConstructorCombo.OnChange = [this] { ChooseConstructor(ConstructorCombo.ItemIndex); };
    DestructorCombo.OnChange = [this] { ChooseDestructor(DestructorCombo.ItemIndex); };
    ConstructorParamBox.OnClick = [this] { PassAsParameter(ConstructorParamBox.Checked); };
    ParamNameEdit.OnChange = SuggestCtorBtn.OnClick = [this] { SuggestConstruction(); };
    SuggestDtorBtn.OnClick = [this] { SuggestDestruction(); };
    CompositionBtn.OnClick = [this] {
        ChooseConstructor(std::max(1, *ConstructorCombo.ItemIndex));
        PassAsParameter(false);
    };
    AggregateBtn.OnClick = [this] {
        ChooseConstructor(std::max(1, *ConstructorCombo.ItemIndex));
        PassAsParameter(true);
        ChooseDestructor(0);
    };
    OwnedBtn.OnClick = [this] {
        ChooseDestructor(std::max(1, *DestructorCombo.ItemIndex));
        SuggestDestruction();
    };
    DefaultValueBtn.OnClick = [this] { AssignDefaultValue(); };
    ResetBtn.OnClick = [this] {
        ChooseConstructor(0);
        ChooseDestructor(0);
    };
    CustomizeBtn.OnClick = EditCreationalTemplates;
}

// Rules

void TCreationalWizardFrame::Update() {
    const bool constructs = ConstructorCombo.ItemIndex > 0, destroys = DestructorCombo.ItemIndex > 0;
    const bool passes = constructs && ConstructorParamBox.Checked;
    ConstructorParamBox.Enabled = ConstructorCodeEdit.Enabled = SuggestCtorBtn.Enabled = constructs;
    ParamNameEdit.Enabled = ParamSpecCombo.Enabled = passes;
    DestructorCodeEdit.Enabled = SuggestDtorBtn.Enabled = destroys;
    CompositionBtn.Enabled = AggregateBtn.Enabled = DefaultValueBtn.Enabled = ConstructorCombo.Enabled;
    OwnedBtn.Enabled = DestructorCombo.Enabled;
    if (Usable()) Seen = Describe();
    TPage::Update();
}

std::wstring TCreationalWizardFrame::Assignment(const std::wstring& value) const {
    return Format(Language == lanCSharp ? L"%s = %s;" : L"%s := %s;", Describe().Name, value);
}

void TCreationalWizardFrame::SuggestConstruction() {
    const auto member = Describe();
    ConstructorCodeEdit.Text = ConstructorParamBox.Checked
                                   ? Assignment(ParamNameEdit.Text)
                                   : GetConstructionCode(Language, member.Name, member.TypeName);
}

void TCreationalWizardFrame::SuggestDestruction() {
    const auto member = Describe();
    DestructorCodeEdit.Text = GetDestructionCode(Language, member.Name, member.TypeName);
}

void TCreationalWizardFrame::ChooseConstructor(int index) {
    ConstructorCombo.ItemIndex = index;
    if (index > 0 && ConstructorCodeEdit.Text->empty()) SuggestConstruction();
    if (index > 0) return;
    ConstructorParamBox.Checked = false;
    ParamNameEdit.Text = ConstructorCodeEdit.Text = L"";
}

void TCreationalWizardFrame::ChooseDestructor(int index) {
    DestructorCombo.ItemIndex = index;
    if (index <= 0)
        DestructorCodeEdit.Text = L"";
    else if (DestructorCodeEdit.Text->empty())
        SuggestDestruction();
}

void TCreationalWizardFrame::PassAsParameter(bool passes) {
    const auto member = Describe();
    ConstructorParamBox.Checked = passes;
    ParamNameEdit.Text = passes ? PreferencesOf(Language).FieldParamName(member.Name) : std::wstring();
    if (passes) ParamSpecCombo.SetModifier(GetParameterModifier(Language, member.TypeName));
    SuggestConstruction();
}

void TCreationalWizardFrame::AssignDefaultValue() {
    const auto member = Describe();
    ChooseConstructor(std::max(1, *ConstructorCombo.ItemIndex));
    PassAsParameter(false);
    ConstructorCodeEdit.Text = member.DefaultValue.empty() ? GetDefaultValueCode(Language, member.Name, member.TypeName)
                                                           : Assignment(member.DefaultValue);
    ChooseDestructor(0);
}

// Checks and the result

void TCreationalWizardFrame::Validate() {
    auto* constructor = ConstructorCombo.GetMethod();
    if (constructor && ConstructorParamBox.Checked) {
        if (constructor->MethodKind != mkConstructor)
            throw EZERavuvException(L"Designer methods cannot have additonal parameters");
        const auto binding = constructor->GetBindingKind();
        if (binding == bkVirtual) AskToGoOn(L"Selected constructor is virtual.\r\nAdd new parameter anyway?");
        if (binding != bkStatic && binding != bkVirtual)
            throw EZERavuvException(L"Virtual constructors cannot have additonal parameters");
    }
    if ((!constructor && !DestructorCombo.GetMethod()) || Seen == Describe()) return;
    Seen = Describe();
    TQuestion question{L"Member was changed since defining creational wizard settings.\r\n"
                       L"Creational wizard is not auto updated - suggested only.\r\n"
                       L"Check creational wizard settings?"};
    question.Kind = mtWarning;
    const auto answer = Prompts().Ask(question);
    if (answer == TAnswer::No) return;
    auto& pages = static_cast<TPageControl&>(*Parent());
    if (answer == TAnswer::Yes) pages.Select(int(std::ranges::find(pages.Pages, this) - pages.Pages.begin()));
    throw EAbort();
}

void TCreationalWizardFrame::StoreSettings() {
    if (!Data) return;
    const auto described = Describe();
    auto& member = Data->Members[0];
    member.MemberName = described.Name;
    member.MemberType = described.TypeName;
    member.ConstructionCode = ConstructorCodeEdit.Text;
    member.DestructionCode = DestructorCodeEdit.Text;
    member.ParamName = ParamNameEdit.Text;
    member.ParamModifier = ParamSpecCombo.GetModifier();
    Data->Constructor = ConstructorCombo.GetMethod();
    Data->Destructor = DestructorCombo.GetMethod();
}
