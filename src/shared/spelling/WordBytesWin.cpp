#include "shared/spelling/WordBytes.h"
#include <windows.h>

std::wstring LettersOfCodePage(int codePage) {
    std::wstring letters(256, 0);
    CPINFO info;
    if (!codePage || !GetCPInfo(UINT(codePage), &info) || info.MaxCharSize != 1) return {};
    for (int i = 1; i < 256; i++) {
        const char byte = char(i);
        if (!MultiByteToWideChar(UINT(codePage), MB_ERR_INVALID_CHARS, &byte, 1, &letters[size_t(i)], 1))
            letters[size_t(i)] = 0;
    }
    return letters;
}
