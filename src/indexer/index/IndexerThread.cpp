#include "indexer/index/IndexerThread.h"
#include "indexer/index/WordIndexBuilder.h"
#include "rtl/system/Threads.h"
#include "rtl/text/Format.h"
#include "rtl/text/Letters.h"
#include "rtl/text/TextFile.h"
#include "shared/files/DirectoryScanner.h"
#include "sourcemodel/cache/ModuleTexts.h"
#include <atomic>
#include <future>
#include <set>

using namespace std::chrono_literals;

namespace {

// The texts of those files that the host has open. Only the main thread can ask it, and asks for some files at a time: the
// user goes on typing, and the scan goes on reading.
class TOpenFiles {
    using TTexts = std::vector<std::pair<size_t, std::wstring>>;
    std::promise<TTexts> Promise;

public:
    explicit TOpenFiles(const TLines& files) : Files(files) {}
    std::future<TTexts> Answer = Promise.get_future();
    std::atomic<bool> Asking = false;   // the main thread will do so

    void AskForSome() {
        const auto end = Clock().Ticks() + 3ms;
        while (Next < Files.size() && Clock().Ticks() < end)
            AskFor(Next++);
        if (Next == Files.size() && !std::exchange(Answered, true)) Promise.set_value(std::move(Texts));
        Asking = false;
    }

private:
    void AskFor(size_t file) {
        try {
            if (!ModuleTexts().IsOpenInHost(Files[file])) return;
            if (auto text = ModuleTexts().ReadTextFromHost(Files[file])) Texts.emplace_back(file, std::move(*text));
        } catch (const std::exception&) {
            // The file on the disk has to do.
        }
    }

    const TLines Files;
    size_t Next = 0;
    TTexts Texts;
    bool Answered = false;
};

template <class F> void PostTo(const std::weak_ptr<TScanListener>& listener, F tell) {
    MainThread().Post([=] {
        if (auto alive = listener.lock()) tell(*alive);
    });
}

class TScan {
public:
    TScan(const TSourceIndexerScanOptions& options, std::weak_ptr<TScanListener> listener, std::stop_token stop)
        : Filter(options), Options(options), Listener(std::move(listener)), Stop(std::move(stop)) {}

    // true: the index has all files that can be read
    bool Run(TWordIndex& index) {
        Attempt([this] {
            FindFiles();
            ReadFiles();
            ReadOpenFiles();
        });
        if (Listener.expired()) return false;
        Attempt([&] { index = Builder.Finish(Options.CaseSensitive); });
        Attempt([&] { TellErrors(index.Errors); });
        Files.resize(FilesRead);
        index.Files = std::move(Files);
        return IsWhole && !Stop.stop_requested();
    }

private:
    void FindFiles();
    void ReadFiles();
    void TellProgress();
    void ReadOpenFiles();
    void AskForOpenFiles();
    void ReadWords(size_t file, const std::function<std::wstring()>& text);
    void TellErrors(TLines&) const;

    template <class F> void Attempt(F work) {
        try {
            work();
        } catch (const EAbort&) {
            IsWhole = false;   // it was asked to stop
        } catch (const std::exception&) {
            IsWhole = false;
            FatalError = std::current_exception();
        }
    }
    template <class F> void Post(F tell) { PostTo(Listener, tell); }
    void CheckStop() const {
        if (Stop.stop_requested()) throw EAbort();
    }

    const TScanFilter Filter;
    const TSourceIndexerScanOptions Options;
    const std::weak_ptr<TScanListener> Listener;
    const std::stop_token Stop;

