#pragma once
#include "controls/Visibilities.h"
#include "dialogs/DialogPresets.h"
#include "dialogs/EntityDialogs.h"
#include "dialogs/members/MethodBodyGroup.h"
#include "dialogs/parameters/ParametersField.h"

struct TDelphiOperatorData;

// A method of a Pascal type.
class TLWMethodEditorForm : public TDialog {
public:
    explicit TLWMethodEditorForm(const TMethodInfoItem&);
    void StoreToItem(TMethodInfoItem&);

    TEdit NameEdit{*this, L"&Name"};
    TPresetsButton PresetsBtn{*this, L"method-dialog"};
    TTypeNameEdit TypeEdit{*this, L"&Type"};
    TEdit MsgIdentifier{*this, L"Message &Identifier"};   // in place of the type
    TParametersField Parameters{*this, L"Parameters", L"Parameters"};
    TRadioGroup MethodKindGroup{*this,
                                L"Met&hod type",
                                {L"&constructor", L"finali&zer", L"operator", L"procedure", L"&function", L"method"},
                                -1,
                                2};
    TButton OperatorPresetsBtn{*this, L"Operators"};
    TCheckBox ClassMethodBox{*this, L"C&lass Method"};
    TVisibilitySelector VisibilitySelector{*this, L"&Visibility"};
    // The last two only for methods that are so already, or become so by a preset
    TRadioGroup BindingGroup{
        *this, L"Method &binding kind", {L"Non Virtual", L"Virtual", L"Override", L"Dynamic", L"Message"}, -1, 2};
    TCheckBox AbstractBox{BindingGroup, L"&Abstract"};

    TGroupBox DirectivesGroup{*this, L"&Options and Directives", true};
    TCheckBox ReintroduceBox{DirectivesGroup, L"&Reintroduce"}, FinalBox{DirectivesGroup, L"Final"},
        UnsafeBox{DirectivesGroup, L"&Unsafe"}, ExternalBox{DirectivesGroup, L"External"},
        AsyncBox{DirectivesGroup, L"Async"}, LockedBox{DirectivesGroup, L"Locked"}, EmptyBox{DirectivesGroup, L"Empty"};
    TMethodBodyGroup ImplementationGroup;
    TBox Body() const override { return Column(Layout, Row(PresetsBtn, Space, Ok, Cancel)); }

    void Update() override;
    void Accept() override;

private:
    struct TDirectiveBox {
        TMethodDirective Directive;
        TCheckBox* Box;
    };
    std::vector<TDirectiveBox> DirectiveBoxes();
    void Load();
    TMethodKind Kind() const;
    void SetKind(TMethodKind);
    bool HasResult() const { return Kind() == mkFunction || Kind() == mkOperator || Kind() == mkMethod; }
    void ChangeKind();
    void ChangeType();
    void ChangeBinding();
    void ChangeClassMethod();
    TMenu OperatorMenu();
    void TakeOperator(const TDelphiOperatorData&);
    TBindingKind Binding() const;
    TDictionary CurrentSettings() const;
    void ApplyPreset(const TDictionary&);
    void CheckKind();

    const TMethodInfoItem& Item;
    const TClassifierKind& Classifier;
    const bool IsDelphi;
    TMethodKind FormerKind = mkProcedure;   // before the last choice
    int LoadedBinding = 0;
    std::wstring LoadedMessage;
    TVisibility LoadedVisibility = scDefault;
    bool MarkOverload = false;
};
