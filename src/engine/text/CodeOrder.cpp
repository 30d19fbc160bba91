#include "engine/text/CodeOrder.h"
#include "sourcemodel/languages/Languages.h"
#include "sourcemodel/tokens/CodeText.h"

namespace {
struct TParts {
    std::wstring Before;
    TLines Parts;   // whose order says nothing
    std::wstring Behind;
};
}

static TParts SplitModifiers(const std::wstring& code) {
    TParts result;
    auto tokenizer = CreateCodeTokenizer(code, lanCSharp);
    tokenizer->SkipKinds = tkComment;
    size_t end = 0;
    TModifier modifier;
    while (tokenizer->NextToken() == tkWord && TCSharpLanguage::IsModifierName(tokenizer->TokenText(), modifier)) {
        result.Parts.emplace_back(tokenizer->TokenText());
        end = tokenizer->GetTextOffset();
    }
    result.Behind = code.substr(end);
    return result;
}

static TParts SplitDirectives(const std::wstring& code) {
    TParts result;
    auto tokenizer = CreateCodeTokenizer(code, lanPascal);
    tokenizer->SkipKinds = {tkComment, tkDirective};
    size_t from = 0;
    int depth = 0;
    while (tokenizer->NextToken() != tkEnd) {
        if (tokenizer->IsAny(L"([")) depth++;
        if (tokenizer->IsAny(L")]")) depth--;
        if (depth || !tokenizer->Is(L';')) continue;
        const size_t end = tokenizer->GetTextOffset();
        const auto part = code.substr(from, end - from);
        if (from)
            result.Parts.push_back(Trim(part));
        else
            result.Before = part + L" ";
        from = end;
    }
    result.Behind = code.substr(from);
    return result;
}

std::wstring InWrittenOrder(const std::wstring& wanted, const std::wstring& written, TSourceLanguageKind language) {
    auto split = language == lanCSharp ? SplitModifiers : SplitDirectives;
    auto [before, parts, behind] = split(wanted);
    auto former = split(written).Parts;
    auto indexIn = [=](const TLines& list, const std::wstring& part) {
        auto same = [&](auto& other) { return SameCode(part, other, language); };
        return std::find_if(list.begin(), list.end(), same) - list.begin();
    };
    TLines common, added;
    for (auto& part : parts)
        (indexIn(former, part) < ptrdiff_t(former.size()) ? common : added).push_back(part);
    auto isBefore = [&](auto& a, auto& b) { return indexIn(former, a) < indexIn(former, b); };
    if (std::is_sorted(common.begin(), common.end(), isBefore)) return wanted;
    std::stable_sort(common.begin(), common.end(), isBefore);
    common.insert(common.end(), added.begin(), added.end());
    return before + JoinStrings(common, L" ") + behind;
}
