#include "rtl/system/DateText.h"
#include <windows.h>

static SYSTEMTIME LocalTime(TClock::TTime time) {
    const std::time_t seconds = std::chrono::system_clock::to_time_t(time);
    const std::tm local = *std::localtime(&seconds);
    return {WORD(local.tm_year + 1900), WORD(local.tm_mon + 1), WORD(local.tm_wday), WORD(local.tm_mday),
            WORD(local.tm_hour),        WORD(local.tm_min),     WORD(local.tm_sec),  0};
}

std::wstring ShortDate(TClock::TTime time) {
    const auto local = LocalTime(time);
    wchar_t text[100] = {};
    GetDateFormatW(LOCALE_USER_DEFAULT, DATE_SHORTDATE, &local, nullptr, text, int(std::size(text)));
    return text;
}

std::wstring ShortTime(TClock::TTime time) {
    const auto local = LocalTime(time);
    wchar_t text[100] = {};
    GetTimeFormatW(LOCALE_USER_DEFAULT, TIME_NOSECONDS, &local, nullptr, text, int(std::size(text)));
    return text;
}
