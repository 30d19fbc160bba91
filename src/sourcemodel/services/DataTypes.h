#pragma once
#include "shared/EngineDefs.h"
#include <functional>

std::wstring_view LanguageDisplayName(TSourceLanguageKind);
TSourceLanguageKind LanguageKindFromName(std::wstring_view name);

// The simple data types, which dialogs offer in a list and by whose place types are compared.
enum : int {
    dtInteger = 0,
    dtBoolean = 9,
    dtLongBool = 12,
    dtString = 20,
    dtChar = 23,
    dtWideChar = 25,
    dtPointer = 30,
    dtClass = 31,
    dtUserDefined = 34,
    dtVoid = 35,
    DataTypeCount = 36
};

std::wstring DataTypeName(TSourceLanguageKind, int index);
int DataTypeOfName(TSourceLanguageKind, std::wstring_view name);           // dtUserDefined for all others
std::wstring TypeKey(TSourceLanguageKind, const std::wstring& typeText);   // equal for what a call can't tell apart

// These raise EZERavuvException for a type that Delphi can't publish or automate.
void CheckPublishableType(bool isField, int index);
void CheckAutomatableType(int index);

// Gives the user's own spelling of a Pascal type.
extern std::function<std::wstring(int index, std::wstring_view name)> PascalTypeNameTranslator;
