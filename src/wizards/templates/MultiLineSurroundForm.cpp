#include "wizards/templates/MultiLineSurroundForm.h"

TLWMultiLineSurroundTemplateForm::TLWMultiLineSurroundTemplateForm() : TDialog(L"Multi line surround wizard") {
    Name = L"TLWMultiLineSurroundTemplateForm";
    Layout = Column(Before, Behind, ToString);
    LoadHistories(*this);
    for (auto* combo : {&Before, &Behind})
        if (!combo->Items->empty()) combo->Text = combo->Items->front();
}

bool AskMultiLineSurround(TSurroundTemplateData& data) {
    TLWMultiLineSurroundTemplateForm form;
    if (form.ShowModal() != mrOk) return false;
    data.Prefix = form.Before.Text;
    data.Postfix = form.Behind.Text;
    data.Style = stsMultiLine;
    data.CorrectQuotes = form.ToString.Checked;
    AddToHistories(form);
    return true;
}
