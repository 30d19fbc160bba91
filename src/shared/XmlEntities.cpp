#include "shared/XmlEntities.h"
#include "rtl/Text.h"
#include <algorithm>

static const struct {
    std::wstring_view Name;
    wchar_t Char;
} Entities[] = {{L"amp", '&'}, {L"gt", '>'}, {L"lt", '<'}, {L"apos", '\''}, {L"quot", '"'}};

static bool IsNameChar(wchar_t c) {
    return (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') || c > 127 || c == '_' || c == '-' ||
           c == '.';
}

// What stands between "&" and ";"; empty when the text begins with no reference.
static std::wstring_view ReferenceName(std::wstring_view text) {
    if (!text.starts_with(L'&')) return {};
    size_t begin = text.starts_with(L"&#") ? 2 : 1;
    auto end = std::find_if_not(text.begin() + begin, text.end(), IsNameChar);
    return end == text.end() || *end != ';' ? std::wstring_view() : text.substr(1, size_t(end - text.begin()) - 1);
}

static std::wstring CharOfCode(std::wstring_view digits) {
    int base = 10;
    if (digits.starts_with(L'x') || digits.starts_with(L'X')) base = 16, digits.remove_prefix(1);
    if (digits.empty()) return {};
    unsigned code = 0;
    for (wchar_t c : digits) {
        unsigned digit = c <= '9' ? c - '0' : (c | 0x20) - 'a' + 10;
        if (digit >= unsigned(base)) return {};
        code = std::min(code * base + digit, 0x110000u);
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

std::wstring XmlEscape(std::wstring_view text, bool escapeControls) {
    std::wstring out;
    for (wchar_t c : text) {
        auto entity = std::find_if(std::begin(Entities), std::end(Entities), [&](auto& e) { return e.Char == c; });
        if (entity != std::end(Entities)) ((out += L'&') += entity->Name) += L';';
        else if (c < 32 && escapeControls) (((out += L"&#x") += c < 16 ? L"" : L"1") += L"0123456789abcdef"[c % 16]) += L';';
        else out += c;
    }
    return out;
}

size_t UnknownReference(std::wstring_view text) {
    auto name = ReferenceName(text);
    return name.empty() || name[0] == '#' || !CharOfReference(name).empty() ? 0 : name.size() + 2;
}
