#pragma once
#include "explorer/views/MembersView.h"
#include "ui/toolbars/DockConfigs.h"

enum TExplorerChange : uint8_t { ecTree, ecMembers };

// What the user has arranged in the explorer. All explorers that are open show the same.
class TExplorerFormState : public TOptionSet<TExplorerChange> {
public:
    // The tree
    OPTION(bool, ShowAncestors, true, ecTree);
    OPTION(bool, ShowInterfaceSupport, true, ecTree);
    OPTION(bool, ShowContainedRegions, false, ecTree);

    // The members
    OPTION(TCodeItems, MemberFilter, TMemberFilter().Kinds, ecMembers, Within(TMemberFilter().Kinds));
    OPTION(TVisibilities, VisibilityFilter, TMemberFilter::AllVisibilities, ecMembers);
    OPTION(bool, HideAccessors, false, ecMembers);
    OPTION(bool, HideComponents, false, ecMembers);
    OPTION(bool, HideControls, false, ecMembers);
    OPTION(bool, HideEventHandlers, false, ecMembers);
    OPTION(bool, HideRegions, false, ecMembers);
    OPTION(bool, ShowContainers, true, ecMembers);
    OPTION(bool, ShowLocalProcs, true, ecMembers);
    OPTION(bool, ShowTypes, true, ecMembers);
    OPTION(bool, ShowUnhandledTypes, true, ecMembers);

    // Sizes at 96 dpi; 0: as the window likes it
    OPTION(int, Splitter, 0);   // of the contents: their height, or their width beside the members
    OPTION(int, DocSplit, 0);   // of the pane below the members
    OPTION(bool, DocPaneClosed, false);
    OPTION(bool, WarnExcludeModule, true);

    TMemberFilter Filter(const std::wstring& search) const;
};
TExplorerFormState& ExplorerFormState();
TDockConfiguration& ExplorerDockConfiguration();   // where the toolbars above the members stand
