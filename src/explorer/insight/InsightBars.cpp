#include "explorer/insight/InsightBars.h"
#include "explorer/ExplorerForm.h"

TExplorerInsightBar::TExplorerInsightBar(TLWExplorerForm& form, TControl& dock)
    : TInsightBar(dock, Selected), Selected(form) {
    Name = L"EntityInsightBar";
    for (auto& item : Items)   // the explorer shows all that itself
        if (auto name = NameOf(item); name == L"NameBtn" || name == L"EntityType" || name == L"ProviderType")
            item.Hidden = true;
    SetItems(std::move(Items));
    Register(2, L"ExplorerEntityInsight");
}

void TExplorerInsightBar::Update() {
    Wraps = MainOptions().WrappedToolbars->Has(mtEntityInsight);
    if (Visible) return ShowSelection();
    if (static_cast<TLWExplorerForm&>(Form()).HasFocus()) EntityInsightController().Show(Selected);
}

void TExplorerInsightBar::Fit(int width) {
    FitType(width);
    TInsightBar::Fit(width);
    if (width != FittedWidth || !Wraps) KeptHeight = 0;
    FittedWidth = width;
    KeptHeight = Need().Height;
}

TNeed TExplorerInsightBar::Need() const {
    TNeed need = TInsightBar::Need();
    need.Height = std::max(need.Height, KeptHeight);
    return need;
}

void TExplorerInsightBar::Changed(TAspect aspect) {
    if (aspect == TAspect::Bounds) FitType(Bounds->Width);
    TInsightBar::Changed(aspect);
}

TEditorInsightBar::TEditorInsightBar(TControl& owner) : TInsightBar(owner, EntityInsightController().Editor()) {
    Name = L"LWQEditorEntityInsightBar";
    FieldsTakeTab = false;
    Register(0, L"EntityInsightBar");
    EntityInsightController().Add(*this);
    ShowSelection();
}

void TEditorInsightBar::Follow(const TCurrentEntityInfo& info) {
    const bool explorerMayHaveIt = !Provider().IsEditor() && MainOptions().IsEntityInsightHidden();
    if (explorerMayHaveIt && !FrontModule().EditorInterface().IsEditorFocused()) return;
    if (info.State == esUnknown) return MarkStale();
    SetProvider(EntityInsightController().Editor());
}

// The explorers have their own bars back, or give them up.
void TEditorInsightBar::OptionsChanged(TORVELOptions::TChanges changes) {
    if (!changes.Has(mcToolbars)) return;
    const bool isHidden = MainOptions().IsEntityInsightHidden();
    SetProvider(isHidden ? Provider() : EntityInsightController().Editor());
}
