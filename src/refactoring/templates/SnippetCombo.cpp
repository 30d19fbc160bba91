#include "refactoring/templates/SnippetCombo.h"

TSnippetCombo::TSnippetCombo(TControl& owner, std::wstring label, TSourceLanguageKind language,
                             std::wstring_view typeName)
    : TComboBox(owner, std::move(label)), Type(CodeSnippets(language).FindSnippetType(typeName)) {
    DropDownCount = 20;
    if (!Type) return;
    OnEnter = OnDropDown = [this] { Former = GetSnippetName(); };
    OnChosen = [this] {   // not when the user only passes by with the keyboard
        EditSnippets();
        Former = GetSnippetName();
    };
    OnExit = [this] {
        if (ItemIndex == int(Items->size()) - 1) SelectSnippet(Former);
    };
    Fill();
    Observer.emplace(Type->OnChange, [this] { Fill(); });
}

void TSnippetCombo::Fill() {
    auto chosen = GetSnippetName();
    auto items = Type->GetSnippetNames();
    items.insert(items.begin(), L"<none>");
    items.emplace_back(L"<edit snippets...>");
    Items = items;
    SelectSnippet(chosen);
}

std::wstring TSnippetCombo::GetSnippetName() const {
    bool isSnippet = ItemIndex > 0 && ItemIndex < int(Items->size()) - 1;
    return isSnippet ? Items->at(size_t(*ItemIndex)) : std::wstring();
}

void TSnippetCombo::SelectSnippet(std::wstring_view name) {
    if (!Type) return;
    ItemIndex = 0;
    for (int i = 1; i < int(Items->size()) - 1; i++)
        if (SameText(Items->at(size_t(i)), name)) ItemIndex = i;
}

void TSnippetCombo::EditSnippets() {
    if (ItemIndex < int(Items->size()) - 1) return;
    SelectSnippet(Former);
    Type->Edit();
}
