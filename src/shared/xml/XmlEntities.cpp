#include "shared/xml/XmlEntities.h"
#include "rtl/text/Chars.h"
#include "rtl/text/Text.h"
#include <algorithm>

static const struct {
    std::wstring_view Name;
    wchar_t Char;
} Entities[] = {{L"amp", '&'}, {L"gt", '>'}, {L"lt", '<'}, {L"apos", '\''}, {L"quot", '"'}};

static bool IsNameChar(wchar_t c) {
    return (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') || c > 127 || c == '_' ||
           c == '-' || c == '.';
}

// What stands between "&" and ";"; empty when the text begins with no reference.
static std::wstring_view ReferenceName(std::wstring_view text) {
    if (!text.starts_with(L'&')) return {};
    size_t begin = text.starts_with(L"&#") ? 2 : 1;
    auto end = std::find_if_not(text.begin() + begin, text.end(), IsNameChar);
    return end == text.end() || *end != ';' ? std::wstring_view() : text.substr(1, size_t(end - text.begin()) - 1);
}

static std::wstring CharOfCode(std::wstring_view digits) {
    int base = digits.starts_with(L'x') || digits.starts_with(L'X') ? 16 : 10;
    if (base == 16) digits.remove_prefix(1);
    if (digits.empty()) return {};
    int code = 0;
    for (wchar_t c : digits) {
        if (DigitValue(c) >= base) return {};
        code = std::min(code * base + DigitValue(c), 0x110000);
    }
    if (code > 0x10FFFF) return {};
    if (code < 0x10000) return {wchar_t(code)};
    return {wchar_t(0xD7C0 + (code >> 10)), wchar_t(0xDC00 | (code & 0x3FF))};
}

// Empty when the name stands for no character.
static std::wstring CharOfReference(std::wstring_view name) {
    if (name.starts_with(L'#')) return CharOfCode(name.substr(1));
    for (auto& entity : Entities)
        if (SameText(entity.Name, name)) return {entity.Char};
    return {};
}

std::wstring XmlDecodeEntities(std::wstring_view text) {
    std::wstring out;
    while (!text.empty()) {
        size_t plain = std::min(text.size(), text.find(L'&'));
        out += text.substr(0, plain);
        text.remove_prefix(plain);
        auto name = ReferenceName(text);
        auto character = CharOfReference(name);
        size_t size = character.empty() ? std::min<size_t>(1, text.size()) : name.size() + 2;
        out += character.empty() ? text.substr(0, size) : std::wstring_view(character);
        text.remove_prefix(size);
    }
    return out;
}

static const std::wstring_view* EntityOf(wchar_t c) {
    if (c > L'>') return nullptr;   // nearly all of a text
    for (auto& entity : Entities)
        if (entity.Char == c) return &entity.Name;
    return nullptr;
}

std::wstring CharReference(wchar_t c) {
    static const wchar_t* const digits = L"0123456789abcdef";
    std::wstring reference = L"&#x";
    if (c >= 16) reference += digits[c / 16 % 16];
    reference += digits[c % 16];
    return reference + L';';
}

std::wstring XmlEscape(std::wstring_view text, bool escapeControls) {
    std::wstring out;
    out.reserve(text.size());
    for (wchar_t c : text) {
        if (auto entity = EntityOf(c)) {
            out += L'&';
            out += *entity;
            out += L';';
        } else if (c < L' ' && escapeControls)
            out += CharReference(c);
        else
            out += c;
    }
    return out;
}

size_t UnknownReference(std::wstring_view text) {
    auto name = ReferenceName(text);
    return name.empty() || name[0] == '#' || !CharOfReference(name).empty() ? 0 : name.size() + 2;
}
