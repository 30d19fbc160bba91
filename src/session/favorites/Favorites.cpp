#include "session/favorites/Favorites.h"

void TLWQFavoritesStore::ApplyToModule(const std::wstring& fileName, TModuleItem& root, bool isWhole) {
    ForEntities(root, [](auto& item) { item.IsFavorite = false; });
    auto module = All.find(fileName);
    if (module == All.end()) return;
    module->second.LastUsed = Clock().Now();
    std::erase_if(module->second.Items, [&](auto& favorite) {
        auto* item = favorite.Locate(root);
        if (item) item->IsFavorite = true;
        return !item && isWhole;
    });
}

void TLWQFavoritesStore::UpdateModule(const std::wstring& fileName, TModuleItem& root, bool isWhole) {
    auto& module = All[fileName];
    Changed.insert(fileName);
    module.LastUsed = Clock().Now();
    std::erase_if(module.Items, [&](auto& favorite) { return isWhole || favorite.Locate(root); });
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
