#include "controls/spelling/SpellingOptionsForm.h"
#include "rtl/text/Format.h"
#include "shared/files/FileUtil.h"
#include "shared/spelling/SpellCheckers.h"
#include <algorithm>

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
    ListDictionaries();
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
    Layout = Column(Dictionary, boxes, OwnWordsLabel, OwnWords);
}

void TLWQSpellingOptionsForm::ListDictionaries() {
    Dictionary.Hint = Format(L"@Dictionary|To have another language here, put its two files,\r\nlike \"de_DE.dic\" and "
                             L"\"de_DE.aff\", into the folder\r\n%s",
                             ExtractFilePath(TLWQSpellChecker::AmericanEnglish()));
    Dictionary.Items = TLWQSpellChecker::Dictionaries();
    const auto& names = *Dictionary.Items;
    for (auto& name :
         {TSpellingOptions().Dictionary, SpellChecker().Options.Dictionary})   // the other one may be missing
        if (const auto found = std::ranges::find(names, name); found != names.end())
            Dictionary.ItemIndex = int(found - names.begin());
    Shown = Dictionary.ItemIndex;
}

static bool Choose(const std::wstring& dictionary) {
    TBusy busy;   // some languages take seconds
    return SpellChecker().Choose(dictionary);
}

void TLWQSpellingOptionsForm::Apply() {
    auto& checker = SpellChecker();
    for (size_t i = 0; i < Boxes.size(); i++)
        SetPropertyText(checker.Options, Choices[i].Option, Boxes[i]->Checked ? L"True" : L"False");
    auto words = SplitLines(*OwnWords.Text);
    RemoveEmptyLines(words);
    if (OwnWords.Modified) checker.SetOwnWords(words);
    if (Dictionary.ItemIndex != Shown && !Choose(Dictionary.Text))
        Prompts().ShowWarning(
            Format(L"The dictionary \"%s\" can't be read. American English takes its place.", *Dictionary.Text));
    checker.OptionsChanged();
}

void ShowSpellingOptions() {
    TLWQSpellingOptionsForm form;
    if (form.ShowModal() == mrOk) form.Apply();
}
