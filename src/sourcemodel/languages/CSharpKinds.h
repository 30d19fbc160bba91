#pragma once
#include "sourcemodel/languages/Classifiers.h"

const TClassifierKind& CSharpStaticClassifier();   // of a static class

class TCodeItem;
std::wstring ConstraintsOf(const TCodeItem&);   // " where K: new() where V: class", or nothing
bool ImplementsExplicitly(const TCodeItem&);    // "int IList.Count" has neither a visibility nor a binding
