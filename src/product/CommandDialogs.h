#pragma once
#include "commands/ToolServices.h"
#include "explorer/views/EventHandlerView.h"
#include "options/TreeOptionsForm.h"
#include "wizards/strings/IdentEditForm.h"

struct TProductStringOptions : TStringOptionsPage {
    bool Exists() override { return true; }
    void Show(const std::wstring& page) override { CommandDialogs().ShowOptions(page); }
};

// The dialogs that commands open themselves.
struct TProductCommandDialogs : TCommandDialogs {
    explicit TProductCommandDialogs(TTreeOptionsForm::TSave save) : Save(std::move(save)) {}
    int FrameworkVersion = 2;   // of .NET, that the host builds for
    void ShowOptions(const std::wstring& page) override;
    void OpenUnits() override;
    std::wstring ImportAssembly(TSourceLanguageKind) override;
    TMenu ClassTemplates(TSourceLanguageKind, std::function<void(const std::wstring& name)> apply) override;
    bool Rearrange(TCodeItem& container, TItemList& members, TItemList& implementations,
                   TSet<TRearrangePart>&) override;
    void ShowEventInfoView() override;

private:
    TProductStringOptions StringOptions;
    const TTreeOptionsForm::TSave Save;
    std::unique_ptr<TLWEventInfoForm> EventInfoView;   // once it was shown
};
