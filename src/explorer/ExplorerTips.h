#pragma once
#include "ui/Forms.h"
#include "ui/toolbars/Panels.h"

// The tip of the day, in an explorer that has room for it.
class TTipsPane : public TThemedPanel {
public:
    explicit TTipsPane(TControl& owner);
    void NextTip();   // and is seen

private:
    void ShowTip();

    struct TTip : TLabel {
        using TLabel::TLabel;
        void Fit(int width) override;   // in as many lines as it needs
    } Tip{*this, L""};
    TAction Previous, Next, Options, Hide;
    TToolBar Tools;
};

void RegisterExplorerTips();   // of its commands, with those of the product
void TellTip();                // in the host's output window, if the user wants it
