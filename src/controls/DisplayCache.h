#pragma once
#include "sourcemodel/model/CodeItem.h"
#include "sourcemodel/services/PascalCodeItemSort.h"
#include "ui/Pictures.h"

// An entity as a row of a list. Its texts are those of the item.
struct TCacheItem {
    explicit TCacheItem(TCodeItem&);
    TCodeItem* Item;   // of an implementation its declaration
    TMemberCategory Category;
    TPicture Picture = TPicture::None;
    TPicture Visibility = TPicture::None;
    TPicture Info = TPicture::None;   // binding, access and the like
    int Level = 0;                    // of a routine in others
    bool Indented = false;            // it belongs to a row above
    bool NameOnly = false;            // its signature would say nothing new
    std::wstring Text() const;
};

// The rows of a list of members: the explorer's, the member search, the rearrange dialogs.
class TDisplayCache {
public:
    explicit TDisplayCache(TSourceLanguageKind language = lanPascal) : Language(language) {}

    std::vector<TCacheItem> Rows;
    TCacheItem& Add(TCodeItem& item) { return Rows.emplace_back(item); }
    TCacheItem& Insert(size_t row, TCodeItem& item) { return *Rows.emplace(Rows.begin() + long(row), item); }
    int IndexOfItem(const TCodeItem*) const;   // or -1

    TSourceLanguageKind Language;
    TMemberOrder SortMode = moCode;
    TDetailsSortOptions SortOptions;
    bool FavoritesFirst = true;
    bool ReverseVisibility = false;   // public rows first, as in a Pascal module
    void Sort();                      // nothing in the order of the source

private:
    int Compare(const TCacheItem&, const TCacheItem&) const;
    int ComparePascal(const TCacheItem&, const TCacheItem&) const;
    void GroupAccessors();
};

// The property or event that a member serves, as a reader of the list sees it; else null.
TCodeItem* ServedProperty(const TCodeItem&);
