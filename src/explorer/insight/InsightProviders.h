#pragma once
#include "engine/EditData.h"

class TInsightBar;
class TLWExplorerForm;

// Whose entities an insight bar shows. They are gone with the next parse, so they are asked for each time.
class IEntityInsightProvider {
public:
    virtual ~IEntityInsightProvider() = default;
    virtual void Prepare() const = 0;                // the user is about to change them: they have to be current
    virtual TItemList Selection() const = 0;         // the first one gives the values
    virtual TItemList NavigationItems() const = 0;   // that the field for the name offers
    virtual bool IsEditor() const { return false; }
};

// The entity at the caret.
class TEditorInsightProvider : public IEntityInsightProvider {
public:
    void Prepare() const override;
    TItemList Selection() const override;
    TItemList NavigationItems() const override;
    bool IsEditor() const override { return true; }
};

// The members that are selected in an explorer, the one with the focus first.
class TExplorerInsightProvider : public IEntityInsightProvider {
public:
    explicit TExplorerInsightProvider(TLWExplorerForm& form) : Form(form) {}
    void Prepare() const override;
    TItemList Selection() const override;
    TItemList NavigationItems() const override;

private:
    TLWExplorerForm& Form;
};

// Knows the bars above the host's editors. They follow the caret, and while the explorers' own bars are hidden they show what
// is selected there, until the user is back in the editor.
class TEntityInsightController {
public:
    void Add(TInsightBar& bar) { Bars.push_back(&bar); }
    void Remove(TInsightBar& bar) { std::erase(Bars, &bar); }
    void Show(const IEntityInsightProvider&);
    void Forget(const IEntityInsightProvider&);   // it ends
    bool HasFocus() const;                        // the user turns to one of the bars
    const IEntityInsightProvider& Editor() const { return AtCaret; }

private:
    TEditorInsightProvider AtCaret;
    std::vector<TInsightBar*> Bars;
};
TEntityInsightController& EntityInsightController();
