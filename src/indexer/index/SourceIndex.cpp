#include "indexer/index/SourceIndex.h"
#include "indexer/IndexerServices.h"
#include "rtl/text/Format.h"

void TSourceIndex::Change(TScanState state, std::wstring message) {
    Now = state;
    Told = std::move(message);
    OnChange();
}

void TSourceIndex::CountDown() {
    const bool wanted = Options.AutoScan &&
                        (Options.AutoScanWithDebugger || !SourceIndexerServices().IsDebuggerRunning());
    if (!wanted || Now != ssNoIndex) return;
    SecondsLeft = Options.ScanDelay;
    Timer.SetEnabled(true);
    Change(ssCountingDown);
}

void TSourceIndex::Tick() {
    SecondsLeft--;
    if (SecondsLeft > 0) return Change(ssCountingDown, Format(L"Starting auto scan in %d seconds", SecondsLeft));
    try {
        Rebuild();
    } catch (const EError&) {}   // the user hasn't asked for anything
}

void TSourceIndex::Rebuild() {
    if (Scan) return;
    Timer.SetEnabled(false);
    if (Now == ssCountingDown) Change(ssNoIndex);
    const TScanFilter filter(Options);
    if (filter.Extensions.empty()) throw EZERavuvException(L"No (valid) file type mask defined");
    if (filter.Roots.empty()) throw EZERavuvException(L"Empty index scan filter - No files defined");
    Start();
}

void TSourceIndex::Start() {
    auto former = std::exchange(Index, std::make_shared<TWordIndex>());
    Now = ssNoIndex;
    Started = Clock().Ticks();
    Scan = std::make_unique<TSourceIndexerThread>(
        Options,
        TScanListener{.OnProgress =
                          [this](int file, int total, const std::wstring& name) {
                              Change(Now, Format(L"Scanning file %d of %d (%s)", file, total, name));
                          },
                      .OnDone = [this](const TScanResult& result) { Done(result); }},
        std::move(former));
    Change(ssScanning);
}

void TSourceIndex::Cancel() {
    if (Scan) {
        Scan->Cancel();
        Change(ssAborting, Told);
    } else if (Now == ssCountingDown) {
        Timer.SetEnabled(false);
        Change(ssNoIndex);
    }
}

void TSourceIndex::Done(const TScanResult& result) {
    Scan.reset();
    Index = result.Index;
    Change(result.Complete ? ssReady : ssAborted, Summary());
    OnDone();
}

std::wstring TSourceIndex::Summary() const {
    static constexpr const wchar_t* languages[] = {L"Plain text", L"Pascal", L"C#"};
    return Format(L"%d files, %d words [%s]  %s (%d ms)", Index->Files.size(), Index->WordCount(),
                  languages[Options.LanguageMode], Options.SearchPath, (Clock().Ticks() - Started).count());
}
