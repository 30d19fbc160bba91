#pragma once
#include "engine/Engine.h"
#include "explorer/ExplorerForm.h"
#include "explorer/Explorers.h"
#include "refactoring/csharp/CSharpModuleEditor.h"
#include "refactoring/MemberSorters.h"
#include "refactoring/pascal/OrvelEditor.h"
#include "sourcemodel/cache/ModuleTexts.h"
#include "support/KeptOptions.h"
#include "support/User.h"
#include <gtest/gtest.h>

// An explorer beside an editor that is kept in memory.
class ExplorerTest : public testing::Test {
protected:
    ExplorerTest() {
        MainOptions().DetailsSortMode = moCode;
        Writer->OnChange = [this] {
            Editing = !Editing;
            if (Editing) return FrontModule().EditBegun();
            FrontModule().MarkModified();
            FrontModule().EditEnded();
        };
    }
    struct TEngine {
        TEngine() { RegisterEngine(); }
    } Engine;   // before anything that uses its options
    struct TBuffer : TStringsEditorInterface {
        using TStringsEditorInterface::TStringsEditorInterface;
        TTextPos Caret;
        std::optional<TTextPos> GetCursorPos() override { return Caret; }
        void SetCursorPos(TTextPos pos) override { Caret = pos; }
        std::optional<TTextRange> Selection;
        std::optional<TTextRange> GetSelRect() override { return Selection; }
        void SetScrollPos(int, TTextPos pos) override { Caret = pos; }
        bool Focused = false;
        void FocusEditor() override { Focused = true; }
    };
    struct TTexts : TModuleTexts {
        std::wstring File;   // in front
        TLines Lines;
        std::map<std::wstring, TLines> Others;
        bool IsOpenInHost(const std::wstring& file) override { return file == File || Others.contains(file); }
        std::optional<std::wstring> ReadTextFromHost(const std::wstring& file) override {
            return JoinLines(file == File ? Lines : Others[file]);
        }
    } Texts;
    bool Editing = false;
    TKeptOptions Options{MainOptions()};
    TModuleCache Cache;
    TBuffer* Buffer = new TBuffer(Texts.Lines);
    TStringsSynchronizer* Writer = new TStringsSynchronizer(Texts.Lines);
    TTopModuleTracker Tracker{std::make_unique<TLWQModuleLink>(
        std::unique_ptr<TEditorInterface>(Buffer), std::unique_ptr<TEditSynchronizer>(Writer),
        TModuleEditors{std::make_unique<TOrvelEditor>(), std::make_unique<TCSharpModuleEditor>(nullptr, nullptr)})};
    TMemberSorters Sorters;
    TCurrentEntityTracker Entities;

    void Open(const wchar_t* file, TLines lines) {
        Texts.Lines = std::move(lines);
        Texts.File = file;
        FrontModule().AttachToFile(file);
        FrontModule().EnsureModuleCurrent();
        MainThread().Run();
    }
    void UserTypes(TLines lines) {
        Texts.Lines = std::move(lines);
        FrontModule().RefreshModule();
        MainThread().Run();
    }
    static const TExplorerCommand& Command(TExplorerPart part, std::wstring_view name) {
        for (auto& command : ExplorerCommands(part))
            if (command.Name == name) return command;
        throw std::logic_error("no such command");
    }
    template <class T> static T& Find(TControl& form) {
        for (auto* control : form.All())
            if (auto* found = dynamic_cast<T*>(control)) return *found;
        throw std::logic_error("no such control");
    }
    static bool HasButton(TLWExplorerForm& form, std::wstring_view name) {   // that can be used now
        for (auto* control : form.All())
            if (auto* bar = dynamic_cast<TToolBar*>(control))
                if (auto* item = bar->Find(name)) return item->Action->Visible && item->Action->Enabled;
        throw std::logic_error("no such button");
    }
    static std::wstring Selected(TLWExplorerForm& form) {
        auto& members = Find<TMembersList>(form);
        auto& tree = Find<TTreeView>(form);
        auto text = tree.Selected ? tree.Selected->Text : std::wstring();
        if (auto* member = members.Focused()) text += L"." + member->Name;
        return text;
    }
};
