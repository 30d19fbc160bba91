#include "explorer/ExplorerForm.h"
#include "explorer/ExplorerPanes.h"
#include "session/DocumentationOptions.h"

// Where the views stand, and what the user closes or makes larger.

TRect TLWExplorerForm::Inside() const {
    const int margin = 2;   // the host has drawn a frame
    return {margin, margin, Bounds->Width - 2 * margin, Bounds->Height - 2 * margin};
}

// A narrow window has a row for each.
void TLWExplorerForm::MakeToolbars() {
    MemberTopDock.Name = L"MemberTopDock";
    MembersTools.Name = L"MembersToolbar";
    MembersFilterbar.Name = L"MembersFilterbar";
    auto tools = Filters.Tools();
    tools.push_back(Line);
    tools.emplace_back(Search);
    MembersFilterbar.SetItems(std::move(tools));
    MembersFilterbar.Button = {Desktop->Scaled(20), std::max(Desktop->Scaled(20), FieldHeight())};
    MembersFilterbar.Stretches = true;
    MemberTopDock.Dock(MembersTools, 0);
    MemberTopDock.Dock(MembersFilterbar, 1);

    ContentsTools.SpokenName = L"Contents Tool bar";
    MembersTools.SpokenName = L"Members Tool bar";
    MembersFilterbar.SpokenName = L"Members Filter bar";
    ContentsTools.Register(0, L"LWExplorerForm.ContentsToolbar");
    MembersTools.Register(4, L"LWExplorerForm.MembersToolbar");
    MembersFilterbar.Register(6, L"LWExplorerForm.MembersFilterbar");
    GiveToolbarMenu(ContentsTools, mtContentsTools);
    GiveToolbarMenu(MembersTools, mtMemberTools);
    GiveToolbarMenu(MembersFilterbar, mtMemberFilters);

    Bar = NewMembersBar(*this, MemberTopDock);
    if (Bar) {
        Bar->Stretches = true;
        MemberTopDock.Dock(*Bar, 2);
        GiveToolbarMenu(*Bar, mtEntityInsight);
    }
    ExplorerDockConfiguration().Apply(MemberTopDock);
}

void TLWExplorerForm::MakePanes() {
    MakeToolbars();
    Pane = NewMembersPane(*this);
    if (!Pane) return;
    PaneShutter = std::make_unique<TShutter>(*this, *Pane, false, false, L"the documentation");
    PaneShutter->Keeps = TSplitter::TKeeps::First;
    PaneShutter->Size = Desktop->Scaled(ExplorerFormState().DocSplit);
    PaneShutter->Part = 200;              // a few lines are enough for most comments
    Contents.Lines = Members.Lines = 2;   // all find room in a low window
    PaneShutter->OnClick = [this] {
        IsLow = false;
        ExplorerFormState().DocPaneClosed = PaneShutter->Closed();
    };
    ShowPane();
}

void TLWExplorerForm::ShowPane() {
    if (!Pane) return;
    const bool shown = DocumentationOptions().ShowDocPane;
    PaneShutter->Visible = shown;
    Pane->Visible = shown && !ExplorerFormState().DocPaneClosed && !IsLow;
}

bool TLWExplorerForm::IsInPane(const TControl* control) const {
    while (control && control != Pane.get())
        control = control->Parent();
    return control;
}

// A narrow window is low sooner, as its toolbars take more rows. Nobody loses the pane while he types into it.
void TLWExplorerForm::JudgeHeight() {
    const TSize size{Bounds->Width, Bounds->Height};
    if (!Pane || size == JudgedSize || (Active && IsInPane(Focused))) return;
    JudgedSize = size;
    const int needed = Need().Height + (Pane->Visible ? 0 : Pane->Need().Height);
    IsLow = size.Height < needed;
    ShowPane();
}

void TLWExplorerForm::Changed(TAspect aspect) {
    TForm::Changed(aspect);
    if (aspect == TAspect::Bounds) JudgeHeight();
}

// Who asks for the pane wants to see it open.
void TLWExplorerForm::PaneWanted() {
    const bool isNew = PaneShutter && !PaneShutter->Visible && DocumentationOptions().ShowDocPane;
    if (isNew) ExplorerFormState().DocPaneClosed = IsLow = false;
    ShowPane();
}

void TLWExplorerForm::ArrangeViews() {
    const bool across = MainOptions().Layout == TORVELOptions::elContentsBeside;
    Split.Visible = !across;
    SplitAcross.Visible = across;

    const auto contents = Column(ContentsTools, Contents);
    const auto members = Column(MemberTopDock, Members, Tips);
    const auto views = across ? Row(contents, SplitAcross, members) : Column(contents, Split, members);
    Layout = Column(ModuleName, Location);
    if (Pane) {
        Layout.Add(*Pane);
        Layout.Add(*PaneShutter);
    }
    Layout.Add(views);
}

static int AtUsualDpi(int pixels) { return pixels * 96 / Desktop->Dpi; }

void TLWExplorerForm::RememberLayout() const {
    ExplorerDockConfiguration().Capture(MemberTopDock);
    auto& state = ExplorerFormState();
    const bool across = MainOptions().Layout == TORVELOptions::elContentsBeside;
    state.Splitter = AtUsualDpi(across ? SplitAcross.Size : Split.Size);
    if (PaneShutter) state.DocSplit = AtUsualDpi(PaneShutter->Size);
}

// The new arrangement begins with a third for the contents.
void TLWExplorerForm::LayoutChanged() {
    Split.Size = SplitAcross.Size = 0;
    ArrangeViews();
    Rearrange();
}
