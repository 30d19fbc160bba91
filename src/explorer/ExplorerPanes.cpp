#include "explorer/ExplorerPanes.h"
#include "explorer/DocumentationPane.h"
#include "explorer/InsightBars.h"

std::unique_ptr<TControl> NewMembersBar(TLWExplorerForm& form) { return std::make_unique<TExplorerInsightBar>(form); }
std::unique_ptr<TControl> NewMembersPane(TLWExplorerForm& form) { return std::make_unique<TDocumentationPane>(form); }
