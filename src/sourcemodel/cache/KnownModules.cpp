#include "sourcemodel/cache/KnownModules.h"
#include "rtl/system/Services.h"
#include "rtl/system/Threads.h"
#include "rtl/text/Format.h"
#include "shared/files/Paths.h"
#include "shared/xml/XmlMerge.h"
#include "sourcemodel/model/CodeItems.h"
#include <algorithm>
#include <mutex>

static constexpr std::wstring_view LanguageNames[] = {L"", L"pascal", L"C#"};

static TSourceLanguageKind LanguageKindOfName(std::wstring_view name) {
    for (auto language : {lanPascal, lanCSharp})
        if (SameText(name, LanguageNames[language])) return language;
    return lanUndefined;
}

void TKnownModule::SetDisabled(bool value) {
    Disabled = value;
    if (value) Types.Clear();
}

std::wstring TKnownModulesCache::KnownModulesFileName() const {
    return ProductLocalAppDataDir() + CacheName + L"_known_modules.xml";
}

void TKnownModulesCache::Clear() {
    All = {};
    ExcludedPackages.Clear();
}

// Reading

// The thread may outlive the cache.
struct TKnownModulesCache::TReading {
    TKnownModulesCache Result;
    std::wstring Error;
    std::mutex Lock;
    bool Wanted = true;
};

TKnownModulesCache::~TKnownModulesCache() {
    if (!Reading) return;
    std::lock_guard lock(Reading->Lock);
    Reading->Wanted = false;
}

void TKnownModulesCache::Load() {
    if (Loaded || Reading) return;
    if (auto error = Read(KnownModulesFileName()); !error.empty()) Prompts().ShowError(error);
}

void TKnownModulesCache::LoadInBackground() {
    if (Loaded || Reading) return;
    Reading = std::make_shared<TReading>();
    std::thread([this, reading = Reading, fileName = KnownModulesFileName()] {
        Shielded([&] { reading->Error = reading->Result.Read(fileName); });
        TellSurely([&] {
            std::lock_guard lock(reading->Lock);
            if (!reading->Wanted) return;
            MainThread().Post([this, reading] {
                if (reading->Wanted) TakeOver(*reading);
            });
        });
    }).detach();
}

void TKnownModulesCache::TakeOver(TReading& reading) {
    All = std::move(reading.Result.All);
    ExcludedPackages = std::move(reading.Result.ExcludedPackages);
    Saved = std::move(reading.Result.Saved);
    Loaded = reading.Result.Loaded;
    if (!reading.Error.empty()) Prompts().ShowError(reading.Error);
    Reading.reset();
}

std::wstring TKnownModulesCache::Read(const std::wstring& fileName) {
    try {
        LoadFromFile(fileName);
    } catch (const EInOutError& e) {   // it may be a good file: it is not overwritten, unless it can be read later
        return e.Message();
    } catch (const std::exception& e) {
        Loaded = true;
        return Wide(e.what());
    }
    Loaded = true;
    return {};
}

void TKnownModulesCache::LoadFromFile(const std::wstring& fileName) {
    TXMLDocument document(L"modulecache");
    if (!FileExists(fileName)) {
        Write(document);
        Saved = TXMLFiler::SaveToText(document);
        return;
    }
    TXMLFiler::LoadFromFile(fileName, document);
    auto* root = document.GetRootElement(L"modulecache", L"modules");
    if (!root) throw EZERavuvException(Format(L"File %s is not a valid module cache file", fileName));
    Clear();
    for (auto& child : root->Children()) {
        auto name = child->Attributes.Value(L"name");
        if (name.empty()) continue;
        if (child->IsElement(L"module"))
            ReadModule(*child);
        else if (child->IsElement(L"pkgmodule") && child->Attributes.ValueAsBoolDef(L"disabled", false))
            ExcludedPackages.Add(name);
    }
    Saved = TXMLFiler::SaveToText(document);
}

static std::vector<TCachedTypeItem> ReadTypes(const TXMLElement& element, TSourceLanguageKind language) {
    std::vector<TCachedTypeItem> types;
    for (auto& child : element.Children()) {
        const auto kind = TextToClassKind(child->Name, language);
        if (!kind) continue;
        auto& attributes = child->Attributes;
        types.push_back({attributes.Value(L"name"), ClassKindToItemKind(kind), attributes.Value(L"ancestor"),
                         SplitDelimited(attributes.Value(L"interfaces")), attributes.Value(L"scope")});
    }
    return types;
}

