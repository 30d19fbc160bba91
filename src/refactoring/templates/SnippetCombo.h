#pragma once
#include "refactoring/templates/CodeSnippets.h"
#include "ui/controls/Combos.h"
#include <optional>

// Offers the snippets of a type, with "<none>" before them and their dialog behind them.
class TSnippetCombo : public TComboBox {
public:
    TSnippetCombo(TControl& owner, std::wstring label, TSourceLanguageKind, std::wstring_view typeName);
    std::wstring GetSnippetName() const;          // empty: none
    void SelectSnippet(std::wstring_view name);   // none when there is no such snippet

private:
    void Fill();
    void EditSnippets();   // if he has chosen that

    std::wstring Former;            // chosen before the user goes through the list
    TCodeSnippetType* const Type;   // nullptr: unknown, and the list is empty
    std::optional<TSubject<>::TObserver> Observer;
};
