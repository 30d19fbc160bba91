#pragma once
#include "rtl/system/Services.h"

// What the indexer asks of its host, beyond what everybody can ask of the front editor. The plain one has no host: files are
// searched, but nothing can be opened.
struct ISourceIndexerServices : TService<ISourceIndexerServices> {
    virtual ~ISourceIndexerServices() = default;
    virtual bool CanOpenFiles() const { return false; }
    virtual void ShowIndexerWindow() {}
    virtual std::wstring GetTopModule() { return {}; }           // the file in the front editor
    virtual std::wstring GetRegistryKey() const { return {}; }   // of the indexer's settings; empty: they are not kept
    virtual bool IsDebuggerRunning() const { return false; }     // and watches the host itself
};
inline ISourceIndexerServices& SourceIndexerServices() { return ISourceIndexerServices::Get(); }
