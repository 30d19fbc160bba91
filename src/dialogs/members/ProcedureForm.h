#pragma once
#include "controls/CallConventions.h"
#include "dialogs/EntityDialogs.h"
#include "dialogs/HintDirectives.h"
#include "dialogs/parameters/ParametersField.h"

// A procedure or function of a Pascal module.
class TLWProcedureEditorForm : public TDialog {
public:
    explicit TLWProcedureEditorForm(const TProcData&);
    void StoreToItem(TProcData&);

    TEdit NameEdit{*this, L"&Name"};
    TTypeNameEdit TypeEdit{*this, L"Return &Type"};
    TParametersField Parameters{*this, L"P&arameters", L"Parameters"};
    TRadioGroup MethodKindGroup{*this, L"Procedure type", {L"p&rocedure", L"f&unction"}, 0, 2};
    TRadioGroup VisibilityGroup{*this, L"&Visibility", {L"private", L"public"}, 0, 2};

    TGroupBox DirectivesGroup{*this, L"&Directives and Options", true};
    TCallConventionSelector CallConvBox{DirectivesGroup, L"&Calling convention"};
    THintDirsButton HintDirsBtn{DirectivesGroup};
    TCheckBox OverloadBox{DirectivesGroup, L"&Overload"}, ForwardBox{DirectivesGroup, L"&Forward"};
    TCheckBox ExternalBox{DirectivesGroup, L"&External"};
    THistoryCombo ExternalEdit{DirectivesGroup, {}, L"ExternalSpec"};
    TCheckBox UnsafeBox{DirectivesGroup, L"Unsafe"}, InlineBox{DirectivesGroup, L"&Inline"},
        IsDelayedBox{DirectivesGroup, L"Dela&yed"};

    void Update() override;
    void Accept() override;

private:
    void Load();
    bool IsFunction() const { return MethodKindGroup.ItemIndex == 1; }
    void ChangeKind();
    void ChangeExternal();

    const TProcData& Item;
    int LoadedKind = 0;
    std::wstring LoadedExternal;
};
