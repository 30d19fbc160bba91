#include "shared/spelling/WordBytes.h"
#include "rtl/system/Errors.h"
#include "rtl/text/Chars.h"
#include "rtl/text/Utf8.h"
#include <algorithm>
#include <cstdlib>

// Without what people write between: "ISO8859-2", "ISO-8859-2", "iso_8859-2"
static std::string PlainName(std::string_view encoding) {
    std::string name;
    for (char c : encoding)
        if (IsIdentChar(uint8_t(c)) && c != '_') name += char(c | 0x20);
    return name;
}

static int CodePageOf(std::string_view encoding) {
    const auto name = PlainName(encoding);
    static constexpr struct {
        std::string_view Name;
        int First;   // code page, to which the number behind the name is added
    } families[] = {{"iso8859", 28590}, {"microsoftcp", 0}, {"windows", 0}, {"cp", 0}};
    for (auto& [family, first] : families)
        if (name.starts_with(family)) return first + std::atoi(name.c_str() + family.size());
    if (name == "koi8r") return 20866;
    if (name == "koi8u") return 21866;
    if (name.starts_with("tis620")) return 874;
    return 0;
}

TWordBytes::TWordBytes(std::string_view encoding) {
    if (PlainName(encoding) == "utf8") return;
    Letters = LettersOfCodePage(CodePageOf(encoding));
    if (Letters.empty()) throw EError(L"Unsupported encoding " + Wide(encoding));
}

std::wstring TWordBytes::Text(std::string_view bytes) const {
    if (Letters.empty()) return Wide(bytes);
    std::wstring text;
    for (char c : bytes)
        text += Letters[uint8_t(c)];
    return text;
}

std::optional<std::string> TWordBytes::Bytes(std::wstring_view text) const {
    if (Letters.empty()) return Utf8(text);
    const wchar_t typographicApostrophe = 0x2019;
    std::string bytes;
    for (wchar_t c : text) {
        const size_t byte = Letters.find(c == typographicApostrophe ? L'\'' : c);
        if (byte == Letters.npos) return {};
        bytes += char(byte);
    }
    return bytes;
}
