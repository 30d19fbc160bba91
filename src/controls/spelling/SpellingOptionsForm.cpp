#include "controls/spelling/SpellingOptionsForm.h"
#include "shared/spelling/SpellCheckers.h"

const TLWQSpellingOptionsForm::TChoice TLWQSpellingOptionsForm::Choices[] = {
    {L"LiveSpelling", L"Check spelling as you &type"},
    {L"RepeatedWords", L"Report &repeated words"},
    {L"DualCaps", L"Report words with TWo initial &capitals"},
    {L"ConcatenatedWords", L"Allow concatenated Words&LikeThis"},
    {L"Abbreviations", L"Allow &abbreviations with a period"},
    {L"IgnoreUpcase", L"Ignore words in &UPPERCASE"},
    {L"IgnoreNumbers", L"Ignore words with &numbers"},
    {L"IgnoreHTML", L"Ignore &HTML and XML"},
    {L"IgnoreQuoted", L"Ignore &quoted lines, which begin with \">\""},
};

TLWQSpellingOptionsForm::TLWQSpellingOptionsForm() : TDialog(L"Spelling Options") {
    Name = L"LWQSpellingOptionsForm";
    TBox boxes = Column();
    for (auto& choice : Choices) {
        std::wstring value;
        GetPropertyText(SpellChecker().Options, choice.Option, value);
        Boxes.push_back(std::make_unique<TCheckBox>(*this, choice.Caption, value == L"True"));
        boxes.Add(*Boxes.back());
    }
    OwnWords.Hint =
        L"@Your own words|One on each line. With \"teh=the\",\r\nthe first word becomes the second one\r\nwhile "
        L"you type.";
    OwnWords.Text = JoinLines(SpellChecker().OwnWords());
    Layout = Column(boxes, OwnWordsLabel, OwnWords);
}

void TLWQSpellingOptionsForm::Apply() {
    auto& checker = SpellChecker();
    for (size_t i = 0; i < Boxes.size(); i++)
        SetPropertyText(checker.Options, Choices[i].Option, Boxes[i]->Checked ? L"True" : L"False");
    auto words = SplitLines(*OwnWords.Text);
    RemoveEmptyLines(words);
    if (OwnWords.Modified) checker.SetOwnWords(words);
    checker.OptionsChanged();
}

void ShowSpellingOptions() {
    TLWQSpellingOptionsForm form;
    if (form.ShowModal() == mrOk) form.Apply();
}
