#include "engine/editor/TypeGuesses.h"
#include "sourcemodel/services/HungarianTypes.h"
#include "sourcemodel/services/TypeHistories.h"

std::wstring TypeOfVariableName(const std::wstring& name, TSourceLanguageKind language) {
    if (name.empty()) return {};
    auto typeName = TStringList(VarLookupHistory(language)).Value(name);
    if (typeName.empty()) HungarianTypeOf(language, name, typeName);
    return typeName;
}
