#include "wizards/text/ReservedWordStyleForm.h"

TReservedWordStyleForm::TReservedWordStyleForm(const TResWordFmtOptions& options) : TDialog(L"Format Reserved Words") {
    Name = L"TReservedWordStyleForm";
    StyleGroup.ItemIndex = options.ReservedWordStyle;
    DontAskBox.Checked = options.DontAskMeAgain;
    SampleEdit.Chars = 44;
    SampleEdit.ReadOnly = true;
    Layout = Column(StyleGroup, SampleEdit, DontAskBox);
}

void TReservedWordStyleForm::Update() {
    const auto style = TReservedWordStyle(*StyleGroup.ItemIndex);
    SampleEdit.Text = FormatReservedWords(L"FUNCTION BEGIN IF THEN ELSE END", style, Chrome());
    TDialog::Update();
}

bool EditReservedWordStyle(TResWordFmtOptions& options) {
    TReservedWordStyleForm form(options);
    if (form.ShowModal() != mrOk) return false;
    options.ReservedWordStyle = TReservedWordStyle(*form.StyleGroup.ItemIndex);
    options.DontAskMeAgain = form.DontAskBox.Checked;
    return true;
}
