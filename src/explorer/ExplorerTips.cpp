#include "explorer/ExplorerTips.h"
#include "commands/ToolServices.h"
#include "engine/IDEServices.h"
#include "explorer/commands/ExplorerCommands.h"
#include "shared/MessageServer.h"
#include "ui/pictures/ImageLists.h"

void TTipsPane::TTip::Fit(int width) { Chars = std::max(10, width / Desktop->Measure(L"x", Font).Width); }

TTipsPane::TTipsPane(TControl& owner)
    : TThemedPanel(owner), Previous(*this, L"Previous", 0, [this] { Show(&TTipsStore::PrevTip); }),
      Next(*this, L"Next", 0, [this] { NextTip(); }),
      Options(*this, L"Options", 0, [] { CommandDialogs().ShowOptions(L"General"); }),
      Hide(*this, L"Close", 0, [this] { Visible = false; }), Tools(*this, {Previous, Next, Line, Options, Hide}) {
    Tip.Chars = 30;   // its window has to know from the beginning that it wraps
    Layout = Column(Row(Picture, Tip), Tools);
    Visible = TipsStore().TipsAtStartup;
    if (Visible) NextTip();
}

void TTipsPane::TTipPicture::Show(TPicture picture) {
    Shown = picture;
    Visible = picture != TPicture::None;
    Changed(TAspect::Text);
}

void TTipsPane::TTipPicture::Paint(TCanvas& canvas) const {
    const TRect all{0, 0, Area.Width, Area.Height};
    canvas.Behind(all);
    canvas.PictureIn(all, Shown);
}

static TPicture PictureOf(const TTipDetails& tip) {
    return tip.ModelImage ? ModelPicture(tip.ImageIndex) : CommandPicture(tip.ImageIndex);
}

// Not about a tool that this host lacks.
static bool IsForThisHost(const TTipDetails& tip) {
    static constexpr std::pair<const wchar_t*, TIDEService> tools[] = {{L"IDEFindAction", isFind},
                                                                       {L"IDERenameAction", isRename}};
    return std::ranges::none_of(tools, [&](auto& tool) {
        return tip.Name == tool.first && !IDEServices().AvailableServices().Has(tool.second);
    });
}

static void GoToTip(int (TTipsStore::*step)()) {
    auto& store = TipsStore();
    for (size_t i = 0; i < store.Tips().size(); i++) {
        const int tip = (store.*step)();
        if (IsForThisHost(store.Tips()[size_t(tip)])) return;
    }
}

void TTipsPane::ShowTip() {
    const auto& store = TipsStore();
    Picture.Show(store.GetCurrentTip().empty() ? TPicture::None : PictureOf(store.Tips()[size_t(store.Current())]));
    Tip.Text = Literal(store.GetCurrentTip());
    Form().Rearrange();   // it may need more lines
}

void TTipsPane::Show(int (TTipsStore::*step)()) {
    GoToTip(step);
    Visible = true;
    ShowTip();
}

void RegisterExplorerTips() {
    for (auto part : {epMembers, epContents})
        for (auto& command : ExplorerCommands(part))
            if (const auto hint = HintOf(command); !hint.empty())
                TipsStore().AddActionTip(hint, PictureNumberOf(command));
}

void TellTip() {
    if (!TipsStore().MessageTip) return;
    if (!TipsStore().TipsAtStartup) GoToTip(&TTipsStore::NextTip);   // else the tips' pane has gone on
    std::wstring line;
    for (auto& part : SplitLines(TipsStore().GetCurrentTip()))
        if (const auto text = Trim(part); !text.empty()) line += L" " + text;
    if (!line.empty()) LWQMsgSrv().AddMessage(L"Did you know:" + line);
}
