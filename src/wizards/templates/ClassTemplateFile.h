#pragma once
#include "rtl/text/Strings.h"
#include "shared/text/Dictionary.h"

// The lines of a class template, for a class whose name and the like the macros tell. Lines like
//     //DEFINEMACRO:FieldName=Name of the field
// declare what the user is asked first; he may change his mind, which ends the command.
TLines ExpandTemplateFile(const std::wstring& fileName, const TDictionary& macros);
