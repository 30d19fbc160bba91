#include "ui/controls/Combos.h"
#include "shared/settings/InputHistories.h"
#include <algorithm>

TComboBox::TComboBox(TControl& owner, std::wstring label, TLines items, int index)
    : TTextControl(&owner, {}, std::move(label)), Items(*this, std::move(items)),
      ItemIndex(*this, Items->empty() ? -1 : index) {
    Text = ItemIndex < 0 ? std::wstring() : Items->at(size_t(ItemIndex));
}

void TComboBox::Changed(TAspect aspect) {
    if (aspect == TAspect::Items && ItemIndex >= int(Items->size())) ItemIndex = -1;
    if (aspect == TAspect::Selected || aspect == TAspect::Items)
        Text = ItemIndex < 0 ? std::wstring() : Items->at(size_t(ItemIndex));
    TTextControl::Changed(aspect);
}
void TComboBox::Select(int index) {
    ItemIndex = index;
    Happened(OnChange);
}
void TComboBox::Opened() {
    if (OnDropDown) Happened(OnDropDown);
}
void TComboBox::Closed(bool chosen) {
    if (chosen && OnChosen) Happened(OnChosen);
}
TNeed TComboBox::Need() const {
    int widest = Chars * Desktop->Measure(L"x", Font).Width;
    if (!Types())
        for (auto& item : *Items)
            widest = std::max(widest, Desktop->Measure(item, Font).Width);
    return {widest + 2 * FieldHeight(), FieldHeight(), Grows};
}

// The text is the user's: other items don't change it, and it may be one of them.
void TEditCombo::Changed(TAspect aspect) {
    if (aspect == TAspect::Selected && ItemIndex >= 0) Text = Items->at(size_t(ItemIndex));
    if (aspect == TAspect::Text && ItemIndex >= 0 && Items->at(size_t(ItemIndex)) != *Text) ItemIndex = -1;
    if (aspect == TAspect::Items) ItemIndex = -1;
    TTextControl::Changed(aspect);
}

void TNamesCombo::Opened() {
    ShowsOne = false;
    Names = Text;
    Caret = Selection->End;
    TEditCombo::Opened();
}

void TNamesCombo::Select(int index) {
    ShowsOne = true;
    TEditCombo::Select(index);
}

// Below the open list it is kept as well, or takes the place of one name when the list closes.
void TNamesCombo::OnTyped() {
    if (ShowsOne) return;
    Names = Text;
    Caret = Selection->End;
}

// The commas in "IDictionary<string, int>" part no names.
static std::pair<size_t, size_t> NameAt(std::wstring_view names, size_t caret) {
    size_t start = 0;
    int depth = 0;
    for (size_t at = 0; at < names.size(); at++) {
        if (names[at] == L'<') depth++;
        if (names[at] == L'>') depth--;
        if (names[at] != L',' || depth) continue;
        if (at >= caret) return {start, at};
        start = at + 1;
    }
    return {start, names.size()};
}

void TNamesCombo::Closed(bool chosen) {
    const bool isTyped = ShowsOne && ItemIndex < 0;   // over what was selected
    const bool isTaken = chosen || !IsFocused();      // by Tab, which goes on from the open list
    const std::wstring name = isTyped || (isTaken && ItemIndex >= 0) ? *Text : std::wstring();
    if (!name.empty()) {
        const auto [start, end] = NameAt(Names, size_t(Caret));
        Names.replace(start, end - start, (start ? L" " : L"") + name);
        Caret = int(start + name.size() + (start ? 1 : 0));
    }
    Text = Names;
    Selection = {Caret, Caret};
    TEditCombo::Closed(chosen);
}

static const wchar_t NoHistory[] = L"{-}";
THistoryCombo::THistoryCombo(TControl& owner, std::wstring label, std::wstring historyKey)
    : TEditCombo(owner, std::move(label)), HistoryKey(Trim(historyKey)) {
    Completions = &*Items;
}

void THistoryCombo::Changed(TAspect aspect) {
    TEditCombo::Changed(aspect);
    const bool isFromList = ItemIndex >= 0;
    if (aspect == TAspect::Text && !IsTyping() && !isFromList) HasProposal = !IsBlank(*Text);
}
std::optional<TEditText> THistoryCombo::Complete(const TEditText& text, wchar_t typed) const {
    return HasProposal ? std::nullopt : TEditCombo::Complete(text, typed);
}

void THistoryCombo::LoadHistory() {
    if (HistoryKey != NoHistory) Items = HistoryManager().GetHistory(HistoryKey);
}
void THistoryCombo::AddTextToHistory() {
    if (HistoryKey != NoHistory) AddHistoryEntry(Text, HistoryManager().GetHistory(HistoryKey), MaxEntries);
}

template <class F> static void EachHistory(TControl& form, F visit) {
    for (auto* control : form.All())
        if (auto* combo = dynamic_cast<THistoryCombo*>(control)) visit(*combo);
}
void LoadHistories(TControl& form) {
    EachHistory(form, [](THistoryCombo& combo) { combo.LoadHistory(); });
}
void AddToHistories(TControl& form) {
    EachHistory(form, [](THistoryCombo& combo) { combo.AddTextToHistory(); });
}
