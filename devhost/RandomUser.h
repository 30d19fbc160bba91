#pragma once
#include "Host.h"
#include "support/Chance.h"
#include <atomic>
#include <set>
#include <stop_token>

// Somebody who presses, clicks, types and runs commands at random, to find what brings the host down. The same seed does the
// same, as far as timers allow. After a command he looks whether "Undo last operation" brings back what it has changed.
class TRandomUser {
public:
    struct TOptions {
        unsigned Seed = 1;
        int Steps = 1000;
        TPath Sources, Folder;   // he works on copies in Folder
        bool IsToldAtOnce = false, Fails = false,
             Hides = false;   // the host; see its verbs "atonce", "fail" and "autohide"
    };
    explicit TRandomUser(const TOptions&);
    ~TRandomUser();
    int Work();   // how often he has found something wrong

private:
    static void CALLBACK Tick(HWND, UINT, UINT_PTR, DWORD);
    void TakeStep();
    void WatchForHangs(HANDLE mainThread, const void* const* endOfStack, const std::stop_token&) const;
    void Log(const std::wstring& what) const;
    void Do(const std::wstring& line);   // as in a transcript
    void Press(const std::wstring& key) { Do(L"key " + key); }

    void WorkInHost();
    void WorkInPane();
    void Select(const TEditor&);
    void RunCommand(const TEditor& front);
    bool UndoesCommand();   // true: that was the step
    void MakeTrouble();

    void WorkInDialog();
    void Type(const std::wstring& text);
    void Click(HWND window);
    bool ClickOneOf(const std::set<std::wstring>& captions);   // false: there is none

    THost Host;
    const TOptions Options;
    TChance Chance;
    std::vector<std::wstring> Files;
    std::atomic<int> Step = 0;
    std::atomic<DWORD> LastStep = GetTickCount();   // when it was
    int StepsInDialog = 0;

    struct TDone {   // a command, and the texts before it
        int Command;
        std::wstring File;
        std::map<std::wstring, std::wstring> Texts;
        bool IsUndone = false;
    };
    std::optional<TDone> Done;
    int Faults = 0;
};
