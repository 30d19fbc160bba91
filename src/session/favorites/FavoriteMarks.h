#pragma once
#include "session/TopModuleTracker.h"

// Keeps the user's favourites marked in the front module's model. Whoever shows them hears the link's meRefreshed and
// meFavoritesChanged after this.
class TFavoriteMarks {
private:
    static void Follow(TModuleEvent);
    TLWQModuleLink::TObserver Observer{FrontModule(), Follow};
};

void EraseModuleFavorites();   // of the front module
void EraseAllFavorites();
