#pragma once
#include "rtl/system/Services.h"

// The user's own mail program, which shows him a message before it is sent.
struct TMailProgram : TService<TMailProgram> {
    struct TMessage {
        std::wstring Subject, Recipient, Text;
    };
    virtual ~TMailProgram() = default;
    virtual bool Send(const TMessage&) { return false; }   // false: it can't be reached
};
inline TMailProgram& MailProgram() { return TMailProgram::Get(); }
