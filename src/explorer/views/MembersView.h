#pragma once
#include "controls/DisplayCache.h"
#include "engine/DesignerInterface.h"
#include "session/SearchOptions.h"
#include "sourcemodel/model/CodeItems.h"

// Members as the source has them, for the user who moves them about: where they are declared, or implemented.
enum TRearrangeMode : uint8_t { rmOff, rmDeclarations, rmImplementations };

// What the user wants to see of the members.
struct TMemberFilter {
    TCodeItems Kinds{ckField, ckMethod, ckProperty, ckEvent, ckResClause};
    TVisibilities Visibilities = AllVisibilities;
    bool Containers = true, Types = true, UnhandledTypes = true, LocalProcs = true;
    bool Accessors = true, InRegions = true;
    bool Components = true, Controls = true, EventHandlers = true;   // of a designed class
    std::wstring Search;                                             // part of a name
    TRearrangeMode Mode = rmOff;   // otherwise all are shown, since they are moved past each other,
    TCodeItems Fixed;              // but not these, which can't be moved

    static constexpr TVisibilities AllVisibilities{scDefault,   scStrictPrivate, scPrivate,   scStrictProtected,
                                                   scProtected, scPublic,        scPublished, scAutomated};
};

// Whether the incremental search shows this name.
bool MatchesSearch(std::wstring_view name, std::wstring_view search);

// The rows of the members list, sorted and grouped as the options say. All of a type or a module ...
TDisplayCache MembersOf(TCodeItem& container, const TMemberFilter&, TDesignerInterface&);
// ... or of all types of a module, each below its type, in the order of their names.
TDisplayCache FindInModule(TModuleItem&, const TMemberFilter&);
