/*
 * Checks that messages may be sent before a host exists, and that making a server object is enough
 * for LWQMsgSrv() to reach it.
 */
#include "shared/MessageServer.h"
#include <gtest/gtest.h>

TEST(MessageServer, ServesWithAndWithoutAHost) {
    LWQMsgSrv().AddMessageFmt(L"%s renamed", L"Foo");
    struct : TLWQMessageServer {
        std::wstring Line;
        void AddMessageEx(const std::wstring& category, const std::wstring& text) override {
            Line = FormatMessageLine(category, text);
        }
    } host;
    LWQMsgSrv().AddMessageFmt(L"%s renamed", L"Foo");
    EXPECT_EQ(host.Line, L"[LWQ]: Foo renamed");
    LWQMsgSrv().AddMessageEx(L"Rename", L"Done");
    EXPECT_EQ(host.Line, L"[LWQ]: Rename - Done");
}
