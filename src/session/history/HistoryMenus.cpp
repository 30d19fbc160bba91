/*
 * Builds the history menus from the manager's entries and runs what is chosen. MenuOf does the
 * work for both menus: it validates if the options say so, then lists the entries that pass a
 * filter, newest first. The same filter later decides what the clear command removes.
 */
#include "controls/KindPictures.h"
#include "rtl/text/Format.h"
#include "session/history/HistoryManager.h"
#include "session/history/HistoryOptions.h"
#include "session/TopModuleTracker.h"
#include "shared/files/FileUtil.h"

static std::wstring CaptionOf(const TLWQHistoryItem& entry, size_t number) {
    auto caption = entry.GetDisplayText();
    if (!SameText(entry.FileName, FrontModule().GetFileName()))
        caption = Format(L"%s  (%s)", caption, ExtractFileName(entry.FileName));
    if (entry.LineOffset > 0) caption += Format(L" [+%d]", entry.LineOffset);
    caption = Literal(caption);
    // The first ten entries get the digits, the eleventh (number 10) gets A. From number 36 on
    // there is no key left.
    static constexpr std::wstring_view keys = L"0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ";
    return number < keys.size() ? Format(L"&%s %s", keys.substr(number, 1), caption) : caption;
}

TMenu TLWQHistoryManager::MenuOf(const TFilter& isShown, const wchar_t* clearText) {
    if (HistoryOptions().AutoValidate) Validate();
    TMenu menu;
    // The limit applies to entries shown, not to those looked at, so filtered ones take no room.
    for (size_t i = Entries.size(); i-- > 0 && menu.size() < size_t(HistoryOptions().DropDownCount);) {
        auto& entry = Entries[i];
        if (!isShown(entry)) continue;
        // The entry is copied into the action, because indexes and references into Entries don't
        // survive an Add.
        menu.emplace_back(CaptionOf(entry, menu.size()), [entry] { NavigationHistory().NavigateTo(entry); });
        menu.back().Action->Picture = KindPicture(entry.Kind);
    }
    if (menu.empty()) {
        menu.emplace_back(L"no history available yet", [] {}).Action->Enabled = false;
        return menu;
    }
    menu.push_back(Line);
    // Clears by the filter, so entries that did not fit into the menu go as well.
    menu.emplace_back(clearText, [isShown] { std::erase_if(NavigationHistory().Entries, isShown); });
    if (!HistoryOptions().AutoValidate) menu.emplace_back(L"Validate history", [] { NavigationHistory().Validate(); });
    return menu;
}

TMenu TLWQHistoryManager::HistoryMenu() {
    return MenuOf([](auto&) { return true; }, L"Clear history");
}

TMenu TLWQHistoryManager::ClassHistoryMenu(const TCodeItem* container) {
    if (!container) return MenuOf([](auto&) { return false; }, L"");
    // Path and file name are fixed when the menu is built, but the language is held by reference
    // and must outlive it. Only direct members match: those of a nested type have a longer path.
    auto isMember = [path = TLWQCodeItemBookMark::PathOf(*container), fileName = FrontModule().GetFileName(),
                     &language = container->GetLanguage()](const TLWQHistoryItem& entry) {
        return language.SameIdentifier(entry.Container, path) && SameText(entry.FileName, fileName);
    };
    return MenuOf(isMember, L"Clear class history");
}

void TLWQHistoryManager::PopupHistory(std::optional<TScreenPoint> at) {
    const auto menu = HistoryMenu();
    std::optional<TPoint> place;
    if (at) place = TPoint{at->X, at->Y};
    if (auto* chosen = Desktop->PopupOnScreen(place, menu)) chosen->Execute();
}
