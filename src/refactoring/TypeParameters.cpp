#include "refactoring/TypeParameters.h"
#include "sourcemodel/languages/Languages.h"
#include "sourcemodel/tokens/CodeText.h"
#include "sourcemodel/tokens/GenericParams.h"
#include <algorithm>

static TIdentifierValidator::TGenericName NameOf(const TCodeItem& item) {
    auto& names = item.GetLanguage().Validator();
    return names.SplitGenericName(names.UnqualifiedName(item.Name));
}

static TLines WordsOf(const std::wstring& code, TSourceLanguageKind language) {
    TLines words;
    auto tokens = CreateCodeTokenizer(code, language);
    while (tokens->NextToken() != tkEnd)
        if (tokens->TokenKind == tkWord) words.emplace_back(tokens->TokenText());
    return words;
}

TLines TypeParametersOf(const TCodeItem& item) {
    const auto generic = NameOf(item).GenericPart;
    if (!item.IsCSharp()) {   // they may have constraints there
        TGenericParamList list;
        list.Parse(generic);
        TLines names;
        for (auto& param : list)
            names.push_back(param.Name);
        return names;
    }
    auto names = WordsOf(generic, lanCSharp);
    std::erase_if(names, [](auto& word) { return word == L"in" || word == L"out"; });
    return names;
}

TDictionary TypeArguments(const TCodeItem& item, const std::wstring& written) {
    auto& names = item.GetLanguage().Validator();
    const auto generic = names.SplitGenericName(names.UnqualifiedName(written)).GenericPart;
    const auto parameters = TypeParametersOf(item);
    TLines arguments;
    // Of any type: those of C# accept no "int"
    if (!generic.empty()) names.TIdentifierValidator::SplitNameList(generic.substr(1, generic.size() - 2), arguments);
    TDictionary found;
    for (size_t i = 0; i < parameters.size() && parameters.size() == arguments.size(); i++)
        if (parameters[i] != arguments[i]) found.Add(parameters[i], arguments[i]);
    return found;
}

bool UsesTypeParametersOf(const TCodeItem& item, const std::wstring& code) {
    const auto names = TypeParametersOf(item);
    const auto words = names.empty() ? names : WordsOf(code, item.GetLanguageKind());
    auto isSame = [&](auto& word, auto& name) { return item.GetLanguage().SameIdentifier(word, name); };
    return std::ranges::find_first_of(words, names, isSame) != words.end();
}

void TakeTypeParameters(TCodeItem& added, const TCodeItem& other, const std::wstring& code) {
    if (!NameOf(added).GenericPart.empty()) return;
    const bool uses = UsesTypeParametersOf(other, code);
    if (uses) added.Name += NameOf(other).GenericPart;
    added.TypeConstraints = uses ? std::wstring(other.TypeConstraints) : std::wstring();
}

std::wstring ArgumentsOfHandler(const std::wstring& typeName) {
    constexpr std::wstring_view ending = L"EventHandler";
    const auto type = CSharp().Validator().SplitGenericName(typeName);
    if (!type.Name.ends_with(ending)) return {};
    if (!type.GenericPart.empty()) return type.GenericPart.substr(1, type.GenericPart.size() - 2);
    return type.Name.substr(0, type.Name.size() - ending.size()) + L"EventArgs";
}
