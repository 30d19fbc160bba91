#include "sourcemodel/GenericParams.h"
#include "sourcemodel/TokenizerHelper.h"

namespace {
struct TPascalGenericParamParser : TPascalTokenizerHelper {
    using TPascalTokenizerHelper::TPascalTokenizerHelper;
    void SyntaxError(std::wstring_view) override { throw EGenericParamListError(); }
};
}

void TGenericParamList::Parse(const std::wstring& text) {
    clear();
    if (Trim(text).empty()) return;
    TPascalGenericParamParser parser(text);
    parser.SkipKinds = {tkComment, tkDirective, tkString};
    parser.AllowInvalid = true;
    try {
        if (!parser.NextIsSymbol(L"<")) throw EGenericParamListError();
        parser.ReadGenericParams(this);
    } catch (EGenericParamListError& error) {
        error.Message = L"Illegal generic parameter list:\r\n" + Trim(text);
        throw;
    }
}

template <class TParts, class F> static std::wstring Join(const TParts& parts, std::wstring_view separator, F text) {
    std::wstring joined;
    for (auto& part : parts) (joined.empty() ? joined : joined += separator) += text(part);
    return joined;
}

std::wstring TGenericParamList::NamesText(size_t from, size_t to) const {
    std::vector<TGenericParam> params(begin() + from, begin() + to);
    return Join(params, L", ", [](auto& param) { return param.Name; });
}

std::wstring JoinQualifier(const std::vector<TQualifierPart>& parts) {
    return Join(parts, L".", [](auto& part) { return part.Name + part.GenericText; });
}

std::wstring JoinArityQualifier(const std::vector<TQualifierPart>& parts) {
    return Join(parts, L".",
                [](auto& part) { return part.Arity ? part.Name + L"<" + std::wstring(part.Arity - 1, L',') + L">" : part.Name; });
}
