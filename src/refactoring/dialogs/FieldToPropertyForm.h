#pragma once
#include "controls/Visibilities.h"
#include "engine/EditData.h"
#include "ui/Forms.h"
#include "ui/toolbars/Panels.h"

// Asks how fields become properties.
class TFieldToPropertyOptionsForm : public TDialog {
public:
    explicit TFieldToPropertyOptionsForm(TFieldToPropertyOptions&);

    TGroupBox VisibilityGroup{*this, L"Visibility"}, OptionsGroup{*this, L"Options"};
    TVisibilityCombo PropertyVisibility{VisibilityGroup, L"&Property"}, FieldVisibility{VisibilityGroup, L"&Field"};
    THintImage FieldVisibilityHint;
    TRadioGroup ReadAccess{*this, L"Read access", {L"None", L"Field", L"Method"}};
    TRadioGroup WriteAccess{*this, L"Write access", {L"None", L"Field", L"Method"}};
    TCheckBox RippleRename{OptionsGroup, L"&Ripple Rename renamed Field(s)"};
    THintImage RippleRenameHint;
    TCheckBox MakeDefault{OptionsGroup, L"&Make default"};
    THintImage MakeDefaultHint;

    void Accept() override;

private:
    std::wstring KeyOf(const wchar_t* access) const;
    TFieldToPropertyOptions& Options;
};
bool AskFieldToProperty(TFieldToPropertyOptions&);   // false: the user changed his mind
