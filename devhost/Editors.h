#pragma once
#include "Editor.h"
#include <functional>
#include <memory>
#include <vector>

// The open files, each with a tab to choose it by.
class TEditors {
public:
    explicit TEditors(HWND tabs) : Tabs(tabs) {}

    TEditor& Open(const TPath& file);   // an open one comes to the front
    void CloseFront();
    void Show(int index);
    void Arrange(RECT area);
    TEditor* Front() const { return Index < 0 ? nullptr : All[Index].get(); }
    TEditor* Find(const std::wstring& file) const;   // null: not open
    TEditor* Of(HWND window) const;

    const HWND Tabs;
    std::function<void(const std::wstring&file)> OnOpen = [](auto&) {}, OnClose = [](auto&) {};
    std::function<void()> OnSwitch;   // another one is in front

    const std::vector<std::unique_ptr<TEditor>>& Opened() const { return All; }

private:
    std::vector<std::unique_ptr<TEditor>> All;
    int Index = -1;
    RECT Area{};
};
