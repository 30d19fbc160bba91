#pragma once
#include "rtl/system/Files.h"

struct ENoVersionResource : EError {
    ENoVersionResource() : EError(L"No version info available") {}
};

struct TVersionNumbers {
    uint16_t Major = 0, Minor = 0, Release = 0, Build = 0;
    std::wstring Text() const;   // as the product shows it: Version 3.05 build 123
};

// What a program or library says of itself.
class TVersionRes {
public:
    explicit TVersionRes(const TPath& program);   // raises ENoVersionResource

    TVersionNumbers File, Product;
    uint16_t Language = 0, CodePage = 0;                          // of its texts
    std::wstring GetStringValue(const std::wstring& key) const;   // empty: it has none
    std::wstring GetFileDescription() const { return GetStringValue(L"FileDescription"); }
    std::wstring GetVersionText() const { return File.Text(); }

private:
    std::string Data;
};
