#pragma once
#include "indexer/index/ScanOptions.h"
#include "indexer/index/WordIndex.h"
#include <functional>
#include <memory>
#include <thread>

struct TScanResult {
    std::shared_ptr<const TWordIndex> Index;   // of the files that were read
    bool Complete = false;                     // else it was cancelled, or an error has ended it
};

// Both are called on the main thread.
struct TScanListener {
    std::function<void(int file, int total, const std::wstring& fileName)> OnProgress;
    std::function<void(TScanResult)> OnDone;   // may destroy the scan
};

// Reads all files below some folders and makes a word index of them, on a thread of its own. When it is destroyed it ends
// within moments, and nobody hears of it again.
class TSourceIndexerThread {
public:
    TSourceIndexerThread(const TSourceIndexerScanOptions&, TScanListener,
                         std::shared_ptr<const TWordIndex> former = {});   // frees that one: two would need much memory
    ~TSourceIndexerThread() { Listener.reset(); }
    void Cancel() { Thread.request_stop(); }   // it delivers what it has

private:
    std::shared_ptr<TScanListener> Listener;   // what the thread posts looks whether it is still there
    std::jthread Thread;
};
