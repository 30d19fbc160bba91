#include "controls/Visibilities.h"
#include <algorithm>

TOfferedVisibilities::TOfferedVisibilities(std::function<void()> onLanguageChange)
    : OnLanguageChange(std::move(onLanguageChange)) {
    Track();
}

void TOfferedVisibilities::Track() {
    Tracker.emplace(*Language, OnLanguageChange);
    Tracker->Enabled = Tracks;
}

bool TOfferedVisibilities::SetLanguage(TSourceLanguage& language) {
    if (&language == Language) return false;
    Language = &language;
    Track();
    return true;
}

TLines TOfferedVisibilities::Offer(TVisibilities allowed) {
    TLines texts;
    Offered.clear();
    for (int i = scDefault; i <= scAutomated; i++) {
        auto visibility = TVisibility(i);
        if (!(allowed * Language->GetVisibilities()).Has(visibility)) continue;
        Offered.push_back(visibility);
        texts.emplace_back(Language->VisibilityToText(visibility));
    }
    return texts;
}

int TOfferedVisibilities::IndexOf(TVisibility visibility) const {
    TVisibilities offered;
    for (auto each : Offered)
        offered.Set(each, true);
    auto found = std::find(Offered.begin(), Offered.end(), Language->ValidVisibility(visibility, offered));
    return found == Offered.end() ? -1 : int(found - Offered.begin());
}

TVisibility TOfferedVisibilities::operator[](int index) const {
    return index < 0 || index >= int(Offered.size()) ? scDefault : Offered[size_t(index)];
}

TVisibilitySelector::TVisibilitySelector(TControl& owner, std::wstring text)
    : TRadioGroup(owner, std::move(text), {}, -1, 2) {
    UpdateItems();
}

void TVisibilitySelector::UpdateItems() {
    TVisibility before = GetVisibility();
    SetItems(Offered.Offer(AllVisibilities));
    EnableVisibilities(Allowed);
    SetVisibility(before);
}

void TVisibilitySelector::SetVisibility(TVisibility visibility) { ItemIndex = Offered.IndexOf(visibility); }
void TVisibilitySelector::SetLanguage(TSourceLanguage& language) {
    if (Offered.SetLanguage(language)) UpdateItems();
}
void TVisibilitySelector::EnableVisibilities(TVisibilities allowed) {
    Allowed = allowed;
    for (size_t i = 0; i < Buttons.size(); i++)
        Buttons[i]->Enabled = allowed.Has(Offered[int(i)]);
}

TVisibilityCombo::TVisibilityCombo(TControl& owner, std::wstring label, const std::wstring& other)
    : TComboBox(owner, std::move(label)), Others(other.empty() ? 0 : 1, other) {
    UpdateItems();
    if (!Others.empty()) ItemIndex = 0;
}

void TVisibilityCombo::UpdateItems() {
    bool other = ItemIndex >= 0 && ItemIndex < int(Others.size());
    TVisibility before = GetVisibility();
    TLines items = Others, offered = Offered.Offer(Allowed);
    items.insert(items.end(), offered.begin(), offered.end());
    Items = items;
    if (!other) SetVisibility(before);
}

void TVisibilityCombo::SetVisibility(TVisibility visibility) {
    int index = Offered.IndexOf(visibility);
    ItemIndex = index < 0 ? -1 : index + int(Others.size());
}
void TVisibilityCombo::SetLanguage(TSourceLanguage& language) {
    if (Offered.SetLanguage(language)) UpdateItems();
}
void TVisibilityCombo::SetEnabledVisibilities(TVisibilities allowed) {
    Allowed = allowed;
    UpdateItems();
}