    TLines Files, MissingFolders;
    size_t FilesRead = 0;
    bool IsWhole = true;
    // Their texts are made at the end: where memory is missing, there is none for a text either.
    std::exception_ptr FatalError;
    std::vector<std::exception_ptr> Errors;   // by file
    std::shared_ptr<TOpenFiles> OpenFiles;
    const std::shared_ptr<std::atomic<bool>> Telling = std::make_shared<std::atomic<bool>>(false);
    TWordIndexBuilder Builder;
};

void TScan::FindFiles() {
    std::set<std::wstring> known;   // a file can be reached by several ways
    TDirectoryScanner scanner;
    scanner.Recursive = Options.IncludeSubDirs;
    std::wstring root;
    scanner.OnSkipFolder = [&](const std::wstring& path) {
        CheckStop();
        return Filter.IsExcluded(path, root);
    };
    scanner.OnFile = [&](const std::wstring& path) {
        if (Filter.IsIndexed(path) && known.insert(LowerLetters(path)).second) Files.push_back(path);
        return true;
    };
    for (auto& folder : Filter.Roots) {
        CheckStop();
        root = folder;
        if (FolderExists(root))
            scanner.Scan(root);
        else
            MissingFolders.push_back(root);
    }
}

void TScan::ReadFiles() {
    OpenFiles = std::make_shared<TOpenFiles>(Files);
    Errors.resize(Files.size());
    for (; FilesRead < Files.size(); FilesRead++) {
        CheckStop();
        if (FilesRead % 20 == 0) {
            AskForOpenFiles();
            TellProgress();
        }
        ReadWords(FilesRead, [&] { return TTextFile::Load(Files[FilesRead]).Text; });
    }
}

// The main thread hears of the next step when it has dealt with the last one: it may have better things to do.
void TScan::TellProgress() {
    if (Telling->exchange(true)) return;
    Post(
        [file = int(FilesRead), total = int(Files.size()), name = Files[FilesRead], telling = Telling](auto& listener) {
            *telling = false;
            listener.OnProgress(file, total, name);
        });
}

// What is wrong with one file keeps none of the others out of the index.
void TScan::ReadWords(size_t file, const std::function<std::wstring()>& text) {
    try {
        Builder.ReadFile(file, text(), Options.LanguageMode, Stop);
        Errors[file] = nullptr;
    } catch (const EAbort&) {
        throw;
    } catch (const std::bad_alloc&) {
        IsWhole = false;
        Errors[file] = std::current_exception();
    } catch (const std::exception&) {
        Errors[file] = std::current_exception();
    }
}

void TScan::AskForOpenFiles() {
    if (!OpenFiles->Asking.exchange(true)) Post([files = OpenFiles](auto&) { files->AskForSome(); });
}

// What the user sees in the editor counts, saved or not.
void TScan::ReadOpenFiles() {
    while (OpenFiles->Answer.wait_for(10ms) != std::future_status::ready) {
        CheckStop();
        AskForOpenFiles();
    }
    for (auto& [file, text] : OpenFiles->Answer.get())
        ReadWords(file, [&text = text] { return std::move(text); });
}

std::wstring TextOf(const std::exception_ptr& error) {
    try {
        std::rethrow_exception(error);
    } catch (const std::bad_alloc&) {
        return L"Not enough memory";
    } catch (const std::exception& e) {
        return Wide(e.what());
    }
}

void TScan::TellErrors(TLines& lines) const {
    if (FatalError) lines.push_back(TextOf(FatalError));
    for (auto& folder : MissingFolders)
        lines.push_back(Format(L"%s - %s", folder, L"Folder not found"));
    for (size_t file = 0; file < Errors.size(); file++)
        if (Errors[file]) lines.push_back(Format(L"%s - %s", Files[file], TextOf(Errors[file])));
}

}

// The main thread never frees a large index, nor waits for that: the former one goes before this scan begins, and what the
// scan itself needed goes before the main thread hears of its end.
TSourceIndexerThread::TSourceIndexerThread(const TSourceIndexerScanOptions& options, TScanListener listener,
                                           std::shared_ptr<const TWordIndex> former)
    : Listener(std::make_shared<TScanListener>(std::move(listener))),
      Thread([options, listening = std::weak_ptr(Listener), index = std::make_shared<TWordIndex>(),
              former = std::move(former)](const std::stop_token& stop) mutable {
          former.reset();
          bool isComplete = false;
          Shielded([&] { isComplete = TScan(options, listening, stop).Run(*index); });
          TellSurely([&] {
              if (listening.expired()) return;
              PostTo(listening, [result = TScanResult{index, isComplete}](auto& alive) { alive.OnDone(result); });
          });
      }) {}
