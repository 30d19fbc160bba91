#include "engine/TypeGuesses.h"
#include "sourcemodel/HungarianTypes.h"
#include "sourcemodel/TypeHistories.h"

std::wstring TypeOfVariableName(const std::wstring& name, TSourceLanguageKind language) {
    if (name.empty()) return {};
    auto typeName = TStringList(VarLookupHistory(language)).Value(name);
    if (typeName.empty()) HungarianTypeOf(language, name, typeName);
    return typeName;
}
