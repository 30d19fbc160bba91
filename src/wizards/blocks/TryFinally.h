#pragma once
#include "engine/EngineServices.h"

class TCodeSnippetStore;

// Puts lines into try..finally, and completes what the statement above them needs.
void FillTryFinally(const TModuleEditor&, const TTextRange&, TSurroundTemplateData&);

void AddTryFinallySnippets(TCodeSnippetStore&);   // Pascal's block, for the user to change; once is enough
