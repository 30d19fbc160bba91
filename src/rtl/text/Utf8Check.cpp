#include "rtl/text/Utf8Check.h"

// Of a character, by its first byte; 0: none begins so.
static size_t LengthOf(unsigned char lead) {
    if (lead < 0x80) return 1;
    if (lead < 0xC0 || lead >= 0xF8) return 0;
    if (lead < 0xE0) return 2;
    return lead < 0xF0 ? 3 : 4;
}

bool IsUtf8(std::string_view bytes) {
    constexpr unsigned smallest[] = {0, 0, 0x80, 0x800, 0x10000}, largest = 0x10FFFF;   // else there is a shorter form
    constexpr unsigned firstHalves = 0xD800 >> 10, secondHalves = 0xDC00 >> 10;         // and so there is for a pair
    unsigned former = 0;
    for (size_t i = 0; i < bytes.size();) {
        const unsigned char lead = bytes[i];
        const size_t length = LengthOf(lead);
        if (!length || i + length > bytes.size()) return false;
        unsigned code = length == 1 ? lead : lead & (0x7F >> length);
        for (size_t next = i + 1; next < i + length; next++) {
            if ((bytes[next] & 0xC0) != 0x80) return false;
            code = code << 6 | (bytes[next] & 0x3F);
        }
        if (code < smallest[length] || code > largest) return false;
        if (former >> 10 == firstHalves && code >> 10 == secondHalves) return false;
        former = code;
        i += length;
    }
    return true;
}
