#pragma once
#include "engine/editor/PropertyLinks.h"
#include "engine/ScriptedUser.h"
#include "refactoring/pascal/OrvelEditor.h"
#include "refactoring/templates/CodeSnippets.h"
#include "refactoring/templates/SnippetTemplates.h"
#include "refactoring/templates/TypeNames.h"
#include "shared/EditorFactory.h"
#include "sourcemodel/parsers/ChromeExplorers.h"
#include "sourcemodel/services/Preferences.h"
#include "support/KeptOptions.h"
#include <mutex>

// A Pascal unit in the host's editor, and a user who answers the dialogs of its commands.
class TOrvelFixture : public testing::Test {
protected:
    static constexpr TEditorKind Kinds[] = {ekProcedure, ekPascalClass, ekField, ekMethod,      ekProperty,
                                            ekResClause, ekDelegate,    ekEvent, ekRenameScope, ekIndexerTemplate};
    TOrvelFixture() {
        Editor.Options.AddToDoItem = false;
        for (auto kind : Kinds)
            EditorFactory().RegisterEditor(kind, [this](TEditable& item) {
                if (Dialog) Dialog(item);
                return !Cancels;
            });
    }
    ~TOrvelFixture() override {
        for (auto kind : Kinds)
            EditorFactory().UnregisterEditor(kind);
    }

    // A unit with these types and implementations.
    static std::wstring Unit(const std::wstring& types, const std::wstring& implementations = {}) {
        return L"unit U;\r\n\r\ninterface\r\n\r\ntype\r\n" + types + L"\r\nimplementation\r\n\r\n" + implementations +
               L"end.\r\n";
    }
    // The text after a command, which a new parse of it agrees with.
    template <class F> std::wstring After(const std::wstring& text, F command) {
        M.Open(text);
        command();
        const auto changed = M.Host.Text();
        TChromeModuleExplorer explorer;
        explorer.Explore(changed);
        EXPECT_EQ(explorer.Messages.Children.size(), 0u) << Utf8(changed);
        return changed;
    }
    TClassItem& Class(std::wstring_view name) { return dynamic_cast<TClassItem&>(M.Item(name)); }

private:
    struct TRegistered {   // before there are editors
        TRegistered() {
            static std::once_flag once;
            std::call_once(once, [] {
                RegisterPascalOptions();
                RegisterPropertyLinks();
            });
        }
    } Registered;

protected:
    TScriptedUser User;
    std::function<void(TEditable&)> Dialog;   // what the user enters; none: he takes what is proposed
    bool Cancels = false;
    TCodeSnippetStores Snippets;
    TSnippetTemplates SnippetTexts;
    TTypePresetStore TypePresets;
    TKeptOptions Kept{TModuleEditorOptions::ForLanguage(lanPascal)};
    TParsedModule<TOrvelEditor> M{lanPascal, L""};
    TOrvelEditor& Editor = M.Editor;
};
