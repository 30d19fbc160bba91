#pragma once
#include "shared/EngineDefs.h"
#include "ui/toolbars/FilterBar.h"

class TCodeItem;

// A button for each kind of entity: which ones the user wants to see.
class TCodeItemFilter : public TFilterBar {
public:
    explicit TCodeItemFilter(TControl& owner, TCodeItems visible = MemberKinds + ClassKinds);
    TCodeItems Kinds() const;   // without those that have no button now
    void SetKinds(TCodeItems);
    void SetVisibleKinds(TCodeItems);
    void SetEnabledKinds(TCodeItems);
    static constexpr TCodeItems MemberKinds{ckField, ckMethod, ckProperty, ckEvent, ckResClause};
};

TVisibilities WithLinkedScopes(TVisibilities);   // with those that have no button of their own
// Whether a filter shows a member. Delphi's published ones are seen with the public ones.
bool ShowsVisibilityOf(const TCodeItem&, TVisibilities filter);

// A button for each visibility. Protected and published members have none: they are seen with the private ones.
class TScopeFilter : public TFilterBar {
public:
    explicit TScopeFilter(TControl& owner, bool reversed = false);
    TVisibilities Scopes() const;   // with those that have no button now
    void SetScopes(TVisibilities);
    void SetVisibleScopes(TVisibilities);
    void SetEnabledScopes(TVisibilities);

private:
    TAction& Button(TVisibility);
    const bool Reversed;
};
