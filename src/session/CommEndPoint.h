#pragma once
#include <deque>
#include <string>

// What other programs of the user may ask of the host's editor: to show a place in a file, or an entity.
//
// Such a request is a text: "@", five digits for what is asked, a separator, and the arguments between commas.
//     @01026 C:\Shop\Order.cs,12,4     the file, and line and column there
//     @01027 .cs,Order,Total           a file, or the language in which to look, then a type and one of its members
class TLWQCommEndPoint {
public:
    bool Receive(const std::wstring& text);   // keeps it for later; false: it is no request
    bool IsWaiting() const { return !Requests.empty(); }
    void HandleNext();

    void GoToPosition(const std::wstring& fileName, int line, int column);
    void LocateEntity(const std::wstring& fileOrLanguage, const std::wstring& className,
                      const std::wstring& memberName);

private:
    struct TRequest {
        int Number;
        std::wstring Arguments;
    };
    std::deque<TRequest> Requests;
};
