// The stand-in for the host.
//
//     devenv FILE...         opens the files, to try the product by hand
//     devenv /new FILE...    the same, as somebody who has never used it
//     devenv /play FILE      plays a transcript and fails when something else happens than is written there
//     devenv /write FILE     plays it and writes the answers that came into it
//     devenv /random SEED STEPS SOURCES FOLDER [FLAGS]
//                            lets a random user work on copies of some sources that he makes in the folder (RandomUser.h).
//                            FLAGS: n the host reports changes at once, e its operations fail now and then, h it hides
//                            panes that are left
#include "NewUser.h"
#include "RandomUser.h"
#include "support/Crashes.h"
#include "support/OwnDesktop.h"
#include <cstdio>
#include <shellapi.h>

static void RemoveScratch() {
    std::error_code ignored;
    std::filesystem::remove_all(THost::Scratch(), ignored);
}

static int Play(const TPath& file, bool write) {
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
    host.Perform({{}, L"give 3", {L"IndentSize=2", L"InsertTabs=False"}, {}});   // as those who write Pascal have it
    ShowWindow(GetActiveWindow(), SW_MAXIMIZE);
    host.Perform({{}, L"show tools", {}, {}});
    for (auto* file : files)
        host.Perform({{}, std::wstring(L"open ") + file, {}, {}});
    host.Run();
}

static int WorkAtRandom(std::span<wchar_t*> words) {
    if (words.size() < 4) throw EError(L"devenv /random SEED STEPS SOURCES FOLDER [FLAGS]");
    const std::wstring_view flags = words.size() > 4 ? words[4] : L"";
    TNewUser user;
    TNewUser::PlaysTranscript();
    const int faults = TRandomUser({.Seed = unsigned(std::stoi(words[0])),
                                    .Steps = std::stoi(words[1]),
                                    .Sources = words[2],
                                    .Folder = words[3],
                                    .IsToldAtOnce = flags.find('n') != flags.npos,
                                    .Fails = flags.find('e') != flags.npos,
                                    .Hides = flags.find('h') != flags.npos})
                           .Work();
    RemoveScratch();
    return faults ? 1 : 0;
}

int main() try {
    int count;
    wchar_t** arguments = CommandLineToArgvW(GetCommandLineW(), &count);
    const std::wstring_view option = count > 2 ? arguments[1] : L"";
    const std::span words(arguments + 1, arguments + count);
    if (option == L"/play" || option == L"/write" || option == L"/random") {
        EndAtCrashes();
        TakeOwnDesktop();
        Check(OleInitialize(nullptr));
        return option == L"/random" ? WorkAtRandom(words.subspan(1)) : Play(arguments[2], option == L"/write");
    }
    if (option != L"/new") {
        Work(words);
        return 0;
    }
    {
        TNewUser user;
        Work(words.subspan(1));
    }
    RemoveScratch();
    return 0;
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
