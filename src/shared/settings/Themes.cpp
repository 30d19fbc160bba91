/*
 * Looks themes up in a fixed table by either of their two names, and keeps a pointer to the
 * current entry that is shared by all callers. A text that matches no entry comes back as it was
 * given, so an unlisted name still gives the caller something to show or store. Choosing a theme
 * moves the pointer first and then notifies the subject.
 */
#include "shared/settings/Themes.h"

static const struct {
    std::wstring_view Name, DisplayName;
} Themes[] = {{L"OfficeXP", L"Office XP"}, {L"Whidbey", L"Whidbey"}};

static const auto* Current = &Themes[1];

std::wstring ThemeDisplayName(std::wstring_view name) {
    for (auto& theme : Themes)
        if (SameText(theme.Name, name)) return std::wstring(theme.DisplayName);
    return std::wstring(name);
}

std::wstring ThemeInternalName(std::wstring_view displayName) {
    for (auto& theme : Themes)
        if (SameText(theme.DisplayName, displayName)) return std::wstring(theme.Name);
    return std::wstring(displayName);
}

std::wstring DefaultThemeDisplayName() { return ThemeDisplayName(L"Whidbey"); }

// The names come in table order, so a new entry must stand where it keeps them sorted.
TLines GetThemeDisplayNames() {
    TLines names;
    for (auto& theme : Themes)
        names.emplace_back(theme.DisplayName);
    return names;
}

std::wstring CurrentThemeDisplayName() { return std::wstring(Current->DisplayName); }

void SetThemeByDisplayName(std::wstring_view displayName) {
    for (auto& theme : Themes) {
        // Choosing the current theme again notifies nobody.
        if (&theme == Current || !SameText(theme.DisplayName, displayName)) continue;
        Current = &theme;
        ThemeChange().Notify();
    }
}

TSubject<>& ThemeChange() {
    static TSubject<> subject;
    return subject;
}
