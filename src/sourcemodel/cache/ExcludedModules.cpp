#include "sourcemodel/cache/ExcludedModules.h"
#include "rtl/settings/Registry.h"
#include "rtl/settings/Values.h"
#include "rtl/system/Services.h"
#include "rtl/text/Letters.h"
#include "shared/files/FileUtil.h"
#include <algorithm>

// The values "0", "1", … below the count. There may be gaps, and more than a count that was damaged can be trusted for.
static std::vector<int> Numbers(const TRegistryStore& store) {
    std::vector<int> numbers;
    int count = store.ReadInteger(L"", L"Count", 0);
    for (auto& ident : store.ReadSection(L""))
        if (int number = IntegerDef(ident, -1); number >= 0 && number < count) numbers.push_back(number);
    std::sort(numbers.begin(), numbers.end());
    return numbers;
}

void TExcludedModules::LoadExcludedModules() {
    if (ExcludedKey.empty()) return;
    TRegistryStore store(ExcludedKey);
    Names.Clear();
    bool bad = false;
    for (int number : Numbers(store)) {
        auto name = store.Find(L"", std::to_wstring(number));
        if (name)
            Names.Add(*name);
        else
            bad = true;
    }
    if (bad) Prompts().ShowError(L"Loomwright Source Atlas: Bad formatted ExcludedModules string value in registry");
}

void TExcludedModules::SaveExcludedModules() const {
    if (ExcludedKey.empty()) return;
    TRegistryStore store(ExcludedKey);
    for (auto& ident : store.ReadSection(L""))
        store.DeleteKey(L"", ident);
    for (int i = 0; i < Names.Count(); i++)
        store.WriteString(L"", std::to_wstring(i), Names[i]);
    store.WriteString(L"", L"Count", std::to_wstring(Names.Count()));
}

static bool HasName(const TLines& names, std::wstring_view name) {
    return std::ranges::any_of(names, [=](auto& each) { return SameLetters(each, name); });
}

bool TExcludedModules::ExcludeModule(const std::wstring& fileName) {
    LoadExcludedModules();   // another host may have changed them
    if (fileName.empty() || HasName(Names, fileName)) return false;
    Names.Add(fileName);
    SaveExcludedModules();
    return true;
}

bool TExcludedModules::IsExcluded(std::wstring_view fileName) const {
    return HasName(Names, fileName) || HasName(Names, ExtractFileNameOnly(fileName));
}
