#pragma once
#include "host/CommWindow.h"
#include "host/HostPrompts.h"
#include "host/IndexerControl.h"
#include "host/IntegrationOptions.h"
#include "host/SimpleMail.h"
#include "host/VSServices.h"
#include "product/Product.h"
#include "rtl/system/WindowsServices.h"
#include "shared/WindowsTicker.h"

// The product in its host: it starts with the first control of any kind and ends with the last one.
// Its members start in their order and end in reverse: first what answers for Windows and for the host.
class TVSIDEExpert {
public:
    TVSIDEExpert();
    static TVSIDEExpert* Get();   // null: not running

    // Throws in a host that the product does not know.
    void CheckHost() const;

private:
    struct TStart {
        TStart();
    } Start;
    TWindowsServices Services{L"Loomwright Source Atlas"};
    TWindowsTicker Ticker;

public:
    THostPrompts Prompts{::Prompts()};
    TVSIntegrationOptions IntegrationOptions;

private:
    const std::optional<THostKind> Host = GetHostVersion();
    TLWQVSMessageServer Messages;
    TVSModuleTexts ModuleTexts;
    TVSIDEServices IDEServices{Host.value_or(hkVS2003)};
    TLWQVSUseUnitsServices UseUnits;
    TVSHostOptions HostOptions{IntegrationOptions};
    TSimpleMail Mail;
    TVSIndexerServices IndexerServices;
    TVSIndexerInterface Indexer;

public:
    TProduct Product;

private:
    std::optional<TLWQStub> CommEndPoint;   // not in a host that the product does not know
};

bool IsUserThread();   // where the product runs, and where alone a command may come

// Whoever needs the product holds one of these.
class TProductUse {
public:
    TProductUse();
    ~TProductUse();
    TProductUse(const TProductUse&) = delete;
};
