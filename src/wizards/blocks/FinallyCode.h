#pragma once
#include "shared/EngineDefs.h"
#include <string>

// What ends in a "finally" part what a statement has begun: it frees what was created, and after "List.BeginUpdate" it is
// "List.EndUpdate". Such pairs of words stand in a file of the user's, which is read each time.
std::wstring FinallyCode(const std::wstring& statement, TSourceLanguageKind);   // empty: nothing is known

void EditTryFinallyPairs();   // in the program that opens text files
