#include "explorer/ExplorerForm.h"
#include "explorer/ExplorerPanes.h"
#include "session/DocumentationOptions.h"

// Where the views stand, and what the user closes or makes larger.

TRect TLWExplorerForm::Inside() const {
    const int margin = 2;   // the host has drawn a frame
    return {margin, margin, Bounds->Width - 2 * margin, Bounds->Height - 2 * margin};
}

void TLWExplorerForm::MakePanes() {
    Bar = NewMembersBar(*this);
    if (auto* tools = dynamic_cast<TToolBar*>(Bar.get())) GiveToolbarMenu(*tools, mtEntityInsight);
    Pane = NewMembersPane(*this);
    if (!Pane) return;
    PaneShutter = std::make_unique<TShutter>(*this, *Pane, true, false, L"the documentation");
    PaneShutter->Keeps = TSplitter::TKeeps::Second;
    PaneShutter->Size = ExplorerFormState().DocSplit;
    PaneShutter->Part = 700;              // a few lines are enough for most comments
    Contents.Lines = Members.Lines = 4;   // all find room in a low window
    PaneShutter->OnClick = [this] { ExplorerFormState().DocPaneClosed = PaneShutter->Closed(); };
    ShowPane();
}

void TLWExplorerForm::ShowPane() {
    if (!Pane) return;
    const bool shown = DocumentationOptions().ShowDocPane;
    PaneShutter->Visible = shown;
    Pane->Visible = shown && !ExplorerFormState().DocPaneClosed;
}

void TLWExplorerForm::ArrangeViews() {
    const bool across = MainOptions().Layout == 1;
    Split.Visible = !across;
    SplitAcross.Visible = across;

    auto members = Column(MembersTools, Row(Kinds, Scopes), Search);
    if (Bar) members.Add(*Bar);
    members.Add(Members);
    if (Pane) {
        members.Add(*PaneShutter);
        members.Add(*Pane);
    }
    members.Add(Tips);
    const auto location = Column(ModuleName, Location);
    const auto contents = Column(ContentsTools, Contents);
    Layout = across ? Column(location, Row(contents, SplitAcross, members))
                    : Column(location, contents, Split, members);
}

void TLWExplorerForm::RememberSizes() const {
    auto& state = ExplorerFormState();
    state.Splitter = MainOptions().Layout == 1 ? *SplitAcross.Size : *Split.Size;
    if (PaneShutter) state.DocSplit = *PaneShutter->Size;
}

// The new arrangement begins with a third for the contents.
void TLWExplorerForm::LayoutChanged() {
    Split.Size = SplitAcross.Size = 0;
    ArrangeViews();
    Rearrange();
}
