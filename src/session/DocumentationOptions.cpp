#include "session/DocumentationOptions.h"

TLWQDocumentationOptions& DocumentationOptions() {
    static TLWQDocumentationOptions options;
    return options;
}

static std::wstring ProfileSection(const std::wstring& section, TSourceLanguageKind language) {
    return section + L"\\Profiles\\" + (language == lanCSharp ? L"C#" : L"Pascal");
}

void TLWQDocumentationOptions::LoadFrom(const TStore& store, const std::wstring& section) {
    Update([&] {
        LoadProperties(*this, store, section);
        for (auto language : {lanPascal, lanCSharp})
            LoadProperties(GetProfile(language), store, ProfileSection(section, language));
    });
}

void TLWQDocumentationOptions::SaveTo(TStore& store, const std::wstring& section) {
    SaveProperties(*this, store, section);
    for (auto language : {lanPascal, lanCSharp})
        SaveProperties(GetProfile(language), store, ProfileSection(section, language));
}
