#include "rtl/settings/Values.h"
#include "rtl/system/SharedFiles.h"
#include "rtl/text/Format.h"
#include "session/favorites/Favorites.h"
#include "session/history/HistoryOptions.h"
#include "shared/files/Paths.h"
#include "shared/text/WordScanner.h"
#include "shared/xml/XmlFiles.h"

static constexpr auto DocumentType = L"lwq.favorties";   // as it has always been spelt

std::wstring TLWQFavoritesStore::GetFileName() { return ProductLocalAppDataDir() + L"LWQ-Favorites.xml"; }

// Days as texts: 31:12:2009

static std::wstring TextOfDay(TClock::TTime time) {
    const std::chrono::year_month_day day{std::chrono::floor<std::chrono::days>(time)};
    return Format(L"%.2d:%.2d:%.4d", unsigned(day.day()), unsigned(day.month()), int(day.year()));
}

static TClock::TTime DayOfText(const std::wstring& text) {
    auto parts = SplitToStrings(text, L":");
    parts.resize(3);
    auto part = [&](size_t i) { return IntegerDef(parts[i], 0); };
    const std::chrono::year_month_day day{std::chrono::year(part(2)), std::chrono::month(unsigned(part(1))),
                                          std::chrono::day(unsigned(part(0)))};
    return day.ok() ? TClock::TTime(std::chrono::sys_days(day)) : Clock().Now();
}

// Reading

static TLWQCodeItemBookMark ReadFavorite(const TDictionary& attributes) {
    TLWQCodeItemBookMark favorite;
    FromText(attributes.Value(L"type"), favorite.Kind);
    favorite.Name = attributes.Value(L"name");
    favorite.Container = attributes.Value(L"container");
    favorite.Signature = attributes.Value(L"signature");
    favorite.Params = attributes.Value(L"params");
    favorite.Line = attributes.ValueAsIntDef(L"line", TLWQFavoritesStore::Missing);
    favorite.HasImplementation = true;   // of a routine the declaration is marked, and only that is shown
    return favorite;
}

static void ReadModule(const TXMLElement& element, TLWQFavoritesStore::TModules& modules) {
    const auto [module, isNew] = modules.try_emplace(element.Attributes.Value(L"name"));
    if (!isNew) return;
    module->second.LastUsed = DayOfText(element.Attributes.Value(L"date"));
    for (auto& child : element.Children()) {
        auto favorite = ReadFavorite(child->Attributes);
        if (favorite.Kind != ckNone) module->second.Items.push_back(std::move(favorite));
    }
}

TLWQFavoritesStore::TModules TLWQFavoritesStore::ReadFile() {
    TModules modules;
    const auto fileName = GetFileName();
    if (!FileExists(fileName)) return modules;
    try {
        TXMLDocument document;
        TXMLFiler::LoadFromFile(fileName, document);
        auto* root = document.GetRootElement(DocumentType, L"favorites");
        if (!root) throw EZERavuvException(Format(L"%s is not a valid favorites document", fileName));
        for (auto& child : root->Children())
            if (child->IsElement(L"module")) ReadModule(*child, modules);
    } catch (const EInOutError&) {
        throw;   // it may be a good file that another program holds: nothing must be saved over it
    } catch (const EError& error) {
        SetAside(fileName);
        Prompts().ShowError(Format(L"%s\r\nIt is kept as %s.bad", error.Message(), fileName));
    }
    return modules;
}

// A clock that is far ahead in one run must cost nobody his favorites: then the file was written long before.
void TLWQFavoritesStore::LoadFromFile() {
    const auto written = FileTimes().Modified(GetFileName());
    const auto today = Clock().Now();
    Oldest = std::min(today, written.value_or(today)) - std::chrono::days(HistoryOptions().ExpirationDays);
    All = ReadFile();
    DropOld(All);
    Changed.clear();
}

void TLWQFavoritesStore::DropOld(TModules& modules) const {
    std::erase_if(modules, [this](auto& module) { return module.second.LastUsed < Oldest; });
}

// Writing

static void WriteFavorite(const TLWQCodeItemBookMark& favorite, TDictionary& attributes) {
    attributes.AddIfNotEmpty(L"name", favorite.Name);
    attributes.AddIfNotEmpty(L"container", favorite.Container);
    attributes.AddIfNotEmpty(L"signature", favorite.Signature);
    attributes.AddIfNotEmpty(L"params", favorite.Params);
    attributes.AddInt(L"line", favorite.Line);
    attributes.Add(L"type", ToText(favorite.Kind));
}

TLWQFavoritesStore::TModules TLWQFavoritesStore::ForFile() const {
    auto modules = ReadFile();
    for (auto& [fileName, module] : All) {
        auto kept = modules.find(fileName);
        if (Changed.contains(fileName))
            modules[fileName] = module;
        else if (kept != modules.end())
            kept->second.LastUsed = std::max(kept->second.LastUsed, module.LastUsed);
    }
    for (auto& fileName : Changed)
        if (auto module = modules.find(fileName); module != modules.end())
            std::erase_if(module->second.Items, [](auto& favorite) { return favorite.Line == Missing; });
    std::erase_if(modules, [this](auto& module) {
        return module.second.Items.empty() || (Changed.contains(module.first) && !All.contains(module.first));
    });
    DropOld(modules);
    return modules;
}

void TLWQFavoritesStore::SaveToFile() {
    const TSharedFilesLock alone;
    const auto modules = ForFile();
    if (modules.empty()) {
        RemoveFile(GetFileName());
        return;
    }
    TXMLDocument document(DocumentType);
    auto& root = document.AddChild(L"favorites");
    for (auto& [fileName, module] : modules) {
        auto& element = root.AddChild(L"module");
        element.Attributes.Add(L"name", fileName);
        element.Attributes.Add(L"date", TextOfDay(module.LastUsed));
        for (auto& favorite : module.Items)
            WriteFavorite(favorite, element.AddChild(L"favorite").Attributes);
    }
    TXMLFiler::SaveToFile(GetFileName(), document);
    Changed.clear();
}
