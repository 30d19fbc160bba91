#include "wizards/templates/CreateTemplateForm.h"
#include "shared/files/FileUtil.h"

TCreateTemplateForm::TCreateTemplateForm(std::wstring fileName)
    : TDialog(L"Code Template"), PalettePage(*this, L"&Palette page", TCodeTemplateRegistry::GetPages()),
      FileName(std::move(fileName)) {
    Name = L"TCreateTemplateForm";
    PalettePage.Text = L"Templates";
    TemplateName.Text = ExtractFileNameOnly(FileName);
    Layout = Column(TemplateName, PalettePage, Install);
}

void TCreateTemplateForm::Update() {
    TemplateName.Enabled = PalettePage.Enabled = Install.Checked;
    TDialog::Update();
}
