#pragma once
#include "indexer/index/IndexerThread.h"
#include "rtl/system/Event.h"
#include "shared/Timers.h"

enum TScanState : uint8_t { ssNoIndex, ssCountingDown, ssScanning, ssAborting, ssAborted, ssReady };

// The word index of the user's sources. It is built anew when he wants it, or by itself some time after the start.
class TSourceIndex {
public:
    TSourceIndexerScanOptions Options;

    void CountDown();   // to the scan, if the user wants one at the start
    void Rebuild();     // raises what is wrong with the options
    void Cancel();      // the countdown, or the scan: what was read until then can be searched

    TScanState State() const { return Now; }
    bool IsScanning() const { return Scan != nullptr; }
    bool CanCancel() const { return Now == ssCountingDown || Now == ssScanning; }
    const std::wstring& Message() const { return Told; }   // how far it is, or what has come of it
    const TWordIndex& Words() const { return *Index; }     // none while they are collected

    TEvent<> OnChange;   // of the state or the message
    TEvent<> OnDone;     // there are other words

private:
    void Change(TScanState, std::wstring message = {});
    void Tick();
    void Start();
    void Done(const TScanResult&);
    std::wstring Summary() const;

    TScanState Now = ssNoIndex;
    std::wstring Told;
    std::shared_ptr<const TWordIndex> Index = std::make_shared<TWordIndex>();
    std::chrono::milliseconds Started{};
    int SecondsLeft = 0;
    TIntervalTimer Timer{[this] { Tick(); }};
    std::unique_ptr<TSourceIndexerThread> Scan;
};
