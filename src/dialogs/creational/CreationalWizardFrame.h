#pragma once
#include "dialogs/creational/CreationalFields.h"

// What a dialog knows at this moment of the member that it describes.
struct TDescribedMember {
    std::wstring Name, TypeName;
    bool operator==(const TDescribedMember&) const = default;
};

TCreationalWizardData* CreationalDataOf(TMemberItem&);   // null: only its declaration is described

// How a field or property begins and ends: the statements in a constructor and a destructor of its class.
class TCreationalWizardFrame : public TPage {
public:
    // Without data, or where a type has no constructors, the page has no tab.
    TCreationalWizardFrame(TPageControl&, TCreationalWizardData*, std::function<TDescribedMember()> describe);
    void Validate();
    void StoreSettings();

    TLabel PresetsLabel{*this, L"Presets"};
    TButton CompositionBtn{*this, L"Composition (Created)"}, AggregateBtn{*this, L"Aggregate (Reference)"},
        OwnedBtn{*this, L"Owned (Destroyed)"}, DefaultValueBtn{*this, L"Assign default value"},
        ResetBtn{*this, L"Reset"};
    TCreationalFields Fields;
    TButton CustomizeBtn{*this, L"Customize Creational Wizard..."};

    void Update() override;

private:
    TCreationalWizardMember Described() const;
    void ChooseConstructor(int index);
    void ChooseDestructor(int index);

    TCreationalWizardData* const Data;
    const std::function<TDescribedMember()> Describe;
    TDescribedMember Seen;   // the member when the user looked at this page last
};
