#include "explorer/ExplorerPanes.h"
#include "explorer/DocumentationPane.h"

std::unique_ptr<TControl> NewMembersBar(TLWExplorerForm&) { return nullptr; }
std::unique_ptr<TControl> NewMembersPane(TLWExplorerForm& form) { return std::make_unique<TDocumentationPane>(form); }
