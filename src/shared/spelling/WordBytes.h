#pragma once
#include <optional>
#include <string>
#include <string_view>

// How the files of a dictionary spell words: in UTF-8, or with one byte for each letter.
class TWordBytes {
public:
    explicit TWordBytes(std::string_view encoding);   // as they name it: "ISO8859-2"; an EError when nobody knows that
    std::wstring Text(std::string_view bytes) const;
    std::optional<std::string> Bytes(std::wstring_view text) const;   // nothing: it lacks one of the letters

private:
    std::wstring Letters;   // what each byte stands for; empty: UTF-8
};

// Of all 256 bytes in a code page of Windows, 0 where there is none; empty: the system doesn't know it.
std::wstring LettersOfCodePage(int codePage);
