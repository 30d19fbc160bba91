#include "explorer/ExplorerTips.h"
#include "commands/ToolServices.h"
#include "explorer/commands/ExplorerCommands.h"
#include "shared/MessageServer.h"
#include "shared/settings/Tips.h"

void TTipsPane::TTip::Fit(int width) { Chars = std::max(10, width / Desktop->Measure(L"x", Font).Width); }

TTipsPane::TTipsPane(TControl& owner)
    : TThemedPanel(owner), Previous(*this, L"Previous", 0,
                                    [this] {
                                        TipsStore().PrevTip();
                                        ShowTip();
                                    }),
      Next(*this, L"Next", 0, [this] { NextTip(); }),
      Options(*this, L"Options", 0, [] { CommandDialogs().ShowOptions(L"General"); }),
      Hide(*this, L"Close", 0, [this] { Visible = false; }), Tools(*this, {Previous, Next, Line, Options, Hide}) {
    Tip.Chars = 30;   // its window has to know from the beginning that it wraps
    Layout = Column(Tip, Tools);
    Visible = TipsStore().TipsAtStartup;
    if (Visible) NextTip();
}

void TTipsPane::ShowTip() {
    Tip.Text = Literal(TipsStore().GetCurrentTip());
    Form().Rearrange();   // it may need more lines
}

void TTipsPane::NextTip() {
    TipsStore().NextTip();
    Visible = true;
    ShowTip();
}

void RegisterExplorerTips() {
    for (auto part : {epMembers, epContents})
        for (auto& command : ExplorerCommands(part))
            if (command.Hint) TipsStore().AddActionTip(command.Hint, -1);
}

void TellTip() {
    if (!TipsStore().MessageTip) return;
    std::wstring line;
    for (auto& part : SplitLines(TipsStore().GetCurrentTip()))
        if (const auto text = Trim(part); !text.empty()) line += L" " + text;
    if (!line.empty()) LWQMsgSrv().AddMessage(L"Did you know:" + line);
}
