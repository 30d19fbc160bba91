#include "engine/EngineServices.h"
#include "rtl/text/Format.h"

std::wstring TTemplates::ExpandMacros(const std::wstring& text, const TDictionary& macros) {
    static constexpr std::wstring_view start = L"<!", end = L"!>";
    std::wstring expanded;
    size_t from = 0;
    for (size_t at; (at = text.find(start, from)) != text.npos;) {
        size_t close = text.find(end, at);
        if (close == text.npos) break;
        int i = macros.IndexOf(Trim(std::wstring_view(text).substr(at + start.size(), close - at - start.size())));
        expanded.append(text, from, at - from);
        from = close + end.size();
        expanded += i < 0 ? text.substr(at, from - at) : macros[size_t(i)].Value;
    }
    return expanded.append(text, from);
}

std::wstring TTemplates::GetSnippetCode(TSourceLanguageKind, const std::wstring& category, const std::wstring& name) {
    throw EZERavuvException(Format(L"Code snippet %s :: %s not found", category, name));
}
