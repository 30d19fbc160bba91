// Latin-1 stands for the code page of the user's Windows.
#include "rtl/text/TextFile.h"

std::wstring FromAnsi(std::string_view bytes) {
    auto from = reinterpret_cast<const unsigned char*>(bytes.data());
    return {from, from + bytes.size()};
}

std::string ToAnsi(std::wstring_view text) {
    std::string ansi;
    for (wchar_t c : text)
        ansi += c < 256 ? char(c) : '?';
    return ansi;
}
