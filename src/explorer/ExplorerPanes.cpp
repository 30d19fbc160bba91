#include "explorer/ExplorerPanes.h"
#include "explorer/insight/InsightBars.h"
#include "explorer/views/DocumentationPane.h"

std::unique_ptr<TToolBar> NewMembersBar(TLWExplorerForm& form, TControl& dock) {
    return std::make_unique<TExplorerInsightBar>(form, dock);
}
std::unique_ptr<TControl> NewMembersPane(TLWExplorerForm& form) { return std::make_unique<TDocumentationPane>(form); }
