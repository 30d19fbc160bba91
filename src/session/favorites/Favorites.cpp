#include "session/favorites/Favorites.h"

// One that a whole module doesn't have may come back, by Undo or Paste. Until then no other entity is taken for it.
static TCodeItem* LocateIn(TModuleItem& root, TLWQCodeItemBookMark& favorite, bool isWhole) {
    auto* item = favorite.Locate(root);
    if (!item && isWhole) favorite.Line = TLWQFavoritesStore::Missing;
    return item;
}

void TLWQFavoritesStore::ApplyToModule(const std::wstring& fileName, TModuleItem& root, bool isWhole) {
    ForEntities(root, [](auto& item) { item.IsFavorite = false; });
    auto module = All.find(fileName);
    if (module == All.end()) return;
    module->second.LastUsed = Clock().Now();
    for (auto& favorite : module->second.Items) {
        const auto name = favorite.Name;
        const int line = favorite.Line;
        if (auto* item = LocateIn(root, favorite, isWhole)) item->IsFavorite = true;
        if (favorite.Name != name || favorite.Line != line) Changed.insert(fileName);   // or the next run won't find it
    }
}

void TLWQFavoritesStore::UpdateModule(const std::wstring& fileName, TModuleItem& root, bool isWhole) {
    auto& module = All[fileName];
    Changed.insert(fileName);
    module.LastUsed = Clock().Now();
    std::erase_if(module.Items, [&](auto& favorite) { return LocateIn(root, favorite, isWhole); });
    ForEntities(root, [&](auto& item) {
        if (item.IsFavorite) module.Items.emplace_back().Capture(&item);
    });
}

void TLWQFavoritesStore::EraseModule(const std::wstring& fileName) {
    All.erase(fileName);
    Changed.insert(fileName);
}

void TLWQFavoritesStore::Clear() {
    for (auto& [fileName, module] : All)
        Changed.insert(fileName);
    All.clear();
}
