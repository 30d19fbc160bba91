#include "explorer/views/SearchField.h"
#include "session/SearchOptions.h"
#include "shared/settings/InputHistories.h"

TSearchField::TSearchField(TControl& owner) : TEdit(owner, L"") {
    Cue = L"Search...";
    Completions = &History;
    OnMenu = [this] { FillMenu(); };
}

// What a completion has added goes again, unless the user has agreed to it.
void TSearchField::Remember() {
    if (Typed() != *Text) {
        Text = Typed();
        Selection = {int(Text->size()), int(Text->size())};
    }
    AddHistoryEntry(Text, History, 30);
}

// Who moves the caret agrees to what was added, and searches something else now.
void TSearchField::Changed(TAspect aspect) {
    const auto former = std::exchange(Searched, Typed());
    TEdit::Changed(aspect);
    if (aspect == TAspect::Selection && !IsTyping() && Searched != former) Happened(OnChange);
}

// That of every edit, and how names are compared.
void TSearchField::FillMenu() {
    Remember();   // as before any command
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
