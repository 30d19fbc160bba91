#include "engine/EditorOptions.h"
#include <array>

TModuleEditorOptions::TModuleEditorOptions(TSourceLanguageKind language) : Language(language) {}

void TModuleEditorOptions::EnableAutoIDESync() {
    CanAutoIDESync = true;
    AutoIDESync = true;
}

std::vector<TPublished> TModuleEditorOptions::Published() {
    auto all = TOptionSet::Published();
    for (auto& property : all) {
        if (property.Name == L"AutoIDESync") property.Stored = [this] { return CanAutoIDESync; };
        if (property.Name == L"ExplicitlyImplementInterfaces")
            property.Stored = [this] { return Language == lanCSharp; };
    }
    return all;
}

namespace {
struct TLanguageOptions {
    TModuleEditorOptions::TMake Make = nullptr;
    std::unique_ptr<TModuleEditorOptions> Options;
};
TLanguageOptions& OptionsOf(TSourceLanguageKind language) {
    static std::array<TLanguageOptions, 3> all;
    return all.at(language);
}
}

void TModuleEditorOptions::Register(TSourceLanguageKind language, TMake make) { OptionsOf(language) = {make, nullptr}; }

TModuleEditorOptions& TModuleEditorOptions::ForLanguage(TSourceLanguageKind language) {
    auto& [make, options] = OptionsOf(language);
    if (!options) options = make ? make() : std::make_unique<TModuleEditorOptions>(language);
    return *options;
}
