#include "shared/spelling/WordBytes.h"
#include <iconv.h>

static std::string NameOf(int codePage) {
    if (codePage == 20866) return "KOI8-R";
    if (codePage == 21866) return "KOI8-U";
    const int latin = 28590;
    return codePage > latin ? "ISO-8859-" + std::to_string(codePage - latin) : "CP" + std::to_string(codePage);
}

std::wstring LettersOfCodePage(int codePage) {
    const auto converter = iconv_open("WCHAR_T", NameOf(codePage).c_str());
    if (converter == iconv_t(-1)) return {};
    std::wstring letters(256, 0);
    for (int i = 1; i < 256; i++) {
        char byte = char(i);
        char *from = &byte, *to = reinterpret_cast<char*>(&letters[size_t(i)]);
        size_t fromLeft = 1, toLeft = sizeof(wchar_t);
        iconv(converter, &from, &fromLeft, &to, &toLeft);
    }
    iconv_close(converter);
    return letters;
}
