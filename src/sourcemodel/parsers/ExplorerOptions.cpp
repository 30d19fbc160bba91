#include "sourcemodel/parsers/ExplorerOptions.h"
#include "sourcemodel/languages/Languages.h"
#include <algorithm>

TExplorerSettings TModuleExplorerOptions::Get() const {
    std::lock_guard lock(ParsingLock());
    return Settings;
}

void TModuleExplorerOptions::Set(TExplorerSettings settings) {
    std::lock_guard lock(ParsingLock());
    Settings = std::move(settings);
}

bool TModuleExplorerOptions::HasExtension(std::wstring_view extension) const {
    std::lock_guard lock(ParsingLock());
    auto& all = Settings.FileExtensions;
    return std::any_of(all.begin(), all.end(), [&](auto& one) { return SameText(one, extension); });
}

std::wstring TModuleExplorerOptions::GetFileExtensions() const {
    std::wstring text;
    for (auto& extension : Get().FileExtensions)
        text += (text.empty() ? L"" : L";") + extension;
    return text;
}

void TModuleExplorerOptions::SetFileExtensions(std::wstring_view text) {
    TLines extensions;
    while (!text.empty()) {
        size_t end = std::min(text.size(), text.find_first_of(L",;"));
        std::wstring extension = Trim(text.substr(0, end));
        if (extension.starts_with(L'*')) extension.erase(0, 1);
        if (extension.starts_with(L'.')) extension.erase(0, 1);
        if (extension = Trim(extension); !extension.empty()) extensions.push_back(extension);
        text.remove_prefix(std::min(text.size(), end + 1));
    }
    std::lock_guard lock(ParsingLock());
    Settings.FileExtensions = std::move(extensions);
}

template <class T> TPublished TModuleExplorerOptions::Option(std::wstring name, T TExplorerSettings::*field) {
    return Property(
        std::move(name), [this, field] { return Get().*field; },
        [this, field](const T& value) {
            std::lock_guard lock(ParsingLock());
            Settings.*field = value;
        });
}

std::vector<TPublished> TModuleExplorerOptions::Published() {
    return {
        Option(L"CommentAssociationMode", &TExplorerSettings::CommentAssociationMode),
        Option(L"CommentSignature", &TExplorerSettings::CommentSignature),
        Option(L"CompressParams", &TExplorerSettings::CompressParams),
        Option(L"DetailedMetaDataHints", &TExplorerSettings::DetailedMetaDataHints),
        Option(L"EmptyLineUnassociatesComment", &TExplorerSettings::EmptyLineUnassociatesComment),
        Property(
            L"FileExtensions", [this] { return GetFileExtensions(); },
            [this](const auto& text) { SetFileExtensions(text); }),
    };
}

namespace {
// Two of its options are those of the language itself.
class TCSharpExplorerOptions : public TModuleExplorerOptions {
public:
    TCSharpExplorerOptions() : TModuleExplorerOptions(L"cs") {}
    std::vector<TPublished> Published() override {
        auto all = TModuleExplorerOptions::Published();
        all.push_back(Option(L"FixAncestors", &TExplorerSettings::FixAncestors));
        all.push_back(Property(
            L"LanguageMode", [] { return CSharp().LanguageMode(); },
            [](auto mode) { CSharp().SetLanguageMode(mode); }));
        all.push_back(Property(
            L"ModifiersOrder", [] { return CSharp().GetModifiersOrder(); },
            [](const auto& text) { CSharp().SetModifiersOrder(text); }));
        return all;
    }
};
}

TModuleExplorerOptions& ExplorerOptions(TSourceLanguageKind language) {
    static TModuleExplorerOptions pascal(L"pas;inc");
    static TCSharpExplorerOptions cSharp;
    return language == lanCSharp ? cSharp : pascal;
}

TSourceLanguageKind LanguageOfFile(std::wstring_view fileName) {
    size_t dot = fileName.find_last_of(L"./\\");
    if (dot == fileName.npos || fileName[dot] != '.') return lanUndefined;
    for (auto language : {lanPascal, lanCSharp})
        if (ExplorerOptions(language).HasExtension(fileName.substr(dot + 1))) return language;
    return lanUndefined;
}
