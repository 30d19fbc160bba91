#include "explorer/views/SearchField.h"
#include "session/SearchOptions.h"
#include "shared/settings/InputHistories.h"

TSearchField::TSearchField(TControl& owner) : TEdit(owner, L"") {
    Cue = L"Search...";
    Completions = &History;
    OnMenu = [this] { FillMenu(); };
}

void TSearchField::Remember() { AddHistoryEntry(Text, History, 30); }

// That of every edit, and how names are compared.
void TSearchField::FillMenu() {
    TItem undo(L"&Undo", [this] { Undo(); }), cut(L"Cu&t", [this] { CutToClipboard(); }),
        copy(L"&Copy", [this] { CopyToClipboard(); }), paste(L"&Paste", [this] { PasteFromClipboard(); }),
        all(L"Select &all", [this] { SelectAll(); });
    undo.Action->Enabled = CanUndo();
    cut.Action->Enabled = copy.Action->Enabled = !SelectedText().empty();
    paste.Action->Enabled = Clipboard().Text().has_value();
    Menu = {undo, Line, cut, copy, paste, Line, all, Line};
    auto& options = SearchBarOptions();
    const auto add = [this](const wchar_t* caption, auto& option) {
        auto& item = Menu.emplace_back(caption, [&option] { option = !option; });
        item.Action->Checked = option;
    };
    add(L"Sub string search", options.SubStrings);
    add(L"Case sensitive search", options.CaseSensitive);
}
