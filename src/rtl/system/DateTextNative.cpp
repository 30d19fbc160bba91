#include "rtl/system/DateText.h"
#include <ctime>

static std::wstring Text(TClock::TTime time, const wchar_t* format) {
    const std::time_t seconds = std::chrono::system_clock::to_time_t(time);
    wchar_t text[100];
    return {text, std::wcsftime(text, std::size(text), format, std::localtime(&seconds))};
}

std::wstring ShortDate(TClock::TTime time) { return Text(time, L"%x"); }
std::wstring ShortTime(TClock::TTime time) { return Text(time, L"%H:%M"); }
