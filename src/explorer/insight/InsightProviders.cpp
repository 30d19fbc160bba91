#include "explorer/insight/InsightProviders.h"
#include "explorer/ExplorerForm.h"
#include "explorer/insight/InsightBar.h"

static constexpr TCodeItems ModuleItems = DelegateKinds + ClassKinds + TCodeItems{ckProcedure};

static TItemList ChildrenOf(const TCodeItem& container) {
    TItemList items;
    container.CollectChildren(items, ClassKinds.Has(container.Kind) ? TCodeItems(ckMethod) : ModuleItems);
    return items;
}

// The caret

static TEntityAt AtCaret() {
    auto& at = CurrentEntityTracker().Current();
    if (at.State != esFound || !FrontModule().HasCurrentModule()) return {};
    return FindEntityAt(FrontModule().GetModuleItem(), at.Cursor.Line, at.Cursor.Column);
}

void TEditorInsightProvider::Prepare() const {
    FrontModule().EnsureModuleCurrent();
    CurrentEntityTracker().Update();
}

TItemList TEditorInsightProvider::Selection() const {
    auto* entity = AtCaret().Entity;
    return entity && EntityKinds.Has(entity->Kind) ? TItemList{entity} : TItemList();
}

TItemList TEditorInsightProvider::NavigationItems() const {
    auto* container = AtCaret().Container;
    return ChildrenOf(container && ClassKinds.Has(container->Kind) ? *container : FrontModule().GetModuleItem());
}

// An explorer

void TExplorerInsightProvider::Prepare() const { Form.EnsureCurrent(); }

TItemList TExplorerInsightProvider::Selection() const {
    const auto at = Form.Selection();
    auto items = at.Members;
    const auto focused = std::ranges::find(items, at.Member);
    if (focused != items.end()) std::rotate(items.begin(), focused, focused + 1);
    std::erase_if(items, [](auto* item) { return !EntityKinds.Has(item->Kind); });
    return items;
}

TItemList TExplorerInsightProvider::NavigationItems() const {
    auto* container = Form.Selection().Item;
    return container ? ChildrenOf(*container) : TItemList();
}

// The bars above the editors

void TEntityInsightController::Show(const IEntityInsightProvider& provider) {
    for (auto* bar : Bars) {
        bar->SetProvider(provider);
        if (FrontModule().IsModuleOutOfDate()) bar->MarkStale();
    }
}

void TEntityInsightController::Forget(const IEntityInsightProvider& provider) {
    for (auto* bar : Bars)
        if (&bar->Provider() == &provider) bar->SetProvider(AtCaret);
}

bool TEntityInsightController::HasFocus() const {
    return std::ranges::any_of(Bars, [](auto* bar) { return bar->Form().HasFocus; });
}

TEntityInsightController& EntityInsightController() {
    static TEntityInsightController controller;
    return controller;
}
