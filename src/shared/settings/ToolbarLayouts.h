#pragma once
#include "rtl/settings/Store.h"

// An item of a toolbar, by the name of its command.
struct TToolbarItem {
    std::wstring Name;
    bool Visible = true;
    bool IsSeparator() const { return Name == L"#separator"; }
    bool operator==(const TToolbarItem&) const = default;
};
using TToolbarLayout = std::vector<TToolbarItem>;   // in the order of the toolbar

// The items of a toolbar as a stored layout wants them. Items that it doesn't know, because a later version brought
// them, are shown at the end; those that no longer exist are left out.
TToolbarLayout ArrangeToolbar(const TToolbarLayout& items, const TToolbarLayout& stored);
// No separators at the ends, and never two in a row; hidden items stand behind the shown ones.
TToolbarLayout NormalizedLayout(const TToolbarLayout&);

// The two lists between which the user moves the items of a toolbar.
class TToolbarChoice {
public:
    explicit TToolbarChoice(const TToolbarLayout& layout) { Show(layout); }
    void Show(const TToolbarLayout& layout);   // the toolbar as it is, or as the program made it

    const TToolbarLayout& Current() const { return Shown; }
    const TToolbarLayout& Available() const { return Others; }   // ends in a separator, which never runs out

    void Add(size_t available, size_t to);    // from an index of Available to one of Current
    void Remove(size_t current, size_t to);   // and back
    void Move(size_t current, size_t to);

private:
    TToolbarLayout Shown, Others;
};

// What the user made of the toolbars, by their layout names, beside what the program gives them.
class TToolbarConfigStore {
public:
    // Returns what the toolbar is to show. The stored layouts must be loaded by then; one of an older version is dropped.
    TToolbarLayout RegisterToolbar(const std::wstring& name, int version, const TToolbarLayout& items);
    TToolbarLayout SetLayout(const std::wstring& name, const TToolbarLayout& shown);   // returns what to show
    const TToolbarLayout& GetDefaultItems(const std::wstring& name) const;             // raises for an unknown toolbar

    // Each layout is a value of the section, and its version another.
    void LoadFromStore(const TStore&, const std::wstring& section);
    void SaveToStore(TStore&, const std::wstring& section) const;

private:
    struct TState {
        TToolbarLayout Default, Stored;   // Stored is empty until the user changes something
        int Version = 0;
    };
    std::map<std::wstring, TState, TNoCase> States;
};
TToolbarConfigStore& ToolbarConfigStore();
