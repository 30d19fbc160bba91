#include "shared/xml/XmlMerge.h"
#include "rtl/system/SharedFiles.h"
#include "rtl/text/Letters.h"
#include <map>

using TKey = std::pair<std::wstring, std::wstring>;
using TPlaces = std::map<TKey, TXMLElement*>;

static TKey KeyOf(const TXMLElement& element) {
    return {LowerLetters(element.Name), LowerLetters(element.Attributes.Value(L"name"))};
}

static TPlaces PlacesIn(const TXMLElement& parent) {
    TPlaces places;
    for (auto& child : parent.Children())
        places.try_emplace(KeyOf(*child), child.get());
    return places;
}

static TXMLElement* Find(const TPlaces& places, const TXMLElement& element) {
    const auto found = places.find(KeyOf(element));
    return found == places.end() ? nullptr : found->second;
}

static bool AreEqual(const TXMLElement& a, const TXMLElement& b) {
    return a.Text == b.Text && a.Attributes == b.Attributes &&
           std::equal(a.Children().begin(), a.Children().end(), b.Children().begin(), b.Children().end(),
                      [](auto& one, auto& other) { return KeyOf(*one) == KeyOf(*other) && AreEqual(*one, *other); });
}

static void AddCopy(TXMLElement& parent, const TXMLElement& element) {
    auto& copy = element.IsElement() ? parent.AddChild(element.Name) : parent.AddText(element.Text);
    copy.Attributes = element.Attributes;
    for (auto& child : element.Children())
        AddCopy(copy, *child);
}

void MergeXml(TXMLElement& mine, const TXMLElement& before, const TXMLElement& file) {
    if (mine.Text == before.Text) mine.Text = file.Text;
    if (mine.Attributes == before.Attributes) mine.Attributes = file.Attributes;
    const auto inMine = PlacesIn(mine), inBefore = PlacesIn(before), inFile = PlacesIn(file);
    for (auto& [key, child] : inMine) {
        auto* former = Find(inBefore, *child);
        const bool isDeletedThere = former && !inFile.contains(key);
        if (isDeletedThere && AreEqual(*child, *former)) mine.RemoveChild(*child);
    }
    for (auto& child : file.Children()) {
        auto* own = Find(inMine, *child);
        auto* former = Find(inBefore, *child);
        if (own && former) MergeXml(*own, *former, *child);
        if (!own && !former) AddCopy(mine, *child);
    }
}

void SaveMerged(const TPath& path, TXMLDocument& mine, std::wstring_view before) {
    const TSharedFilesLock alone;
    TXMLDocument file, former;
    try {
        if (FileExists(path)) TXMLFiler::LoadFromFile(path, file);
    } catch (const EInOutError&) {
        throw;                  // it may be a good file that another program holds
    } catch (const EError&) {   // saving sets it aside
    }
    TXMLFiler::LoadFromText(before, former);
    if (SameText(file.Name, mine.Name)) MergeXml(mine, former, file);
    TXMLFiler::SaveToFile(path, mine);
}
