#pragma once
#include "rtl/settings/Properties.h"

// How the host opens the explorer's tool window on its own.
enum TAutoOpenMode : uint8_t { aomNone, aomDockLeft, aomDockRight, aomFloat };

// What the host has to know of the user's wishes.
class TVSIntegrationOptions : public TPersistent {
public:
    std::vector<TPublished> Published() override;
    void SendToHost();

    TAutoOpenMode AutoOpenMode = aomNone;
    const std::wstring& MainMenuCaption() const { return Caption; }
    void SetMainMenuCaption(const std::wstring& caption);   // and tells the host

private:
    std::wstring Caption = L"LW&Q";
};
