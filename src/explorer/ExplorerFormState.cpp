#include "explorer/ExplorerFormState.h"

TExplorerFormState& ExplorerFormState() {
    static TExplorerFormState state;
    return state;
}

TDockConfiguration& ExplorerDockConfiguration() {
    static TDockConfiguration configuration;
    return configuration;
}

TMemberFilter TExplorerFormState::Filter(const std::wstring& search) const {
    return {.Kinds = MemberFilter,
            .Visibilities = VisibilityFilter,
            .Containers = ShowContainers,
            .Types = ShowTypes,
            .UnhandledTypes = ShowUnhandledTypes,
            .LocalProcs = ShowLocalProcs,
            .Accessors = !HideAccessors,
            .InRegions = !HideRegions,
            .Components = !HideComponents,
            .Controls = !HideControls,
            .EventHandlers = !HideEventHandlers,
            .Search = search};
}
