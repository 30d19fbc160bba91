#pragma once
#include "options/MailProgram.h"

// Whatever mail program the user has, by way of Simple MAPI.
struct TSimpleMail : TMailProgram {
    bool Send(const TMessage&) override;
};
