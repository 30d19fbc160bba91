#pragma once
#include "shared/spelling/SpellCheckers.h"
#include "ui/Forms.h"

// A memo that underlines what is misspelled while the user writes. Its menu offers corrections there.
class TSpelledMemo : public TMemo {
public:
    TSpelledMemo(TControl& owner, std::wstring label);

    TMenu TextMenu;                // where nothing is misspelled
    TEvent<> OnCheck, OnOptions;   // the user wants to see all mistakes, or to say what is one

    bool Char(wchar_t) override;   // at the end of a word, corrects it as the user has taught it
    void Changed(TAspect) override;

protected:
    void OnTyped() override { Unfinished = Selection->End; }

private:
    using TMistake = TLWQSpellChecker::TMistake;
    std::vector<TMistake> FindMistakes(size_t from, size_t to) const;
    std::vector<TSelection> Underlined(int start, int end) const;
    void FinishWord();
    void CorrectWord();

    void FillMenu();
    TMenu MistakeMenu(TMistake);
    TItem Suggested(const std::wstring& word, const TLines& suggestions, const wchar_t* caption,
                    void (TSpelledMemo::*take)(const std::wstring& word, const std::wstring& by));
    void Replace(TMistake, const std::wstring& by);
    void ReplaceAll(const std::wstring& word, const std::wstring& by);
    void CorrectAlways(const std::wstring& word, const std::wstring& by);
    void Ignore(const std::wstring& word);

    std::set<std::wstring, std::less<>> Ignored;   // in this text
    int Unfinished = -1;                           // the word that ends there is still being written
    TSubject<>::TObserver CheckerObserver{SpellChecker().OnChange, [this] { Changed(TAspect::Color); }};
};
