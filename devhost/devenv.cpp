// The stand-in for the host.
//
//     devenv FILE...         opens the files, to try the product by hand
//     devenv /play FILE      plays a transcript and fails when something else happens than is written there
//     devenv /write FILE     plays it and writes the answers that came into it
#include "NewUser.h"
#include "support/OwnDesktop.h"
#include <cstdio>
#include <shellapi.h>

static int Play(const TPath& file, bool write) {
    TakeOwnDesktop();
    Check(OleInitialize(nullptr));
    TNewUser user;
    TTranscript transcript(SplitLines(TTextFile::Load(file).Text), write ? TTranscript::Writes : TTranscript::Plays);
    bool good = THost().Play(transcript);
    std::error_code ignored;
    std::filesystem::remove_all(THost::Scratch(), ignored);
    if (write) SaveBytes(file, Utf8(JoinLines(transcript.Played(), L"\n")));
    return good && (write || transcript.AsWritten) ? 0 : 1;
}

int main() try {
    int count;
    wchar_t** arguments = CommandLineToArgvW(GetCommandLineW(), &count);
    std::wstring_view option = count > 2 ? arguments[1] : L"";
    if (option == L"/play" || option == L"/write") return Play(arguments[2], option == L"/write");
    Check(OleInitialize(nullptr));
    THost host;
    ShowWindow(GetActiveWindow(), SW_MAXIMIZE);
    host.Perform({{}, L"show tools", {}, {}});
    for (int i = 1; i < count; i++)
        host.Perform({{}, std::wstring(L"open ") + arguments[i], {}, {}});
    host.Run();
    return 0;
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
