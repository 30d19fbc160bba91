#include "host/IntegrationOptions.h"
#include "host/VSClient.h"

std::vector<TPublished> TVSIntegrationOptions::Published() {
    return {
        Property(L"AutoOpenMode", AutoOpenMode),
        Property(
            L"MainMenuCaption", [this] { return Caption; },
            [this](const std::wstring& caption) { SetMainMenuCaption(caption); }),
    };
}

void TVSIntegrationOptions::SetMainMenuCaption(const std::wstring& caption) {
    if (caption == Caption) return;
    Caption = caption;
    SendToHost();
}

void TVSIntegrationOptions::SendToHost() {
    TLines lines;
    for (auto& property : PropertiesOf(*this))
        lines.push_back(property.Name + L"=" + property.Get());
    VSClient().SetClientData(cdIntegrationOptions, JoinLines(lines));
}
