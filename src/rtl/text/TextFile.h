#pragma once
#include "rtl/system/Files.h"

enum TTextEncoding : uint8_t { teAnsi, teUtf8, teUtf16LE, teUtf16BE, teUcs4LE, teUcs4BE };

// The user's code page. What it lacks becomes "?".
std::wstring FromAnsi(std::string_view bytes);
std::string ToAnsi(std::wstring_view text);

std::wstring LineEndOf(std::wstring_view text);   // of its first line; without any CR LF

struct EUnsupportedTextEncoding : EError {
    EUnsupportedTextEncoding() : EError(L"Unsupported text encoding") {}
};

// A text together with how its file spells it: written back unchanged, the file has the same bytes.
struct TTextFile {
    std::wstring Text;   // with the line ends of the file
    TTextEncoding Encoding = teUtf8;
    bool Mark = true;                 // begins with a byte-order mark
    std::wstring LineEnd = L"\r\n";   // for lines that are added

    static TTextFile New();   // for other programs, too: in the user's code page as long as that has it all
    static TTextFile Decode(const std::string& bytes);
    std::string Encode() const;   // in UTF-8 with a mark when the text no longer fits its encoding
    static TTextFile Load(const TPath&);
    void Save(const TPath&) const;   // whole or not at all
};
