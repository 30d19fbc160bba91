#pragma once
#include "ui/Forms.h"

// What the user wants to be checked, and the words that he has taught.
class TLWQSpellingOptionsForm : public TDialog {
public:
    TLWQSpellingOptionsForm();
    void Apply();   // tells when the dictionary can't be read

private:
    void ListDictionaries();

    struct TChoice {
        const wchar_t *Option, *Caption;
    };
    static const TChoice Choices[];
    TComboBox Dictionary{*this, L"&Dictionary:"};
    int Shown = -1;                                  // of the dictionaries, at first
    std::vector<std::unique_ptr<TCheckBox>> Boxes;   // in the order of the choices
    TLabel OwnWordsLabel{*this, L"Your own &words:", &OwnWords};
    TMemo OwnWords{*this, {}};
};

void ShowSpellingOptions();