void TKnownModulesCache::ReadModule(const TXMLElement& element) {
    auto fileName = element.Attributes.Value(L"name");
    bool disabled = element.Attributes.ValueAsBoolDef(L"disabled", false);
    if (!disabled && !FileExists(fileName)) return;
    auto language = LanguageKindOfName(element.Attributes.Value(L"language"));
    auto& module = ModuleOf(fileName, language);
    module.Disabled = disabled;
    if (auto* types = disabled ? nullptr : element.FindChild(L"types"))
        module.Types.Assign(ReadTypes(*types, language));
}

TKnownModule& TKnownModulesCache::ModuleOf(const std::wstring& fileName, TSourceLanguageKind language) {
    return All[language]
        .try_emplace(fileName, TKnownModule{TCachedTypeList(LanguageOfKind(language).CaseSensitive)})
        .first->second;
}

// Writing

void TKnownModulesCache::UpdateModule(const std::wstring& fileName, const TModuleItem& item) {
    auto& module = ModuleOf(fileName, item.GetLanguageKind());
    std::vector<TCachedTypeItem> types;
    if (!module.Disabled)
        for (auto* type : item.AllItems())
            if (type->Kind == ckClass || type->Kind == ckInterface) types.push_back(CachedTypeOf(*type));
    module.Types.Assign(std::move(types));
}

void TKnownModulesCache::SaveIfAny() {
    if (!Loaded) return;
    TXMLDocument document(L"modulecache");
    Write(document);
    auto text = TXMLFiler::SaveToText(document);
    if (text == Saved) return;
    try {
        SaveMerged(KnownModulesFileName(), document, Saved);
        Saved = std::move(text);
    } catch (const EError& e) {
        Prompts().ShowError(e.Message());
    }
}

static void WriteTypes(const TCachedTypeList& types, TSourceLanguageKind language, TXMLElement& parent) {
    for (auto& type : types.Items()) {
        auto& attributes = parent.AddChild(ClassKindToText(ItemKindToClassKind(type.Kind), language)).Attributes;
        attributes.Add(L"name", type.Name);
        attributes.AddIfNotEmpty(L"interfaces", JoinDelimited(type.Interfaces));
        attributes.Add(L"ancestor", type.Ancestor);
        attributes.AddIfNotEmpty(L"scope", type.Scope);
    }
}

void TKnownModulesCache::Write(TXMLDocument& document) const {
    auto& root = document.AddChild(L"modules");
    for (auto language : {lanUndefined, lanPascal, lanCSharp})
        for (auto& [fileName, module] : All[language]) {
            if (!module.Disabled && module.Types.Items().empty()) continue;
            auto& element = root.AddChild(L"module");
            element.Attributes.Add(L"name", fileName);
            element.Attributes.Add(L"language", LanguageNames[language]);
            if (module.Disabled)
                element.Attributes.AddBool(L"disabled", true);
            else
                WriteTypes(module.Types, language, element.AddChild(L"types"));
        }
    for (auto& name : ExcludedPackages) {
        auto& attributes = root.AddChild(L"pkgmodule").Attributes;
        attributes.Add(L"name", name);
        attributes.AddBool(L"disabled", true);
    }
}

// Finding

std::wstring TKnownModulesCache::FindDeclaringModule(TSourceLanguageKind language, std::wstring_view name,
                                                     TCodeItems kinds) const {
    for (auto& [fileName, module] : All[language])
        if (module.Types.HasTypeOfKinds(name, kinds)) return fileName;
    return {};
}

void TKnownModulesCache::FindTypes(TSourceLanguageKind language, std::wstring_view name, TCodeItems kinds,
                                   TTypeSearch search, TTypeLocationList& found) const {
    auto same = [&](auto& other) { return LanguageOfKind(language).SameIdentifier(other, name); };
    for (auto& [fileName, module] : All[language]) {
        if (found.FindModule(fileName) >= 0) continue;
        auto add = [&, &file = fileName](auto& type) { found.push_back({type, file}); };
        if (search == tsByName) {
            if (auto* type = module.Types.FindTypeOfKinds(name, kinds)) add(*type);
        } else
            for (auto& type : module.Types.Items())
                if (search == tsByAncestor ? same(type.Ancestor)
                                           : std::any_of(type.Interfaces.begin(), type.Interfaces.end(), same))
                    add(type);
    }
}
