#pragma once
#include "rtl/system/Files.h"
#include "sourcemodel/model/CodeItemModel.h"
#include <array>
#include <map>

class TXMLDocument;
class TXMLElement;

// What an earlier run has found in a file.
struct TKnownModule {
    TCachedTypeList Types;
    bool Disabled = false;   // by the user: its types are neither kept nor found
    void SetDisabled(bool);
};
using TKnownModulesList = std::map<std::wstring, TKnownModule, TNoCase>;   // by full file name

// The classes and interfaces of modules that were current once, kept from one run of the host to the next.
class TKnownModulesCache {
public:
    TKnownModulesCache() { ExcludedPackages.SetSorted(true); }
    ~TKnownModulesCache();
    TKnownModulesCache(const TKnownModulesCache&) = delete;

    std::wstring CacheName;   // before the name of the file: each version of the host has its own
    TStringList ExcludedPackages;

    std::wstring KnownModulesFileName() const;
    void Load();   // once; what is wrong with the file is told to the user
    // Each module is looked for, also on a server that doesn't answer: another thread does that, and nobody waits for it.
    // Until it is done nothing is known, and nothing saved.
    void LoadInBackground();
    void SaveIfAny();   // what has changed here: another host may have saved meanwhile
    void UpdateModule(const std::wstring& fileName, const TModuleItem&);
    void Clear();

    TKnownModulesList& Modules(TSourceLanguageKind language) { return All[language]; }

    // empty: none
    std::wstring FindDeclaringModule(TSourceLanguageKind, std::wstring_view name, TCodeItems kinds) const;
    // Adds to the locations, but not of files that are there already: who found those knew more.
    void FindTypes(TSourceLanguageKind, std::wstring_view name, TCodeItems kinds, TTypeSearch,
                   TTypeLocationList&) const;

private:
    struct TReading;
    std::wstring Read(const std::wstring& fileName);   // what is wrong with it
    void TakeOver(TReading&);
    void LoadFromFile(const std::wstring& fileName);
    void ReadModule(const TXMLElement&);
    TKnownModule& ModuleOf(const std::wstring& fileName, TSourceLanguageKind);
    void Write(TXMLDocument&) const;

    std::array<TKnownModulesList, 3> All;
    std::wstring Saved;   // as it was read or saved here
    bool Loaded = false;
    std::shared_ptr<TReading> Reading;   // that another thread does now
};
