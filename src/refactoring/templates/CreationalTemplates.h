#pragma once
#include "sourcemodel/services/ParamLists.h"

class TModuleItem;

// The statements by which constructors and destructors handle a member of a type. They stand in "CreationalWizard.txt" in
// the shared folder, which is read each time, so that the user sees at once what he has changed there.
std::wstring GetConstructionCode(TSourceLanguageKind, const std::wstring& memberName, const std::wstring& typeName);
std::wstring GetDefaultValueCode(TSourceLanguageKind, const std::wstring& memberName, const std::wstring& typeName);
// Nothing for what is known in the module to be no object
std::wstring GetDestructionCode(TSourceLanguageKind, const std::wstring& memberName, const std::wstring& typeName,
                                const TModuleItem* = nullptr);
TParamModifier GetParameterModifier(TSourceLanguageKind, const std::wstring& typeName);

void EditCreationalTemplates();   // in the program that opens text files
