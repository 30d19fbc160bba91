#pragma once
#include "rtl/settings/Options.h"
#include "sourcemodel/services/SortingOpts.h"
#include "ui/Desktop.h"

enum TSearchBarSource : uint8_t { sbsContents, sbsDetails, sbsEditor };
enum TContentsDisplayMode : uint8_t { dmCode, dmSorted, dmHierarchy };
enum TContentsDisplayOption : uint8_t {
    cdShowModuleName,
    cdShowLocation,
    cdDefaultFont,
    cdShowType,
    cdQualifyNestedClasses
};
enum TDetailsDisplayOption : uint8_t { ddShowType, ddShowVisibility, ddShowInfo, ddShowProcVisibility, ddShowParams };
enum TDesignerRestriction : uint8_t {
    drDeleteMethod,
    drEditMethod,
    drSelectComponent,
    drDeleteComponent,
    drSelectClass
};
enum TLWQToolbar : uint8_t { mtContentsTools, mtMemberTools, mtMemberFilters, mtEntityInsight, mtDocTools };
using TLWQToolbars = TSet<TLWQToolbar>;

enum TOrvelOptChange : uint8_t {
    mcContDispMode,
    mcContDispOpts,
    mcRebuildContents,
    mcToolbars,
    mcDocPane,
    mcDetSorting,
    mcDetDispOpts,
    mcMemberFilter,
    mcDesignerRestrictions,
    mcRefreshGUI,
    mcLayout,
    mcFont,
    mcImageStyle,
    mcSynchronization
};

// Colours as settings keep them: red in the lowest byte, or the number of one that the user has chosen for the desktop.
using TStoredColor = int;
constexpr TStoredColor StoredRgb(int red, int green, int blue) { return red | green << 8 | blue << 16; }
constexpr TStoredColor ButtonFaceColor = int(0xFF00000F), WindowColor = int(0xFF000005);
TColor ColorOf(TStoredColor);

// The first of those that the product likes and the system has.
std::wstring DefaultFontName();

// How the explorer shows things, keeps up with the editor and moves the caret.
class TORVELOptions : public TOptionSet<TOrvelOptChange> {
public:
    TORVELOptions();

    // Contents and members
    OPTION(TContentsDisplayMode, ContentsDisplayMode, dmHierarchy, mcContDispMode);
    OPTION(TSet<TContentsDisplayOption>, ClassesDisplayOptions, {cdDefaultFont, cdShowType, cdQualifyNestedClasses},
           mcContDispOpts, With(cdShowType));
    OPTION(TCodeItems, ModuleSubItems, {ckModuleSection, ckUses}, mcContDispMode,
           Within(TCodeItems{ckModuleSection, ckUses}));
    OPTION(TSet<TDetailsDisplayOption>, DetailsDisplayOptions,
           {ddShowType, ddShowVisibility, ddShowInfo, ddShowProcVisibility, ddShowParams}, mcDetDispOpts);
    OPTION(TMemberOrder, DetailsSortMode, moKindVisibility, mcDetSorting);
    OPTION(TDetailsSortOptions, MemberSortOptions, {dsoGroupAccess, dsoGroupCSFields, dsoGroupDispatchMethods},
           mcDetSorting, AccessOnce);
    OPTION(bool, ExclusiveAccessFilter, false, mcDetSorting);
    OPTION(bool, FavoritesToTop, true, mcDetSorting);
    OPTION(bool, ShowNestingLevel, true, mcDetSorting);
    OPTION(bool, SplitControls, true, mcMemberFilter);
    OPTION(bool, SplitEventHandlers, true, mcMemberFilter);
    OPTION(bool, SplitOnCreateHandler, true, mcMemberFilter);   // stored, and read by nothing
    OPTION(bool, SelectDefaultClass, false);
    bool QualifyNestedClasses() const { return ClassesDisplayOptions->Has(cdQualifyNestedClasses); }

    // Looks
    enum : int { elContentsAbove, elContentsBeside };
    OPTION(int, Layout, elContentsAbove, mcLayout);   // where they stand, seen from the members; kept as the number
    OPTION(bool, DefaultFont, true, mcFont);
    OPTION(std::wstring, FontName, DefaultFontName(), mcFont);
    OPTION(int, FontSize, 10, mcFont);
    OPTION(bool, UseVSImages, true, mcImageStyle);
    OPTION(TStoredColor, ContainerColor, StoredRgb(235, 235, 250), mcDetDispOpts);
    OPTION(TStoredColor, FavoriteColor, StoredRgb(255, 255, 170), mcDetDispOpts);
    OPTION(TStoredColor, SelectedFavoriteColor, StoredRgb(224, 224, 96), mcDetDispOpts);
    OPTION(TStoredColor, RearrangeColor, StoredRgb(166, 202, 240), mcDetDispOpts);
    OPTION(TStoredColor, RearrangeImplColor, StoredRgb(247, 247, 174), mcDetDispOpts);
    OPTION(TStoredColor, UnfocusedSelectionColor, ButtonFaceColor, mcDetDispOpts);

    // Toolbars
    OPTION(TLWQToolbars, HiddenToolbars, {}, mcToolbars);
    OPTION(TLWQToolbars, WrappedToolbars, {mtContentsTools, mtMemberFilters, mtEntityInsight}, mcToolbars);
    void ShowToolbar(TLWQToolbar toolbar) { HiddenToolbars = *HiddenToolbars - toolbar; }
    void HideToolbar(TLWQToolbar toolbar) { HiddenToolbars = *HiddenToolbars + toolbar; }
    bool IsEntityInsightHidden() const { return HiddenToolbars->Has(mtEntityInsight); }

    // Keeping up with the editor, in milliseconds
    OPTION(bool, AutoSyncExplorer, true, mcSynchronization);
    OPTION(int, GeneralSyncDelay, 200, mcSynchronization, Between(10, 10000));
    OPTION(int, ModifiedSyncDelay, 2500, mcSynchronization, Between(10, 10000));
    OPTION(int, EntityTrackInterval, 200, mcSynchronization, Between(10, 2000));
    OPTION(bool, ScrollToDoc, true);
    OPTION(bool, EscapeFocussesEditor, false);

    // Stored for the user, and read by nothing
    OPTION(bool, LoadEditorFiles, true);
    OPTION(bool, LoadProjectFiles, false);
    OPTION(int, ProjectOpenDelay, 0);
    OPTION(bool, UsePackageInfo, true);

    // Searching
    OPTION(TSet<TSearchBarSource>, AutoClearSearchBar, {sbsContents, sbsEditor});
    OPTION(bool, AutoModuleSearch, true);

    // Commands: the numbers of the bookmarks that they drop, and the rest
    OPTION(int, AddMethodBookmark, 9);
    OPTION(int, ExtractMethodBookmark, 8);
    OPTION(int, OriginalPositionBookmark, 7);   // stored, and read by nothing
    OPTION(int, ResultPositionBookmark, 9);
    OPTION(int, SurroundMRUSize, 3, Between(0, 9));
    OPTION(TSet<TDesignerRestriction>, DesignerRestrictions, {drSelectComponent, drDeleteComponent, drSelectClass},
           mcDesignerRestrictions);

    std::vector<TPublished> Published() override;   // and what others keep

private:
    static TDetailsSortOptions AccessOnce(TDetailsSortOptions value) {   // what is grouped cannot come last as well
        return value.Has(dsoGroupAccess) ? value - dsoAccessLast : value;
    }
    TObserver ParamsShown;
};
TORVELOptions& MainOptions();
TFont UserFont();   // of tool windows
using TORVELOptionsObserver = TORVELOptions::TObserver;
