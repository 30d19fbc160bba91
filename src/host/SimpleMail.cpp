#include "host/SimpleMail.h"
#include "rtl/text/TextFile.h"
#include "ui/win/Window.h"
#include <mapi.h>

// It takes texts in the system's code page.
bool TSimpleMail::Send(const TMessage& mail) {
    HMODULE library = LoadLibraryW(L"mapi32.dll");
    auto send = reinterpret_cast<LPMAPISENDMAIL>(
        reinterpret_cast<void*>(library ? GetProcAddress(library, "MAPISendMail") : nullptr));
    if (!send) return false;

    std::string name = ToAnsi(mail.Recipient), address = "SMTP:" + name;
    std::string subject = ToAnsi(mail.Subject), text = ToAnsi(mail.Text);
    MapiRecipDesc recipient{.ulRecipClass = MAPI_TO, .lpszName = name.data(), .lpszAddress = address.data()};
    MapiMessage message{};
    message.lpszSubject = subject.data();
    message.lpszNoteText = text.data();
    message.nRecipCount = 1;
    message.lpRecips = &recipient;
    const ULONG_PTR owner = ULONG_PTR(GetActiveWindow());
    const auto result = send(0, owner, &message, MAPI_LOGON_UI | MAPI_DIALOG, 0);
    return result == SUCCESS_SUCCESS ||
           result == MAPI_E_USER_ABORT;   // the library stays: mail programs leave threads in it
}
