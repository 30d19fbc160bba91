#pragma once
#include "engine/editor/TemplateCommands.h"
#include "engine/Engine.h"
#include "refactoring/csharp/CSharpModuleEditor.h"
#include "refactoring/pascal/OrvelEditor.h"
#include "refactoring/templates/CodeSnippets.h"
#include "support/KeptOptions.h"
#include "support/OwnFolders.h"
#include "support/ParsedModule.h"
#include "support/User.h"
#include "wizards/CodeWizards.h"
#include "wizards/templates/CodeTemplates.h"
#include <gtest/gtest.h>
#include <mutex>

// Somebody who chooses from menus by the texts of their entries.
class TMenuUser : public TDesktop {
public:
    TMenuUser() : Former(std::exchange(Desktop, this)) {}
    ~TMenuUser() override { Desktop = Former; }

    TLines Path;         // the entries to take, one in the other; empty: he closes the menu
    std::wstring Seen;   // the menu as he saw it

    TAction* PopupOnScreen(std::optional<TPoint>, const TMenu& menu) override {
        Seen = Text(menu);
        return Choose(menu, 0);
    }

    static std::wstring Text(const TMenu& menu) {
        std::wstring text;
        for (auto& item : menu) {
            text += text.empty() ? L"" : L", ";
            text += item.Action ? Plain(item.Action->Text) : L"-";
            if (!item.Menu.empty()) text += L" (" + Text(item.Menu) + L")";
        }
        return text;
    }

private:
    TAction* Choose(const TMenu& menu, size_t depth) {
        if (depth == Path.size()) return nullptr;
        for (auto& item : menu)
            if (item.Action && Plain(item.Action->Text) == Path[depth])
                return depth + 1 == Path.size() ? item.Action : Choose(item.Menu, depth + 1);
        ADD_FAILURE() << "no entry " << Utf8(Path[depth]) << " in " << Utf8(Seen);
        return nullptr;
    }
    TDesktop* const Former;
};

// A module of each language in the host's editor, with the wizards that the product has.
class TWizardFixture : public testing::Test {
protected:
    TWizardFixture() {
        for (auto* editor :
             {static_cast<TModuleEditor*>(&Pascal.Editor), static_cast<TModuleEditor*>(&CSharp.Editor)}) {
            editor->Options.BlockIndention = 2;
            editor->Options.UseTabs = false;
        }
    }

    // The marked text after a command on it. The module has the same entities as before, and the parser complains of
    // nothing new, at the latest when the user has typed what is missing at the caret.
    template <class F> std::wstring After(auto& module, const std::wstring& text, F command) {
        module.Open(text);
        const auto before = Outline(module.Host.Text(), module.Editor.LanguageId());
        Guard([&] { command(module.Editor); });
        if (Outline(module.Host.Text(), module.Editor.LanguageId()) == before) return module.Host.MarkedText();
        auto completed = module.Host.MarkedText();
        completed.replace(completed.find(L'¦'), 1, Typed);
        EXPECT_EQ(Outline(completed, module.Editor.LanguageId()), before) << Utf8(completed);
        return module.Host.MarkedText();
    }

private:
    static constexpr wchar_t Typed[] = L"Typed";
    static void AddNames(const TCodeItem& item, std::wstring& names) {
        for (auto& child : item.Children) {
            if (child->Name != Typed) names += child->Name + L" ";
            AddNames(*child, names);
        }
    }
    static std::wstring Outline(const std::wstring& text, TSourceLanguageKind language) {
        auto explorer = NewExplorer(language);
        explorer->Explore(text);
        std::wstring outline;
        AddNames(*explorer->ModuleItem, outline);
        for (auto& message : explorer->Messages.Messages)
            outline += L"\n" + message.Text;
        return outline;
    }

    struct TRegistered {   // before there are editors
        TRegistered() {
            static std::once_flag once;
            std::call_once(once, RegisterEngine);
        }
    } Registered;

protected:
    TOwnFolders Folders;
    TUser User;
    TMenuUser Menus;
    TCodeSnippetStores Snippets;
    TCodeTemplates CodeTemplates;
    TCodeWizardTools Wizards;
    TKeptOptions KeptPascal{TModuleEditorOptions::ForLanguage(lanPascal)},
        KeptCSharp{TModuleEditorOptions::ForLanguage(lanCSharp)};
    TParsedModule<TOrvelEditor> Pascal{lanPascal, L""};
    TParsedModule<TCSharpModuleEditor> CSharp{lanCSharp, L""};
};
