#include "dialogs/creational/CreationalWizardFrame.h"
#include "engine/EditData.h"
#include "refactoring/templates/CreationalTemplates.h"

TCreationalWizardData* CreationalDataOf(TMemberItem& item) {
    if (auto* field = dynamic_cast<TFieldEditInfo*>(&item)) return &field->Creational;
    auto* property = dynamic_cast<TPropertyEditInfo*>(&item);
    return property ? &property->Creational : nullptr;
}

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
    : TPage(pages, L"Creational Wizard"), Fields(*this, LanguageOf(data), [this] { return Described(); }),
      Data(IsApplicable(data) ? data : nullptr), Describe(std::move(describe)) {
    HasTab = bool(Data);
    Layout = Column(PresetsLabel, Row(CompositionBtn, AggregateBtn, OwnedBtn), Row(DefaultValueBtn, ResetBtn, Space),
                    Fields, Row(CustomizeBtn, Space));
    if (Data) Fields.SetMethods(*Data);
    Fields.ConstructorCombo.OnChange = [this] { ChooseConstructor(Fields.ConstructorCombo.ItemIndex); };
    Fields.DestructorCombo.OnChange = [this] { ChooseDestructor(Fields.DestructorCombo.ItemIndex); };
    auto ensureConstructor = [this] { ChooseConstructor(std::max(1, *Fields.ConstructorCombo.ItemIndex)); };
    CompositionBtn.OnClick = [=, this] {
        ensureConstructor();
        Fields.Apply(CreateInConstructor);
    };
    AggregateBtn.OnClick = [=, this] {
        ensureConstructor();
        Fields.Apply(TakeFromParameter);
        ChooseDestructor(0);
    };
    OwnedBtn.OnClick = [this] {
        ChooseDestructor(std::max(1, *Fields.DestructorCombo.ItemIndex));
        Fields.Apply(FreeInDestructor);
    };
    DefaultValueBtn.OnClick = [=, this] {
        ensureConstructor();
        Fields.Apply(AssignDefaultValue);
        ChooseDestructor(0);
    };
    ResetBtn.OnClick = [this] {
        ChooseConstructor(0);
        ChooseDestructor(0);
    };
    CustomizeBtn.OnClick = EditCreationalTemplates;
}

TCreationalWizardMember TCreationalWizardFrame::Described() const {
    auto member = Data->Members[0];
    const auto now = Describe();
    member.MemberName = now.Name;
    member.MemberType = now.TypeName;
    return member;
}

// Rules

void TCreationalWizardFrame::Update() {
    CompositionBtn.Enabled = AggregateBtn.Enabled = DefaultValueBtn.Enabled = Fields.ConstructorCombo.Enabled;
    OwnedBtn.Enabled = Fields.DestructorCombo.Enabled;
    if (Usable()) Seen = Describe();
    TPage::Update();
}

void TCreationalWizardFrame::ChooseConstructor(int index) {
    Fields.ConstructorCombo.ItemIndex = index;
    if (index > 0) {
        if (Fields.ConstructorCodeEdit.Text->empty()) return Fields.Apply(CreateInConstructor);
        return Fields.FollowConstructor();
    }
    Fields.ConstructorParamBox.Checked = false;
    Fields.ParamNameEdit.Text = Fields.ConstructorCodeEdit.Text = L"";
}

void TCreationalWizardFrame::ChooseDestructor(int index) {
    Fields.DestructorCombo.ItemIndex = index;
    if (index <= 0)
        Fields.DestructorCodeEdit.Text = L"";
    else if (Fields.DestructorCodeEdit.Text->empty())
        Fields.Apply(FreeInDestructor);
}

// Checks and the result

void TCreationalWizardFrame::Validate() {
    auto *constructor = Fields.ConstructorCombo.GetMethod(), *destructor = Fields.DestructorCombo.GetMethod();
    if (constructor && Fields.ConstructorParamBox.Checked) {
        if (constructor->MethodKind == mkConstructor && constructor->GetBindingKind() == bkVirtual)
            AskToGoOn(L"Selected constructor is virtual.\r\nAdd new parameter anyway?");
        else
            CheckTakesParameters(*constructor);
    }
    if (constructor) {
        auto member = Described();
        Fields.StoreTo(member);
        Fields.CheckConstructor({member});
    }
    if ((!constructor && !destructor) || Seen == Describe()) return;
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
    auto& member = Data->Members[0];
    member = Described();
    Fields.StoreTo(member);
    Data->Constructor = Fields.ConstructorCombo.GetMethod();
    Data->Destructor = Fields.DestructorCombo.GetMethod();
}
