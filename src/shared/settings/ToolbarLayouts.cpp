/*
 * Merges the items a program gives a toolbar with the layout its user stored, and brings every
 * merged result into one normal form. The store keeps a state for each toolbar name: loading fills
 * in the stored layout and version, registering adds the defaults and decides whether the stored
 * layout still counts, and a change by the user replaces it. TToolbarChoice edits two separate
 * lists, whose result reaches the store through SetLayout.
 */
#include "shared/settings/ToolbarLayouts.h"
#include <algorithm>
#include <utility>

static constexpr std::wstring_view VersionSuffix = L"#version";

static TToolbarItem Separator() { return {L"#separator"}; }

TToolbarConfigStore& ToolbarConfigStore() {
    static TToolbarConfigStore store;
    return store;
}

TToolbarLayout NormalizedLayout(const TToolbarLayout& layout) {
    TToolbarLayout shown, hidden;
    bool separate = false;
    for (auto& item : layout) {
        if (item.IsSeparator()) {
            // A separator is just noted here and written before the next visible item. So those at
            // the start, at the end and in a row vanish: "# A # # B #" becomes "A # B".
            separate = !shown.empty();
            continue;
        }
        // The flag is tested after Visible, so a hidden item doesn't use up the separator that a
        // later visible one needs.
        if (item.Visible && std::exchange(separate, false)) shown.push_back(Separator());
        (item.Visible ? shown : hidden).push_back(item);
    }
    shown.insert(shown.end(), hidden.begin(), hidden.end());
    return shown;
}

// With items A, B, D and stored B, C, hidden A, the result is B, D, hidden A: C is gone, and D is
// new and therefore shown.
TToolbarLayout ArrangeToolbar(const TToolbarLayout& items, const TToolbarLayout& stored) {
    auto left = items;
    std::erase_if(left, [](auto& item) { return item.IsSeparator(); });
    TToolbarLayout arranged;
    for (auto& item : stored) {
        // Taking the item out of what is left also drops a second stored entry of the same name,
        // which finds nothing any more.
        bool known = std::erase_if(left, [&](auto& other) { return SameText(other.Name, item.Name); });
        if (known || item.IsSeparator()) arranged.push_back(item);
    }
    for (auto& item : left)
        arranged.push_back({item.Name});
    return NormalizedLayout(arranged);
}

void TToolbarChoice::Show(const TToolbarLayout& layout) {
    Shown.clear();
    Others.clear();
    // Just the name is taken over, so an item from the hidden ones is visible once it is moved to
    // Shown.
    for (auto& item : NormalizedLayout(layout))
        (item.Visible ? Shown : Others).push_back({item.Name});
    Others.push_back(Separator());
}

// The target counts in the list without the item, which matters when both lists are the same:
// moving A in A, B, C to 1 gives B, A, C. A target that is too large means the end, while a wrong
// source index throws before anything changes.
static void MoveItem(TToolbarLayout& from, size_t at, TToolbarLayout& to, size_t where) {
    auto item = from.at(at);
    from.erase(from.begin() + ptrdiff_t(at));
    to.insert(to.begin() + ptrdiff_t(std::min(where, to.size())), item);
}

void TToolbarChoice::Add(size_t available, size_t to) {
    // Must be asked before the move, which shifts the indexes.
    bool another = Others.at(available).IsSeparator();
    MoveItem(Others, available, Shown, to);
    if (another) Others.push_back(Separator());
}

void TToolbarChoice::Remove(size_t current, size_t to) {
    // A separator is simply deleted, as Available has its own at the end. Other items are put
    // before that one at the latest, so that it stays last.
    if (Shown.at(current).IsSeparator())
        Shown.erase(Shown.begin() + ptrdiff_t(current));
    else
        MoveItem(Shown, current, Others, std::min(to, Others.size() - 1));
}

void TToolbarChoice::Move(size_t current, size_t to) { MoveItem(Shown, current, Shown, to); }

TToolbarLayout TToolbarConfigStore::RegisterToolbar(const std::wstring& name, int version,
                                                    const TToolbarLayout& items) {
    auto& state = States[name];
    state.Default = items;
    // A layout loaded without a version has 0, so any positive version drops it.
    if (version > state.Version) state.Stored.clear();
    state.Version = version;
    return state.Stored.empty() ? items : ArrangeToolbar(items, state.Stored);
}

TToolbarLayout TToolbarConfigStore::SetLayout(const std::wstring& name, const TToolbarLayout& shown) {
    auto& state = States[name];
    state.Stored = shown;
    for (auto& item : state.Default)   // what the user doesn't want is remembered as hidden, or it would count as new
        if (!item.IsSeparator() &&
            std::none_of(shown.begin(), shown.end(), [&](auto& s) { return SameText(s.Name, item.Name); }))
            state.Stored.push_back({item.Name, false});
    state.Stored = NormalizedLayout(state.Stored);
    return state.Stored;
}

// The reference stays valid until the toolbar is registered again or the layouts are loaded. A
// toolbar known just from the stored settings has no defaults yet and raises too.
const TToolbarLayout& TToolbarConfigStore::GetDefaultItems(const std::wstring& name) const {
    auto state = States.find(name);
    if (state == States.end() || state->second.Default.empty()) throw EError(L"No default configuration available");
    return state->second.Default;
}

static std::wstring CommaText(const TToolbarLayout& layout) {
    TLines lines;
    for (auto& item : layout)
        lines.push_back(item.Name + (item.Visible ? L"=1" : L"=0"));
    return JoinDelimited(lines);
}

// The counterpart of CommaText. An entry without a mark counts as visible.
static TToolbarLayout LayoutOf(std::wstring_view commaText) {
    TToolbarLayout layout;
    for (auto& line : SplitDelimited(commaText))
        layout.push_back({line.substr(0, line.find(L'=')), !line.ends_with(L"=0")});
    return layout;
}

void TToolbarConfigStore::LoadFromStore(const TStore& store, const std::wstring& section) {
    // This forgets the defaults as well, so toolbars are registered after loading.
    States.clear();
    for (auto& ident : store.ReadSection(section)) {
        if (ident.empty()) continue;
        // "Main#version" has 12 characters and the suffix 8, so the name ends at 4. For an ident
        // shorter than the suffix this is 0, and the whole of it is compared. Layout and version
        // may come in either order, as each creates the state if needed.
        size_t nameEnd = ident.size() - std::min(ident.size(), VersionSuffix.size());
        if (SameText(std::wstring_view(ident).substr(nameEnd), VersionSuffix))
            States[ident.substr(0, nameEnd)].Version = store.ReadInteger(section, ident, 0);
        else
            States[ident].Stored = LayoutOf(store.ReadString(section, ident));
    }
}

void TToolbarConfigStore::SaveToStore(TStore& store, const std::wstring& section) const {
    for (auto& [name, state] : States) {
        // A toolbar that the user left alone has nothing to store.
        if (state.Stored.empty()) continue;
        store.WriteString(section, name, CommaText(state.Stored));
        store.WriteString(section, std::wstring(name).append(VersionSuffix), std::to_wstring(state.Version));
    }
}
