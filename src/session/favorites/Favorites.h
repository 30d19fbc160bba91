#pragma once
#include "rtl/system/Services.h"
#include "rtl/text/Letters.h"
#include "session/history/BookMarks.h"
#include <map>
#include <set>

class TXMLElement;

struct TModuleFavorites {
    std::vector<TLWQCodeItemBookMark> Items;
    TClock::TTime LastUsed;
};

// The entities that the user has marked as his favourites, from one run to the next.
class TLWQFavoritesStore : public TService<TLWQFavoritesStore> {
public:
    // Marks the favourites in a module's model, and nothing else. When the model isn't whole, they may be missing there and
    // are kept nevertheless.
    void ApplyToModule(const std::wstring& fileName, TModuleItem&, bool isWhole);
    void UpdateModule(const std::wstring& fileName, TModuleItem&, bool isWhole);   // takes what is marked there

    void EraseModule(const std::wstring& fileName);
    void Clear();

    struct TOrder {
        bool operator()(const std::wstring& a, const std::wstring& b) const { return CompareLetters(a, b) < 0; }
    };
    using TModules = std::map<std::wstring, TModuleFavorites, TOrder>;   // by full file name
    const TModules& Modules() const { return All; }

    static constexpr int Missing = -1;   // the line of a favourite that its module doesn't have now

    static std::wstring GetFileName();
    void LoadFromFile();
    void SaveToFile();   // only what has changed here: another host may have saved the marks of other modules meanwhile

private:
    static TModules ReadFile();
    TModules ForFile() const;
    void DropOld(TModules&) const;

    TModules All;
    TClock::TTime Oldest;                     // use of a module that still counts
    std::set<std::wstring, TOrder> Changed;   // modules, since they were read or saved
};
inline TLWQFavoritesStore& FavoritesStore() { return TLWQFavoritesStore::Get(); }

// Calls the function for each entity of a module that can be a favourite.
template <class F> void ForEntities(TCodeItem& container, const F& take) {
    for (auto& child : container.Children) {
        if (EntityKinds.Has(child->Kind)) take(*child);
        if (NameScopeKinds.Has(child->Kind)) ForEntities(*child, take);
    }
}
