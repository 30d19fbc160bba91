#pragma once
#include "indexer/occurrences/WordComparer.h"
#include "session/MainOptions.h"

enum TTabPosition : uint8_t { tpTop, tpBottom, tpLeft, tpRight };
enum TToolbarShrinkMode : uint8_t { tbsmNone, tbsmWrap, tbsmChevron };

// How the indexer's window looks and searches.
struct TIndexerSettings : TPersistent {
    TIdentifierMatchMode MatchMode = iimExact;
    bool AutoExpand = false;   // a file opens when it is selected
    bool AutoHideStatusBar = true;
    TTabPosition TabPosition = tpTop;
    TToolbarShrinkMode ToolbarShrinkMode = tbsmChevron;
    int SearchWidth = 129;

    // The results
    int LineSpace = 2;
    TStoredColor FileColor = StoredRgb(245, 248, 250), MatchLineColor = WindowColor;
    TStoredColor MatchHighlightColor = StoredRgb(255, 239, 213), MatchHighlightPenColor = StoredRgb(255, 215, 0);
    TStoredColor SelMatchHighlightColor = StoredRgb(0, 0, 139);   // in the selected line, where the keys go

    std::vector<TPublished> Published() override {
        using T = TIndexerSettings;
        return Publish<&T::AutoExpand, &T::AutoHideStatusBar, &T::FileColor, &T::LineSpace, &T::MatchHighlightColor,
                       &T::MatchHighlightPenColor, &T::MatchLineColor, &T::MatchMode, &T::SearchWidth,
                       &T::SelMatchHighlightColor, &T::TabPosition, &T::ToolbarShrinkMode>(this);
    }
};
