#pragma once
#include "session/EntityTracker.h"
#include "session/history/HistoryManager.h"
#include "session/history/HistoryOptions.h"
#include "sourcemodel/cache/ModuleTexts.h"
#include <gtest/gtest.h>

// A host with some open modules, where the user's caret can go.
class HistoryHost : public testing::Test {
protected:
    struct THost : TModuleTexts {
        std::map<std::wstring, std::wstring, TNoCase> Modules;
        bool IsOpenInHost(const std::wstring& name) override { return Modules.count(name); }
        std::optional<std::wstring> ReadTextFromHost(const std::wstring& name) override {
            auto module = Modules.find(name);
            return module == Modules.end() ? std::nullopt : std::optional(module->second);
        }
    } Host;
    struct TBuffer : TEditorInterface {
        explicit TBuffer(THost& host) : Host(host) {}
        THost& Host;
        TTextPos Caret;
        int TopLine = 0;
        std::optional<TTextPos> GetCursorPos() override { return Caret; }
        bool OpenModule(const std::wstring& fileName) override {
            const bool can = Host.Modules.count(fileName);
            if (can) FrontModule().ModuleOpened(fileName);
            return can;
        }
        void SetScrollPos(int topLine, TTextPos caret) override {
            TopLine = topLine;
            Caret = caret;
        }
    };
    TModuleCache Cache;
    TLines Text;
    TBuffer* Buffer = new TBuffer(Host);
    TTopModuleTracker Tracker{std::make_unique<TLWQModuleLink>(std::unique_ptr<TEditorInterface>(Buffer),
                                                               std::make_unique<TStringsSynchronizer>(Text))};
    TLWQModuleLink& Link = Tracker.Link();
    TCurrentEntityTracker Entities;

    void Write(const std::wstring& file, const std::wstring& text) {
        Host.Modules[file] = text;
        if (auto module = Cache.FindByFileName(file)) Cache.MarkModuleModified(*module);
    }
    void Go(const wchar_t* file, TTextPos caret = {}) {
        Link.AttachToFile(file);
        Link.EnsureModuleCurrent();
        MainThread().Run();
        Buffer->Caret = caret;
    }
    TCodeItem* Item(const wchar_t* name, TCodeItems kinds = EntityKinds) {
        std::vector<TCodeItem*> found;
        Link.GetModuleItem().CollectItemsNamed(name, found, kinds, true);
        return found.empty() ? nullptr : found.front();
    }
};
