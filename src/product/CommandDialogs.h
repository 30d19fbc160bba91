#pragma once
#include "commands/ToolServices.h"
#include "explorer/EventHandlerView.h"

// The dialogs that commands open themselves.
struct TProductCommandDialogs : TCommandDialogs {
    void OpenUnits() override;
    std::wstring ImportAssembly(TSourceLanguageKind) override;
    void PopupClassTemplates(TSourceLanguageKind, std::function<void(const std::wstring& name)> apply) override;
    bool Rearrange(TCodeItem& container, TItemList& members, TItemList& implementations,
                   TSet<TRearrangePart>&) override;
    void ShowEventInfoView() override;

private:
    std::unique_ptr<TLWEventInfoForm> EventInfoView;   // once it was shown
};
