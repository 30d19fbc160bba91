#pragma once
#include "session/MainOptions.h"

enum TWindowAnchorPos : uint8_t { wapTopLeft, wapTopRight, wapBottomLeft, wapBottomRight };
enum TSearchFeedbackStyle : uint8_t { sfsContext, sfsHint, sfsNone };

enum TSearchChange : uint8_t { scMatching };   // other names match now

// Stepping through the occurrences of an identifier.
class TIdentifierSearchOptions : public TOptionSet<TSearchChange> {
public:
    OPTION(bool, CaseSensitive, false, scMatching);   // in every language
    OPTION(bool, PlainText, true, scMatching);        // comments and strings are searched too
    OPTION(int, InitialBookmark, 7);   // dropped where the search for another identifier begins; below 0: none

    // What tells of the matches
    OPTION(TSearchFeedbackStyle, FeedbackStyle, sfsContext);
    OPTION(TWindowAnchorPos, FeedbackAnchor, wapTopLeft);   // the corner that stays when the window grows
    OPTION(int, FeedbackOpacity, 225, Between(0, 255));
    OPTION(int, ContextSize, 2, Between(0, 5));   // matches shown on either side of the current one
    OPTION(bool, AutoPositionWindow, true);       // at the caret
    OPTION(int, AutoHideTime, 5000, Between(500, 100000));
    OPTION(TStoredColor, HintEOFColor, StoredRgb(255, 160, 0));   // both when there is no further match
    OPTION(TStoredColor, WindowEOFColor, StoredRgb(204, 0, 0));
    OPTION(bool, SpeakerBeep, false);
};
TIdentifierSearchOptions& IdentifierSearchOptions();

// The incremental search for names.
class TSearchBarOptions : public TOptionSet<TSearchChange> {
public:
    OPTION(bool, CaseSensitive, false, scMatching);
    OPTION(bool, SubStrings, true, scMatching);   // else a name has to begin with the text
};
TSearchBarOptions& SearchBarOptions();
