#pragma once
#include "engine/editor/ModuleEditor.h"

// What other parameters change without a word, before they are written. A new one hides what its name meant in the
// routine: asks where that is used. "chosen" is a name that the user has taken from the code, where the word is to mean
// the parameter from now on. Two of one type that change places are told: calls still compile.
void CheckNewParameters(TModuleEditor&, TProcItem&, const std::wstring& parameters, const std::wstring& chosen = {});
void CheckNewParameters(TModuleEditor&, TProcItem&, const TCreationalWizardData&);   // those that members add
