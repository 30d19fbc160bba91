#pragma once
#include "engine/DesignerInterface.h"
#include "sourcemodel/model/Messages.h"
#include "sourcemodel/model/Module.h"

// Types whose members don't stand in the order that the user wants for this language. Those of his options are left out,
// unless he asks for all.
enum class TSortingCheck { AsHints, All };
inline constexpr wchar_t UnsortedClasses[] = L"Unsorted classes";   // the category of these messages
void AddSortingHints(TMessagesItem&, TModuleItem&, TDesignerInterface&, TSortingCheck);

// Pascal classes that are declared above a class they inherit from.
void AddClassOrderWarnings(TMessagesItem&, const TModuleItem&);
