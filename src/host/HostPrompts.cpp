#include "host/HostPrompts.h"
#include "host/VSClient.h"
#include <algorithm>

void THostPrompts::ShowError(const std::wstring& text) {
    if (GetCurrentThreadId() != MainThreadId) return MainThread().Post([text] { Prompts().ShowError(text); });
    auto host = VSClient();
    if (!host.IsNull()) host.ShowError(L"LWQ:: " + text + (text.empty() || text.ends_with(L'.') ? L"" : L"."));
    else if (std::ranges::find(Waiting, text) == Waiting.end()) Waiting.push_back(text);
}

void THostPrompts::HostConnected() {
    for (auto& text : std::exchange(Waiting, {})) ShowError(text);
}
