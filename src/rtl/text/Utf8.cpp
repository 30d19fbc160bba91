#include "rtl/text/Utf8.h"

// How many bytes follow the first one of a character.
static int FollowersOf(unsigned char lead) {
    if (lead < 0xC0) return 0;
    if (lead < 0xE0) return 1;
    return lead < 0xF0 ? 2 : 3;
}

static int FollowersFor(unsigned code) {
    if (code < 0x800) return 1;
    return code < 0x10000 ? 2 : 3;
}

std::wstring Wide(std::string_view s) {
    std::wstring out(s.size(), 0);   // never too short
    wchar_t* to = out.data();
    for (size_t i = 0; i < s.size();) {
        unsigned char lead = s[i++];
        if (lead < 0x80) {
            *to++ = lead;
            continue;
        }
        int more = FollowersOf(lead);
        unsigned c = more ? lead & (0x3F >> more) : lead;
        for (; more > 0 && i < s.size(); more--)
            c = c << 6 | (s[i++] & 0x3F);
        if (c >= 0x10000) {
            *to++ = wchar_t(0xD7C0 + (c >> 10));
            c = 0xDC00 | (c & 0x3FF);
        }
        *to++ = wchar_t(c);
    }
    out.resize(to - out.data());
    return out;
}

std::string Utf8(std::wstring_view s) {
    std::string out;
    out.reserve(s.size());
    for (size_t i = 0; i < s.size(); i++) {
        unsigned c = s[i];
        if (c < 0x80) {
            out += char(c);
            continue;
        }
        bool pair = c >> 10 == 0x36 && i + 1 < s.size() && s[i + 1] >> 10 == 0x37;   // half a pair stays what it is
        if (pair) {
            i++;
            c = ((c - 0xD7C0) << 10) + (s[i] & 0x3FF);
        }
        int more = FollowersFor(c);
        out += char(0xFF00 >> (more + 1) | c >> 6 * more);
        for (int next = more - 1; next >= 0; next--)
            out += char(0x80 | ((c >> 6 * next) & 0x3F));
    }
    return out;
}
