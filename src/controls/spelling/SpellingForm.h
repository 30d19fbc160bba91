#pragma once
#include "shared/spelling/SpellCheckers.h"
#include "ui/Forms.h"
#include <map>

// The line of a text in which something is misspelled.
class TMistakeView : public TPaintedControl {
public:
    using TPaintedControl::TPaintedControl;
    void Show(std::wstring_view text, const TLWQSpellChecker::TMistake&);
    void Paint(TCanvas&) const override;
    TNeed Need() const override;

private:
    std::wstring Before, Word, After;
};

// Shows the mistakes in the texts of another form, one after the other, and corrects them there.
class TLWQSpellingForm : public TForm {
public:
    explicit TLWQSpellingForm(std::vector<TTextControl*> edits);
    bool GoOn();   // to the next mistake; false: there is none, and an open form closes

    TMistakeView Context{*this};
    TEdit ChangeTo{*this, L"Change &to:"};
    TListView Suggestions{*this, {{L"", 30}}};
    TButton Ignore{*this, L"&Ignore"}, IgnoreAll{*this, L"I&gnore All"}, Add{*this, L"&Add"};
    TButton Change{*this, L"&Change"}, ChangeAll{*this, L"Change A&ll"}, AutoCorrect{*this, L"Auto-Co&rrect"};
    TButton Undo{*this, L"&Undo"}, Options{*this, L"&Options..."}, Cancel{*this, L"Close", mrCancel};

    void Update() override;

private:
    struct TStep {   // what Undo comes back to
        size_t Edit, From;
        TLines Texts;   // of all edits
        std::map<std::wstring, std::wstring> Changes;
    };
    bool FindNext();
    void Skip();
    void Replace(const std::wstring& by);
    void Keep();
    void TakeBack();
    std::wstring Word() const;

    const std::vector<TTextControl*> Edits;
    size_t Edit = 0, From = 0;   // is looked at next
    TLWQSpellChecker::TMistake Found{};
    std::map<std::wstring, std::wstring> Changes;   // of all that come yet
    std::vector<TStep> Steps;
};

void CheckSpelling(const std::vector<TTextControl*>& edits);   // tells when that is done
