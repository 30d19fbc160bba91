#pragma once
#include "engine/pascal/PascalEditor.h"
#include "sourcemodel/ModuleExplorer.h"
#include "support/TestEditor.h"
#include <gtest/gtest.h>

// A Pascal module in an editor, parsed anew whenever its text has changed.
class TPascalFixture : public testing::Test {
protected:
    TPascalFixture() {
        Host.OnParse = [this] {
            Explorer->Explore(Host.Text());
            Former.push_back(std::exchange(Module, std::move(Explorer->ModuleItem)));   // tests may still hold its items
        };
        Editor.OnGetModule = [this] { return Module.get(); };
        Editor.EditorInterface = &Host;
    }

    void Open(const std::wstring& markedText) {
        Host.UserSets(markedText);
        Host.EnsureModuleCurrent();
        Editor.EditResult.Clear();
    }
    template <class T = TProcData> T& Item(std::wstring_view name, int number = 0) {   // of several with this name
        for (auto& child : Module->Children)
            if (child->SameName(name) && !number--) return dynamic_cast<T&>(*child);
        throw std::logic_error("no such item");
    }

    TTestEditor Host;
    std::unique_ptr<TModuleExplorer> Explorer = NewExplorer(lanPascal);
    std::unique_ptr<TModuleItem> Module;
    std::vector<std::unique_ptr<TModuleItem>> Former;
    TPascalModuleEditor Editor{nullptr, &Host};
};
