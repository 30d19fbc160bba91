#pragma once
#include "shared/settings/Tips.h"
#include "ui/Forms.h"
#include "ui/toolbars/Panels.h"

// The tip of the day, in an explorer that has room for it.
class TTipsPane : public TThemedPanel {
public:
    explicit TTipsPane(TControl& owner);
    void NextTip() { Show(&TTipsStore::NextTip); }   // and is seen

private:
    void Show(int (TTipsStore::*step)());
    void ShowTip();

    class TTipPicture : public TPaintedControl {
    public:
        using TPaintedControl::TPaintedControl;
        void Show(TPicture);
        TNeed Need() const override { return {Desktop->PictureSize(), Desktop->PictureSize()}; }
        void Paint(TCanvas&) const override;

    private:
        TPicture Shown = TPicture::None;
    } Picture{*this};
    struct TTip : TLabel {
        using TLabel::TLabel;
        void Fit(int width) override;   // in as many lines as it needs
    } Tip{*this, L""};
    TAction Previous, Next, Options, Hide;
    TToolBar Tools;
};

void RegisterExplorerTips();   // of its commands, with those of the product
void TellTip();                // in the host's output window, if the user wants it
