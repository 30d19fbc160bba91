#include "rtl/Values.h"
#include <algorithm>

std::vector<std::wstring> NamesIn(std::string_view function) {
    std::vector<std::wstring> names;
    function.remove_prefix(function.find("V = ") + 5);
    for (size_t end; function[0] != '('; function.remove_prefix(end + 2)) {
        end = function.find_first_of(",}>");
        auto name = function.substr(0, end);
        names.push_back(Wide(name.substr(name.find_last_of("&:") + 1)));   // npos + 1 is 0
        if (function[end] != ',') break;
    }
    return names;
}

int64_t IntegerOf(std::wstring_view text) {
    std::wstring digits = Trim(text);
    bool hex = digits.starts_with(L'$');
    wchar_t* end = nullptr;
    int64_t value = wcstoll(digits.c_str() + hex, &end, hex ? 16 : 10);
    if (digits.size() == hex || *end) throw EError(L"'" + std::wstring(text) + L"' is not a valid integer value");
    return value;
}

int IntegerDef(std::wstring_view text, int def) {
    try {
        int64_t value = IntegerOf(text);
        return value == int(value) ? int(value) : def;
    } catch (const EError&) { return def; }
}

int IndexOfText(const std::vector<std::wstring>& names, std::wstring_view name) {
    auto at = std::find_if(names.begin(), names.end(), [&](auto& n) { return SameText(n, name); });
    return at == names.end() ? -1 : int(at - names.begin());
}
