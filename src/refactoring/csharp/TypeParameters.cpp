#include "refactoring/csharp/TypeParameters.h"
#include "sourcemodel/languages/Languages.h"
#include "sourcemodel/tokens/CodeText.h"
#include <algorithm>

static TIdentifierValidator::TGenericName NameOf(const TCodeItem& item) {
    auto& names = CSharp().Validator();
    return names.SplitGenericName(names.UnqualifiedName(item.Name));
}

static TLines WordsOf(const std::wstring& code) {
    TLines words;
    auto tokens = CreateCodeTokenizer(code, lanCSharp);
    while (tokens->NextToken() != tkEnd)
        if (tokens->TokenKind == tkWord) words.emplace_back(tokens->TokenText());
    return words;
}

TLines TypeParametersOf(const TCodeItem& item) {
    auto names = WordsOf(NameOf(item).GenericPart);
    std::erase_if(names, [](auto& word) { return word == L"in" || word == L"out"; });
    return names;
}

bool UsesTypeParametersOf(const TCodeItem& item, const std::wstring& code) {
    const auto names = TypeParametersOf(item);
    const auto words = names.empty() ? names : WordsOf(code);
    return std::ranges::find_first_of(words, names) != words.end();
}

void TakeTypeParameters(TCodeItem& added, const TCodeItem& other, const std::wstring& code) {
    if (!NameOf(added).GenericPart.empty()) return;
    const bool uses = UsesTypeParametersOf(other, code);
    if (uses) added.Name += NameOf(other).GenericPart;
    added.TypeConstraints = uses ? std::wstring(other.TypeConstraints) : std::wstring();
}
