#include "session/favorites/FavoriteMarks.h"
#include "session/favorites/Favorites.h"

void TFavoriteMarks::Follow(TModuleEvent event) {
    auto& link = FrontModule();
    auto module = ModuleCache().FindByFileName(link.GetFileName());
    if (!module) return;
    if (event == meRefreshed || event == meEditEnded || event == meFavoritesChanging)
        FavoritesStore().ApplyToModule(module->FileName, link.GetModuleItem(), IsWhole(*module));
    if (event == meFavoritesChanged)
        FavoritesStore().UpdateModule(module->FileName, link.GetModuleItem(), IsWhole(*module));
}

static void ShowMarks() {
    FrontModule().Notify(meFavoritesChanging);
    FrontModule().Notify(meFavoritesChanged);
}

void EraseModuleFavorites() {
    FavoritesStore().EraseModule(FrontModule().GetFileName());
    ShowMarks();
}

void EraseAllFavorites() {
    FavoritesStore().Clear();
    ShowMarks();
}
