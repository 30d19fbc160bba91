#include "refactoring/UsedIdentifiers.h"
#include "engine/text/CodeReader.h"
#include "sourcemodel/languages/Languages.h"
#include "sourcemodel/services/ParamLists.h"
#include "sourcemodel/tokens/CodeText.h"
#include <algorithm>

TLines UsedIdentifiers(const std::wstring& code, TSourceLanguageKind language) {
    TLines names;
    auto add = [&](const std::wstring& name) {
        auto isSame = [&](auto& known) { return LanguageOfKind(language).SameIdentifier(known, name); };
        if (!name.empty() && std::none_of(names.begin(), names.end(), isSame)) names.push_back(name);
    };
    auto addDotted = [&](const std::wstring& name) {
        add(name);
        add(name.substr(0, name.find(L'.')));
    };
    auto tokenizer = CreateCodeTokenizer(code, language);
    tokenizer->SkipKinds = {tkComment, tkDirective};
    std::wstring name;
    bool afterDot = false;
    for (auto kind = tokenizer->NextToken(); kind != tkEnd && kind != tkInvalid; kind = tokenizer->NextToken()) {
        if (kind == tkString || kind == tkNumber) continue;
        if (kind == tkWord && afterDot) {
            if (!name.empty()) name.append(L".").append(tokenizer->TokenText());   // Find(a).Size uses no Size
        } else {
            const bool goesOn = kind == tkSymbol && tokenizer->Is('.') && !name.empty() && !afterDot;
            if (!goesOn) addDotted(std::exchange(name, {}));
            if (kind == tkWord) name = tokenizer->TokenText();
        }
        afterDot = tokenizer->Is('.');
    }
    addDotted(name);
    return names;
}

bool IsUsed(const TLines& identifiers, std::wstring_view name) {
    return std::any_of(identifiers.begin(), identifiers.end(), [=](auto& used) { return SameText(used, name); });
}

std::wstring FilterUsedParameters(const std::wstring& code, const std::wstring& parameters,
                                  TSourceLanguageKind language) {
    if (IsBlank(parameters)) return {};
    const auto used = UsedIdentifiers(code, language);
    TParamList list(parameters, language);
    std::erase_if(list.Items, [&](auto& param) { return !IsUsed(used, param.Name); });
    return list.GetDeclaration();
}

std::wstring AbsoluteTarget(const std::wstring& type) {
    TCodeReader reader(SplitLines(type), lanPascal);
    while (reader.Next() != tkEnd)
        if (reader.IsWord(L"absolute") && reader.Next() != tkEnd) return std::wstring(reader.Token());
    return {};
}
