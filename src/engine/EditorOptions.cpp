#include "engine/EditorOptions.h"
#include <array>

TModuleEditorOptions::TModuleEditorOptions(TSourceLanguageKind language) : Language(language) {}

void TModuleEditorOptions::EnableAutoIDESync() {
    CanAutoIDESync = true;
    AutoIDESync = true;
}

bool TModuleEditorOptions::IsToDoLine(std::wstring_view line) const {
    const auto pattern = TrimView(*ToDoText);
    line = TrimView(line);
    const size_t firstMacro = pattern.find(L"<!");
    const size_t lastMacroEnd = pattern.rfind(L"!>");
    if (firstMacro == pattern.npos || lastMacroEnd == pattern.npos) return !line.empty() && line == pattern;
    const auto before = pattern.substr(0, firstMacro);
    const auto behind = pattern.substr(lastMacroEnd + 2);
    return !before.empty() && line.starts_with(before) && line.ends_with(behind);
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
