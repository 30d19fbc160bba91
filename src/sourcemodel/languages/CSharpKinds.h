#pragma once
#include "sourcemodel/languages/Classifiers.h"

const TClassifierKind& CSharpStaticClassifier();   // of a static class

class TCodeItem;
bool ImplementsExplicitly(const TCodeItem&);   // "int IList.Count" has neither a visibility nor a binding
