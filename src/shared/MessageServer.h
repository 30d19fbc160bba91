#pragma once
#include "rtl/system/Services.h"
#include "rtl/text/Format.h"

// Takes lines for the host's output window. Without a host they go nowhere.
struct TLWQMessageServer : TService<TLWQMessageServer> {
    virtual ~TLWQMessageServer() = default;
    virtual void AddMessageEx(const std::wstring& /*category*/, const std::wstring& /*text*/) {}
    virtual void ShowMessages() {}   // brings the output window into view

    void AddMessage(const std::wstring& text) { AddMessageEx({}, text); }
    template <class... A> void AddMessageFmt(std::wstring_view format, const A&... args) {
        AddMessage(Format(format, args...));
    }

    static std::wstring FormatMessageLine(const std::wstring& category, const std::wstring& text) {
        if (category.empty()) return Format(L"[%s]: %s", L"LWQ", text);
        return Format(L"[%s]: %s - %s", L"LWQ", category, text);
    }
};
inline TLWQMessageServer& LWQMsgSrv() { return TLWQMessageServer::Get(); }
