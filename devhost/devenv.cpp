// The stand-in for the host.
//
//     devenv FILE...         opens the files, to try the product by hand
//     devenv /new FILE...    the same, as somebody who has never used it
//     devenv /play FILE      plays a transcript and fails when something else happens than is written there
//     devenv /write FILE     plays it and writes the answers that came into it
#include "NewUser.h"
#include "support/OwnDesktop.h"
#include <cstdio>
#include <shellapi.h>

static void RemoveScratch() {
    std::error_code ignored;
    std::filesystem::remove_all(THost::Scratch(), ignored);
}

static int Play(const TPath& file, bool write) {
    TakeOwnDesktop();
    Check(OleInitialize(nullptr));
    TNewUser user;
    TNewUser::PlaysTranscript();
    TTranscript transcript(SplitLines(TTextFile::Load(file).Text), write ? TTranscript::Writes : TTranscript::Plays);
    bool good = THost().Play(transcript);
    RemoveScratch();
    if (write) SaveBytes(file, Utf8(JoinLines(transcript.Played(), L"\n")));
    return good && (write || transcript.AsWritten) ? 0 : 1;
}

static void Work(std::span<wchar_t*> files) {
    Check(OleInitialize(nullptr));
    THost host;
    ShowWindow(GetActiveWindow(), SW_MAXIMIZE);
    host.Perform({{}, L"show tools", {}, {}});
    for (auto* file : files)
        host.Perform({{}, std::wstring(L"open ") + file, {}, {}});
    host.Run();
}

int main() try {
    int count;
    wchar_t** arguments = CommandLineToArgvW(GetCommandLineW(), &count);
    std::wstring_view option = count > 2 ? arguments[1] : L"";
    if (option == L"/play" || option == L"/write") return Play(arguments[2], option == L"/write");
    const std::span files(arguments + 1, arguments + count);
    if (option != L"/new") {
        Work(files);
        return 0;
    }
    {
        TNewUser user;
        Work(files.subspan(1));
    }
    RemoveScratch();
    return 0;
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
