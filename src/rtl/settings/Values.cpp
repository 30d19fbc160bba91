#include "rtl/settings/Values.h"
#include "rtl/text/Chars.h"
#include "rtl/text/Format.h"
#include <algorithm>
#include <charconv>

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

std::optional<int64_t> TryIntegerOf(std::wstring_view text) {
    text = TrimView(text);
    bool negative = text.starts_with('-');
    if (negative || text.starts_with('+')) text.remove_prefix(1);
    int base = text.starts_with('$') ? 16 : 10;
    if (base == 16) text.remove_prefix(1);
    if (text.empty()) return {};
    int64_t value = 0;   // counts downwards, where there is one number more
    for (wchar_t c : text) {
        int digit = DigitValue(c);
        if (digit >= base) return {};
        bool overflow = __builtin_mul_overflow(value, base, &value) || __builtin_sub_overflow(value, digit, &value);
        if (overflow) return {};
    }
    if (!negative && value == INT64_MIN) return {};
    return negative ? value : -value;
}

int IntegerDef(std::wstring_view text, int def) {
    auto value = TryIntegerOf(text);
    return value && std::in_range<int>(*value) ? int(*value) : def;
}

void NoInteger(std::wstring_view text) { throw EConvertError(Format(L"'%s' is not a valid integer value", text)); }

double NumberOf(std::wstring_view text) {
    std::string digits = Utf8(TrimView(text));
    std::replace(digits.begin(), digits.end(), ',', '.');
    double value = 0;
    auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value);
    if (error != std::errc() || end != digits.data() + digits.size())
        throw EConvertError(Format(L"'%s' is not a valid floating point value", text));
    return value;
}

std::wstring TextOf(double value) {
    char text[32];
    return Wide({text, std::to_chars(text, text + sizeof text, value).ptr});
}

int IndexOfText(const std::vector<std::wstring>& names, std::wstring_view name) {
    auto at = std::find_if(names.begin(), names.end(), [&](auto& n) { return SameText(n, name); });
    return at == names.end() ? -1 : int(at - names.begin());
}
