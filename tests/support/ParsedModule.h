/*
 * Ties a test editor, a parser and a module editor together: when the host wants a model, OnParse
 * explores its text and replaces Module, which the editor fetches through OnGetModule.
 */
#pragma once
#include "engine/editor/ModuleEditor.h"
#include "sourcemodel/parsers/ModuleExplorer.h"
#include "TestEditor.h"

// A module in the host's editor with its parsed model, and a module editor on it.
template <class TEditor> class TParsedModule {
public:
    TParsedModule(TSourceLanguageKind language, std::wstring markedText)
        : Host(std::move(markedText), language == lanCSharp ? L"Test.cs" : L"Test.pas"), Editor(nullptr, &Host) {
        // Set before the first EnsureModuleCurrent, which would otherwise count the text as parsed
        // and leave Module empty. The callbacks hold this, so the object must stay where it is.
        Host.OnParse = [this, language] {
            auto explorer = NewExplorer(language);
            explorer->Explore(Host.Text());
            Module = std::move(explorer->ModuleItem);
        };
        Host.EnsureModuleCurrent();
        Editor.EditorInterface = &Host;
        Editor.OnGetModule = [this] { return Module.get(); };
    }
    // The parse replaces the model, so references that Item gave before are dead afterwards.
    void Open(std::wstring markedText) {
        Host.UserSets(std::move(markedText));
        Host.EnsureModuleCurrent();
        Editor.EditResult.Clear();
    }
    TCodeItem& Item(std::wstring_view name) {
        return Find(*Module, name) ? *Find(*Module, name) : throw std::logic_error("no such item");
    }

    TTestEditor Host;
    std::unique_ptr<TModuleItem> Module;
    TEditor Editor;

private:
    // Looks at an item before its children, so of several with one name the first in this order is
    // found.
    static TCodeItem* Find(TCodeItem& item, std::wstring_view name) {
        if (item.Name == name) return &item;
        for (auto& child : item.Children)
            if (auto* found = Find(*child, name)) return found;
        return nullptr;
    }
};
