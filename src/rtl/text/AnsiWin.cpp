#include "rtl/text/TextFile.h"
#include <windows.h>

std::wstring FromAnsi(std::string_view bytes) {
    std::wstring wide(bytes.size(), 0);
    wide.resize(MultiByteToWideChar(CP_ACP, 0, bytes.data(), int(bytes.size()), wide.data(), int(wide.size())));
    return wide;
}

std::string ToAnsi(std::wstring_view text) {
    std::string ansi(text.size() * 2, 0);
    ansi.resize(WideCharToMultiByte(CP_ACP, WC_NO_BEST_FIT_CHARS, text.data(), int(text.size()), ansi.data(),
                                    int(ansi.size()), nullptr, nullptr));
    return ansi;
}
