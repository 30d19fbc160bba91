#include "dialogs/TypeSuggestions.h"
#include "engine/editor/TypeGuesses.h"
#include "sourcemodel/services/Preferences.h"
#include "ui/controls/Texts.h"

std::wstring SuggestedType(const std::wstring& name, TSourceLanguageKind language) {
    const auto known = TypeOfVariableName(name, language);
    return known.empty() ? ClassCalledLike(name, language) : known;
}

std::wstring ClassCalledLike(const std::wstring& name, TSourceLanguageKind language) {
    auto& preferences = PreferencesOf(language);
    std::wstring type = name;
    if (!type.empty() && preferences.StateFieldCase == sfcCamelCase) type[0] = UpperCase(type[0]);
    return preferences.ClassPrefix + type;
}

bool TakeColon(TTextControl& name) {
    const auto typed = Trim(*name.Text);
    if (!typed.ends_with(L':')) return false;
    name.Text = Trim(typed.substr(0, typed.size() - 1));
    return true;
}
