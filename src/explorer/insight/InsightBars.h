#pragma once
#include "explorer/insight/InsightBar.h"
#include "session/EntityTracker.h"

// The bar of an explorer, on the members that are selected there.
class TExplorerInsightBar : public TInsightBar {
public:
    TExplorerInsightBar(TLWExplorerForm&, TControl& dock);
    ~TExplorerInsightBar() { EntityInsightController().Forget(Selected); }
    void Update() override;
    void Fit(int width) override;
    TNeed Need() const override;
    void Changed(TAspect) override;

private:
    const TExplorerInsightProvider Selected;
    // A row that one member has needed stays for the others, or the list below would jump under the mouse with each click.
    int FittedWidth = 0, KeptHeight = 0;
};

// The bar above the host's editor, on the entity at the caret.
class TEditorInsightBar : public TInsightBar {
public:
    explicit TEditorInsightBar(TControl& owner);
    ~TEditorInsightBar() { EntityInsightController().Remove(*this); }

private:
    void Follow(const TCurrentEntityInfo&);
    void OptionsChanged(TORVELOptions::TChanges);

    TSubject<const TCurrentEntityInfo&>::TObserver ChangeObserver{CurrentEntityTracker().OnEntityChanged,
                                                                  [this](auto& info) { Follow(info); }};
    // The explorer has had this bar; now the user is back.
    TSubject<const TCurrentEntityInfo&>::TObserver ReturnObserver{
        CurrentEntityTracker().OnEntityEvaluated, [this](auto& info) {
            if (!Provider().IsEditor() && FrontModule().EditorInterface().IsEditorFocused()) Follow(info);
        }};
    TORVELOptionsObserver OptionsObserver{MainOptions(), [this](auto changes) { OptionsChanged(changes); }};
};
