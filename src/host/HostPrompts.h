#pragma once
#include "rtl/system/Services.h"
#include "rtl/text/Strings.h"
#include <windows.h>

// Errors are shown by the host. While none is connected they wait for it, so that what fails at the start is not lost.
class THostPrompts : public TPrompts {
public:
    explicit THostPrompts(TPrompts& boxes) : Boxes(boxes) {}
    void ShowError(const std::wstring& text) override;
    void ShowInHost(const std::wstring& text);   // as it stands; in a box of our own when the host's fails
    void ShowMessage(const std::wstring& text) override { Boxes.ShowMessage(text); }
    void ShowWarning(const std::wstring& text) override { Boxes.ShowWarning(text); }
    TAnswer Ask(const TQuestion&) override;
    void HostConnected();
    bool IsMainThread() const { return GetCurrentThreadId() == MainThreadId; }

private:
    TPrompts& Boxes;
    const DWORD MainThreadId = GetCurrentThreadId();
    TLines Waiting;
};
