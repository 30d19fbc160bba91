#pragma once
#include "rtl/text/TextFile.h"
#include "sourcemodel/cache/CachedCodeItemModel.h"
#include "sourcemodel/cache/ModuleTexts.h"
#include <gtest/gtest.h>
#include <random>

// Files of a test and the world around a module cache: a main thread that works when it is pumped, a clock that goes when
// somebody waits, and a host that has no module open.
struct TCacheTest : testing::Test {
    std::wstring Name = L"CacheTest" + std::to_wstring(std::random_device()());   // others may run these tests too
    TPath Folder = std::filesystem::temp_directory_path() / Name;
    struct : TMainThread {
        bool Dragging = false;
        bool MouseIsCaptured() override { return Dragging; }
    } Queue;
    struct : TClock {
        std::chrono::milliseconds Time{0};
        std::chrono::milliseconds Ticks() override { return Time; }
    } Time;
    struct : TPrompts {
        TLines Errors;
        void ShowError(const std::wstring& text) override { Errors.push_back(text); }
    } Prompts;
    struct : TModuleTexts {
        std::map<std::wstring, std::wstring> Buffers;
        bool IsOpenInHost(const std::wstring& name) override { return Buffers.count(name); }
        std::optional<std::wstring> ReadTextFromHost(const std::wstring& name) override {
            return IsOpenInHost(name) ? std::optional(Buffers[name]) : std::nullopt;
        }
    } Host;
    TModCacheCodeItemModel Model;

    const TCSharpLanguageMode FormerMode = CSharp().LanguageMode();
    TCacheTest() {
        MakeFolders(Folder);
        CSharp().SetLanguageMode(clmCSharp5);
    }
    void TearDown() override {
        std::filesystem::remove_all(Folder);
        CSharp().SetLanguageMode(FormerMode);
    }

    std::wstring Write(const std::string& name, std::string_view bytes) {
        SaveBytes(Folder / name, bytes);
        return (Folder / name).wstring();
    }

    void Wait(int milliseconds) {
        for (; milliseconds > 0; milliseconds -= 100) {
            Time.Time += TTimerPool::TickInterval;
            TimerPool().Tick();
        }
    }

    // The host handles messages until something is so. False: it took too long.
    template <class F> bool Pump(F until) {
        for (auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60); !until();) {
            if (std::chrono::steady_clock::now() > end) return false;
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            Queue.Run();
        }
        return true;
    }
};
