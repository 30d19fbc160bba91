#include "rtl/text/Format.h"
#include <algorithm>

static std::wstring Digits(const char* format, int precision, auto value) {
    char text[512];   // the largest double has 309 digits
    snprintf(text, sizeof text, format, std::min(precision, 99), value);
    return Wide(text);
}

std::wstring FormatArgs(std::wstring_view format, std::span<const TFormatArg> args) {
    std::wstring out;
    size_t next = 0, at = 0;
    auto take = [&](wchar_t c) {
        if (at == format.size() || format[at] != c) return false;
        at++;
        return true;
    };
    auto number = [&] {
        int n = -1;
        for (; at < format.size() && format[at] >= '0' && format[at] <= '9'; at++)
            n = std::min(std::max(n, 0) * 10 + format[at] - '0', 9999);
        return n;
    };
    while (at < format.size()) {
        if (!take('%')) {
            const auto plain = format.substr(at, format.find('%', at) - at);
            out += plain;
            at += plain.size();
            continue;
        }
        if (take('%')) {
            out += L'%';
            continue;
        }
        int width = number();
        if (take(':')) {
            next = size_t(std::max(width, 0));
            width = -1;
        }
        bool left = take('-');
        if (width < 0) width = number();
        int precision = take('.') ? number() : -1;
        wchar_t type = at < format.size() ? format[at++] : 0;

        std::wstring text;
        auto arg = next < args.size() ? &args[next++] : nullptr;
        if (auto s = std::get_if<std::wstring_view>(arg); s && type == 's')
            text = s->substr(0, size_t(precision));
        else if (auto i = std::get_if<TFormatInteger>(arg); i && type == 'd')
            text = Digits("%.*lld", precision, (long long)i->Value);
        else if (i && type == 'x')
            text = Digits("%.*llX", precision, (unsigned long long)i->Bits);
        else if (auto f = std::get_if<double>(arg); f && type == 'f')
            text = Digits("%.*f", precision < 0 ? 2 : precision, *f);
        else
            throw EConvertError(L"Format '" + std::wstring(format) + L"' invalid or incompatible with argument");

        text.insert(left ? text.size() : 0, size_t(std::max(0, width - int(text.size()))), L' ');
        out += text;
    }
    return out;
}
