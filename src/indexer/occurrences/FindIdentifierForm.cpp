#include "indexer/occurrences/FindIdentifierForm.h"
#include "rtl/text/Format.h"
#include "session/SearchOptions.h"
#include "sourcemodel/languages/Identifiers.h"

TFindIdentifierForm::TFindIdentifierForm(TLines identifiers)
    : TDialog(L"Find Identifier"), Identifiers(std::move(identifiers)) {
    Name = L"LWQCustomFindIdentForm";
    Layout = Column(Identifier, List, Direction);
    Identifier.Completions = &Identifiers;
    Identifier.CaseSensitive = IdentifierSearchOptions().CaseSensitive;
    Identifier.OnChange = [this] { Filter(); };
    List.HasHeader = false;
    List.Lines = 14;
    List.OnChange = [this] { Identifier.Text = List.LabelOf(List.ItemIndex); };
    List.OnActivate = [this] { Close(mrOk); };
    Filter();
}

// The first one that begins with what was typed is selected.
void TFindIdentifierForm::Filter() {
    const std::wstring typed = Identifier.Typed();
    std::vector<TListView::TRow> rows;
    int first = -1;
    for (auto& identifier : Identifiers) {
        const size_t found = FindText(typed, identifier);
        if (found == identifier.npos) continue;
        if (found == 0 && first < 0 && !typed.empty()) first = int(rows.size());
        rows.push_back({identifier});
    }
    List.Rows = std::move(rows);
    List.ItemIndex = first;
}

bool TFindIdentifierForm::Key(TKey key) {
    static constexpr TKey intoList[] = {kUp, kDown, kF4, kCtrl | kEnd};
    if (Focused != &Identifier || !List.RowCount() || std::ranges::find(intoList, key) == std::end(intoList))
        return TDialog::Key(key);
    GoIntoList(key);
    return true;
}

void TFindIdentifierForm::GoIntoList(TKey key) {
    const int last = List.RowCount() - 1, current = List.ItemIndex;
    List.SetFocus();
    if (current < 0)
        List.ItemIndex = key == (kCtrl | kEnd) ? last : 0;
    else if (key != kF4)
        List.Key(key);
}

void TFindIdentifierForm::Accept() {
    if (!IsIdentifier(Identifier.Text))
        Identifier.Refuse(Format(L"Search text \"%s\" is not a valid identifier", *Identifier.Text));
}
