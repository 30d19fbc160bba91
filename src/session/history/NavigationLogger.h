#pragma once
#include "rtl/text/Text.h"

// Writes what happens into a file beside the user's settings, when he wants that.
class TNavigationLogger {
public:
    TNavigationLogger();
    ~TNavigationLogger();
    TNavigationLogger(const TNavigationLogger&) = delete;

    void Log(const std::wstring& message);   // what comes several times in a row is only counted
    void Flush();
    static std::wstring GetFileName();

private:
    std::wstring Pending, Last;
    int Lines = 0, Repeats = 0;
};
