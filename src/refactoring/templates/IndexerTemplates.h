#pragma once
#include "engine/EditData.h"

// Ready-made indexers, for the dialog that adds one. Each is a source file in the folder "Indexers" of the shared folder,
// and says in its first comments what it is:
//     //LW#:getter=Result := FItems[Index];
std::vector<TIndexerImplementation> LoadIndexerTemplates(TSourceLanguageKind);
std::wstring IndexersFolder();
