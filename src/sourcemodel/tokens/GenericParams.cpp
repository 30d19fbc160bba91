#include "sourcemodel/tokens/GenericParams.h"
#include "sourcemodel/tokens/TokenizerHelper.h"

namespace {
struct TPascalGenericParamParser : TPascalTokenizerHelper {
    explicit TPascalGenericParamParser(const std::wstring& text) : TPascalTokenizerHelper(text), Text(text) {
        SkipKinds = {tkComment, tkDirective, tkString};
        AllowInvalid = true;
    }
    void SyntaxError(std::wstring_view = {}) override {
        throw EGenericParamListError(L"Illegal generic parameter list:\r\n" + Trim(Text));
    }
    const std::wstring& Text;
};
}

void TGenericParamList::Parse(const std::wstring& text) {
    clear();
    if (Trim(text).empty()) return;
    TPascalGenericParamParser parser(text);
    if (!parser.NextIsSymbol(L"<")) parser.SyntaxError();
    parser.ReadGenericParams(this);
}

template <class TParts, class F> static std::wstring Join(const TParts& parts, std::wstring_view separator, F text) {
    std::wstring joined;
    for (auto& part : parts)
        (joined.empty() ? joined : joined += separator) += text(part);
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
    return Join(parts, L".", [](auto& part) {
        return part.Arity ? part.Name + L"<" + std::wstring(part.Arity - 1, L',') + L">" : part.Name;
    });
}
