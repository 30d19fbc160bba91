#include "controls/FilterBars.h"
#include "controls/KindPictures.h"
#include "rtl/text/Format.h"
#include "sourcemodel/languages/KindCaptions.h"
#include "sourcemodel/languages/Languages.h"
#include "sourcemodel/model/CodeItem.h"

static constexpr TCodeItemKind KindOrder[] = {ckClass,     ckInterface,    ckRecord,          ckObject, ckDispInterface,
                                              ckHelper,    ckRecordHelper, ckNameSpace,       ckEnum,   ckUnhandledType,
                                              ckProcedure, ckDelegate,     ckFunctionPointer, ckField,  ckMethod,
                                              ckProperty,  ckEvent,        ckResClause};

static std::vector<TFilterBar::TFilter> KindFilters() {
    std::vector<TFilterBar::TFilter> filters;
    for (auto kind : KindOrder) {
        std::wstring caption(KindsCaption(kind, lanPascal));
        filters.push_back({KindPicture(kind), L"@" + caption + L"|Show " + caption, kind == ckField});
    }
    return filters;
}

TCodeItemFilter::TCodeItemFilter(TControl& owner, TCodeItems visible)
    : TFilterBar(owner, KindFilters(), L"@Show all entities|Show all entities or Ctrl+Click to invert filter") {
    SetVisibleKinds(visible);
    SetEnabledKinds(ClassKinds + MemberKinds);
}

TCodeItems TCodeItemFilter::Kinds() const {
    TCodeItems kinds;
    for (size_t i = 0; i < std::size(KindOrder); i++)
        if (Filter(i).Checked && Filter(i).Visible) kinds = kinds + KindOrder[i];
    return kinds;
}

void TCodeItemFilter::SetKinds(TCodeItems kinds) {
    for (size_t i = 0; i < std::size(KindOrder); i++)
        Filter(i).Checked = kinds.Has(KindOrder[i]);
    Update();
}

void TCodeItemFilter::SetVisibleKinds(TCodeItems kinds) {
    for (size_t i = 0; i < std::size(KindOrder); i++)
        Filter(i).Visible = kinds.Has(KindOrder[i]);
    Refill();
}

void TCodeItemFilter::SetEnabledKinds(TCodeItems kinds) {
    for (size_t i = 0; i < std::size(KindOrder); i++)
        Filter(i).Enabled = kinds.Has(KindOrder[i]);
    Update();
}

static constexpr TVisibilities Hidden{scProtected, scPublished};
static constexpr int ScopeCount = scAutomated + 1;

TVisibilities WithLinkedScopes(TVisibilities scopes) {
    return scopes * TVisibilities{scPrivate, scStrictProtected} ? scopes + Hidden : scopes - Hidden;
}

bool ShowsVisibilityOf(const TCodeItem& item, TVisibilities filter) {
    const bool isPublished = item.Visibility == scPublished && item.GetLanguage().IsDelphi();
    return filter.Has(isPublished ? scPublic : item.Visibility);
}

static std::vector<TFilterBar::TFilter> ScopeFilters(bool reversed) {
    std::vector<TFilterBar::TFilter> filters;
    for (int i = 0; i < ScopeCount; i++) {
        auto scope = TVisibility(reversed ? scAutomated - i : i);
        std::wstring name(Chrome().VisibilityToText(scope)), show = L"Show " + name + L" visibility";
        filters.push_back(
            {VisibilityPicture(scope), L"@" + show + L"|" + show + L" or Ctrl+Shift+Click to show all visibilities"});
    }
    return filters;
}

TScopeFilter::TScopeFilter(TControl& owner, bool reversed)
    : TFilterBar(owner, ScopeFilters(reversed),
                 L"@Show all visibilities|Show all visibilities or Ctrl+Click to invert filter"),
      Reversed(reversed) {
    SetVisibleScopes(Chrome().GetVisibilities());
    SetEnabledScopes(Chrome().GetVisibilities());
}

TAction& TScopeFilter::Button(TVisibility scope) { return Filter(size_t(Reversed ? scAutomated - scope : scope)); }

TVisibilities TScopeFilter::Scopes() const {
    TVisibilities scopes;
    for (int i = 0; i < ScopeCount; i++) {
        auto& button = const_cast<TScopeFilter*>(this)->Button(TVisibility(i));
        scopes.Set(TVisibility(i), button.Checked || !button.Visible);
    }
    return WithLinkedScopes(scopes);
}

void TScopeFilter::SetScopes(TVisibilities scopes) {
    for (int i = 0; i < ScopeCount; i++)
        Button(TVisibility(i)).Checked = scopes.Has(TVisibility(i));
    Update();
}

void TScopeFilter::SetVisibleScopes(TVisibilities scopes) {
    for (int i = 0; i < ScopeCount; i++)
        Button(TVisibility(i)).Visible = (scopes - Hidden).Has(TVisibility(i));
    Refill();
}

void TScopeFilter::SetEnabledScopes(TVisibilities scopes) {
    for (int i = 0; i < ScopeCount; i++)
        Button(TVisibility(i)).Enabled = scopes.Has(TVisibility(i));
    Update();
}
