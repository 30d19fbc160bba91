#pragma once
#include "commands/ToolServices.h"
#include <vector>

class TLWExplorerForm;

// All explorers that are open. Commands mean the one used last; hosts may show several, and close them in any order.
class TExplorers : public TExplorerWindow {
public:
    void Add(TLWExplorerForm& form) { Open.push_back(&form); }
    void Remove(TLWExplorerForm& form) { std::erase(Open, &form); }
    void Use(TLWExplorerForm&);
    TLWExplorerForm* Last() const { return Open.empty() ? nullptr : Open.back(); }

    void LocateEditorPos() override;
    void FocusMemberSearch(bool wholeModule) override;
    void TakeName() override;

private:
    std::vector<TLWExplorerForm*> Open;   // the last one was used last
};
TExplorers& Explorers();
