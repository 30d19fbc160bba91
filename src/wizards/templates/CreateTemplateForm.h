#pragma once
#include "ui/Forms.h"
#include "wizards/templates/ClassTemplates.h"

// Asks under which name the menus offer a class template.
class TCreateTemplateForm : public TDialog {
public:
    explicit TCreateTemplateForm(std::wstring fileName);
    TClassTemplate Template() const { return {TemplateName.Text, FileName, PalettePage.Text}; }

    TEditCombo PalettePage;
    TEdit TemplateName{*this, L"&Template name"};
    TCheckBox Install{*this, L"&Add to Palette", true};

    void Update() override;

private:
    const std::wstring FileName;
};
