#include "rtl/text/StrUtils.h"
#include "rtl/text/Chars.h"
#include "rtl/text/Format.h"
#include "rtl/text/Letters.h"
#include <algorithm>
#include <optional>

std::wstring ProperCase(std::wstring_view text) { return UpperFirstChar(LowerLetters(std::wstring(text))); }

std::wstring UpperFirstChar(std::wstring_view text) {
    std::wstring changed(text);
    if (!changed.empty()) changed[0] = UpperCase(changed[0]);
    return changed;
}

static bool IsLower(wchar_t c) { return c >= 'a' && c <= 'z'; }

std::wstring_view StripLowerCasePrefix(std::wstring_view name) {
    while (!name.empty() && IsLower(name[0]))
        name.remove_prefix(1);
    return name;
}

bool HasCasedPrefix(std::wstring_view prefix, std::wstring_view name) {
    return !prefix.empty() && name.size() > prefix.size() && name.starts_with(prefix) && !IsLower(name[prefix.size()]);
}

std::wstring RemoveWhiteSpace(std::wstring_view text) {
    std::wstring rest(text);
    std::erase_if(rest, [](wchar_t c) { return c <= ' '; });
    return rest;
}

bool SplitNameValue(std::wstring_view text, std::wstring& name, std::wstring& value) {
    size_t at = text.find('=');
    bool found = at != text.npos;
    name = found ? text.substr(0, at) : L"";
    value = found ? text.substr(at + 1) : L"";
    return found;
}

TNumberedName SplitTrailingNumber(std::wstring_view text) {
    size_t begin = text.size();
    while (begin && text[begin - 1] >= '0' && text[begin - 1] <= '9')
        begin--;
    int64_t number = 0;
    for (wchar_t c : text.substr(begin))
        number = std::min<int64_t>(number * 10 + c - '0', INT32_MAX + int64_t(1));
    if (begin == text.size() || number > INT32_MAX) return {std::wstring(text)};
    return {std::wstring(text.substr(0, begin)), int(number)};
}

// The character after "#", 13 or $0D.
static wchar_t TakeCharCode(std::wstring_view& text) {
    int base = text.starts_with('$') ? 16 : 10;
    if (base == 16) text.remove_prefix(1);
    int code = 0;
    while (!text.empty() && DigitValue(text[0]) < base) {
        code = (code * base + DigitValue(text[0])) % 0x10000;
        text.remove_prefix(1);
    }
    return wchar_t(code);
}

static bool TakeQuoted(std::wstring_view& text, std::wstring& value) {
    while (!text.empty() && text[0] != '\r' && text[0] != '\n') {
        wchar_t c = text[0];
        text.remove_prefix(1);
        if (c == '\'') {
            if (!text.starts_with('\'')) return true;
            text.remove_prefix(1);
        }
        value += c;
    }
    return false;
}

bool TryUnquotePascalString(std::wstring_view text, std::wstring& value) {
    value.clear();
    if (!text.starts_with('\'') && !text.starts_with('#')) {
        value = text;
        return true;
    }
    while (text.starts_with('\'') || text.starts_with('#')) {
        bool quoted = text[0] == '\'';
        text.remove_prefix(1);
        if (!quoted)
            value += TakeCharCode(text);
        else if (!TakeQuoted(text, value))
            return false;
    }
    return true;
}

std::wstring UnquotePascalString(std::wstring_view text) {
    std::wstring value;
    if (!TryUnquotePascalString(text, value)) throw EError(L"Invalid string constant");
    return value;
}

static std::optional<bool> BoolOf(std::wstring_view text) {
    static constexpr std::wstring_view words[][2] = {{L"0", L"1"},    {L"False", L"True"}, {L"No", L"Yes"},
                                                     {L"Nee", L"Ja"}, {L"F", L"T"},        {L"0", L"-1"}};
    for (auto& pair : words)
        for (bool value : {false, true})
            if (SameText(text, pair[value])) return value;
    return {};
}

bool TextToBool(std::wstring_view text) {
    if (auto value = BoolOf(text)) return *value;
    throw EConvertError(Format(L"%s is not a valid Boolean value", text));
}

bool TextToBoolDef(std::wstring_view text, bool def) { return BoolOf(text).value_or(def); }
