#include "explorer/views/MembersList.h"
#include "session/MainOptions.h"

TMembersList::TMembersList(TControl& owner) : TRowList(owner) {
    MultiSelect = true;
    EmptyText = L"members (none or all filtered)";
}

// Rows are known by their names, and several of one name by their order: signatures change while the user types.
std::vector<TMembersList::TRowKey> TMembersList::Keys() const {
    std::vector<TRowKey> keys;
    std::map<std::wstring_view, int> counts;
    for (int row = 0; row < RowCount(); row++)
        keys.emplace_back(NameOf(row), counts[NameOf(row)]++);
    return keys;
}

// What an error in the text or a filter hides for a moment is selected again when it comes back.
template <class F> void TMembersList::Replace(F show) {
    if (const auto marked = Marked(); Current() >= 0 || !marked.empty()) {
        const auto keys = Keys();
        Past.clear();
        for (int row : marked)
            Past.insert(keys[size_t(row)]);
        PastCurrent = Current() < 0 ? TRowKey() : keys[size_t(Current())];
        PastRow = marked.empty() ? Current() : marked.front();
    }
    show();
    std::vector<int> rows;
    int current = -1;
    if (!Past.empty() || !PastCurrent.first.empty()) {
        const auto keys = Keys();
        for (int row = 0; row < RowCount(); row++) {
            if (Past.contains(keys[size_t(row)])) rows.push_back(row);
            if (keys[size_t(row)] == PastCurrent) current = row;
        }
    }
    Mark(rows, current);
}

void TMembersList::SelectNone() {
    Past.clear();
    PastCurrent = {};
    Mark({}, -1);
}

void TMembersList::SelectNext() {
    const int row = std::min(PastRow, RowCount() - 1);
    if (row < 0) return;
    Mark({row}, row);
    Reveal(row);
}

void TMembersList::Show(TDisplayCache cache, TCodeItemKind containerKind) {
    Replace([&] {
        Messages.clear();
        Shown = std::move(cache);
        Container = containerKind;
        Refilled(int(Shown.Rows.size()));
    });
}

// Those of a group, and of the groups in it.
static void AddAllOf(const TMessagesItem& group, std::vector<TMessageDetails>& messages) {
    messages.insert(messages.end(), group.Messages.begin(), group.Messages.end());
    for (auto& child : group.Children)
        AddAllOf(static_cast<TMessagesItem&>(*child), messages);
}

void TMembersList::Show(TMessagesItem& messages) {
    Replace([&] {
        Shown = TDisplayCache();
        Container = ckError;
        Messages.clear();
        AddAllOf(messages, Messages);
        Refilled(int(Messages.size()));
    });
}

void TMembersList::Refilled(int rows) {
    Texts.assign(size_t(rows), {});
    Changed(TAspect::Items);
}

// What is selected

TCodeItem* TMembersList::Focused() const {
    const auto row = size_t(Current());
    return row < Shown.Rows.size() ? Shown.Rows[row].Item : nullptr;
}

const TMessageDetails* TMembersList::FocusedMessage() const {
    const auto row = size_t(Current());
    return row < Messages.size() ? &Messages[row] : nullptr;
}

std::vector<TCodeItem*> TMembersList::SelectedItems() const {
    std::vector<TCodeItem*> items;
    for (int row : Marked())
        if (size_t(row) < Shown.Rows.size()) items.push_back(Shown.Rows[size_t(row)].Item);
    return items;
}

std::vector<TMessageDetails> TMembersList::SelectedMessages() const {
    std::vector<TMessageDetails> messages;
    if (Messages.empty()) return messages;
    for (int row : Marked())
        messages.push_back(Messages[size_t(row)]);
    return messages;
}

bool TMembersList::SelectItem(const TCodeItem& item) {
    const int row = Shown.IndexOfItem(&item);
    if (row < 0) return false;
    Mark({row}, row);
    Reveal(row);
    return true;
}

void TMembersList::SelectItems(const std::vector<TCodeItem*>& items) {
    std::vector<int> rows;
    for (auto* item : items)
        if (const int row = Shown.IndexOfItem(item); row >= 0) rows.push_back(row);
    Mark(rows, rows.empty() ? -1 : rows.front());
    if (!rows.empty()) Reveal(rows.front());
}

void TMembersList::Press(TPoint p, TKey held) {
    Clicked = true;
    TRowList::Press(p, held);
    Clicked = false;
}

void TMembersList::Release(TPoint p) {   // of a row that could have been dragged
    Clicked = true;
    TRowList::Release(p);
    Clicked = false;
}

// Rows

int TMembersList::RowCount() const { return int(Texts.size()); }

const std::wstring& TMembersList::LabelOf(int row) const {
    auto& text = Texts[size_t(row)];
    if (text.empty()) text = Container == ckError ? Messages[size_t(row)].Text : Shown.Rows[size_t(row)].Text();
    return text;
}

const std::wstring& TMembersList::NameOf(int row) const {
    return Container == ckError ? LabelOf(row) : Shown.Rows[size_t(row)].Item->Name;
}

TEntry TMembersList::EntryOf(int row) const {
    if (Container == ckError) {
        static constexpr TPicture pictures[] = {TPicture::Error, TPicture::Warning, TPicture::Info};
        return {.Picture = pictures[Messages[size_t(row)].Kind]};
    }
    auto& shown = Shown.Rows[size_t(row)];
    auto& options = MainOptions();
    const auto display = *options.DetailsDisplayOptions;
    const bool inType = NameScopeKinds.Has(Container) && Container != ckNameSpace;
    const bool showsVisibility = display.Has(inType ? ddShowVisibility : ddShowProcVisibility);

    TEntry entry;
    std::vector<TPicture> pictures;
    if (display.Has(ddShowType)) pictures.push_back(shown.Picture);
    if (showsVisibility) pictures.push_back(shown.Visibility);
    if (inType && display.Has(ddShowInfo)) pictures.push_back(shown.Info);
    entry.Places = int(pictures.size());
    pictures.resize(3);
    entry.Picture = pictures[0];
    entry.More = {pictures[1], pictures[2]};

    if (options.UnfocusedSelectionColor != ButtonFaceColor)   // else it is that of other lists
        entry.Unfocused = ColorOf(options.UnfocusedSelectionColor);
    if (shown.Indented) entry.Indent = options.ShowNestingLevel ? std::max(1, shown.Level) : 1;
    if (ContainerKinds.Has(shown.Item->Kind)) entry.Back = ColorOf(options.ContainerColor);
    if (shown.Item->IsFavorite) entry.Badge = TPicture::Favorite;
    if (Mode != rmOff) {
        entry.Back = ColorOf(Mode == rmDeclarations ? options.RearrangeColor : options.RearrangeImplColor);
    } else if (shown.Item->IsFavorite) {
        entry.Back = ColorOf(options.FavoriteColor);
        entry.Unfocused = ColorOf(options.SelectedFavoriteColor);
    }
    return entry;
}
