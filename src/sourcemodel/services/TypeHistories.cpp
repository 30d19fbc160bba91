#include "sourcemodel/services/TypeHistories.h"
#include "shared/settings/InputHistories.h"

TLines& TypeNamesHistory(TSourceLanguageKind language) {
    return HistoryManager().GetHistory(language == lanCSharp ? L"CSharpTypeNames" : L"PascalTypeNames");
}

TLines& VarLookupHistory(TSourceLanguageKind language) {
    return HistoryManager().GetHistory(language == lanCSharp ? L"CSharpVarLookup" : L"PascalVarLookup");
}

void RememberTypeName(const std::wstring& typeName, TSourceLanguageKind language) {
    AddHistoryEntry(typeName, TypeNamesHistory(language), 128);
}

void RememberVarType(const std::wstring& name, const std::wstring& typeName, TSourceLanguageKind language) {
    AddHistoryNameValue(name, typeName, VarLookupHistory(language), 200);
}
