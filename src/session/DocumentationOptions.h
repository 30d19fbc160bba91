#pragma once
#include "session/MainOptions.h"

enum TDocPaneOneLinerMode : uint8_t { dolAuto, dolDisabled, dolEnabled };
enum TOneLinerMode : uint8_t { olmDisabled, olmBeforeDoc, olmAfterDoc };

enum TDocChange : uint8_t { dcDocPane };

// How the documentation comments of a language look.
class TLWQDocProfile : public TOptionSet<TDocChange> {
public:
    explicit TLWQDocProfile(TSourceLanguageKind language) : Language(language) {}
    const TSourceLanguageKind Language;

    OPTION(std::wstring, DocSignature, L"///", OrDefault(L"///"));
    OPTION(std::wstring, OneLinerSignature, L"//1", OrDefault(L"//1"));
    OPTION(TOneLinerMode, OneLinerMode, Language == lanCSharp ? olmDisabled : olmBeforeDoc, dcDocPane);
    OPTION(bool, CompactDocumentation, false);
    OPTION(bool, CompactOneLiner, false);
    OPTION(bool, PickupAnyComment, true);

    const std::wstring& GetSignature(bool oneLiner) const { return oneLiner ? *OneLinerSignature : *DocSignature; }
    bool GetCompact(bool oneLiner) const { return oneLiner ? CompactOneLiner : CompactDocumentation; }
    bool OneLinersEnabled() const { return *OneLinerMode != olmDisabled; }

private:
    static std::function<std::wstring(std::wstring)> OrDefault(const wchar_t* signature) {
        return [=](const std::wstring& value) { return Trim(value).empty() ? signature : Trim(value); };
    }
};

// The documentation pane. Observers of the main options hear of its changes, as mcDocPane.
class TLWQDocumentationOptions : public TOptionSet<TDocChange> {
public:
    OPTION(bool, ShowDocPane, true, dcDocPane);
    OPTION(TDocPaneOneLinerMode, DocPaneOneLinerMode, dolAuto, dcDocPane);
    OPTION(bool, DefaultFont, true, dcDocPane);
    OPTION(std::wstring, FontName, DefaultFontName(), dcDocPane);
    OPTION(int, FontSize, 10, dcDocPane);
    OPTION(int, FontCharSet, 1, dcDocPane);
    OPTION(TStoredColor, DocPaneColor, WindowColor);
    OPTION(bool, WordWrap, false, dcDocPane);
    OPTION(int, WrapWidth, 80, Between(20, 1024));   // in characters
    OPTION(bool, ApplyWrapped, true);
    OPTION(bool, Unwrap, true);

    TLWQDocProfile& GetProfile(TSourceLanguageKind language) { return Profiles[language]; }
    void LoadFrom(const TStore&, const std::wstring& section);
    void SaveTo(TStore&, const std::wstring& section);

private:
    TLWQDocProfile Profiles[3] = {TLWQDocProfile(lanUndefined), TLWQDocProfile(lanPascal), TLWQDocProfile(lanCSharp)};
    TLWQDocProfile::TObserver PascalObserver{Profiles[lanPascal], [this](TChanges changes) { Changed(changes); }};
    TLWQDocProfile::TObserver CSharpObserver{Profiles[lanCSharp], [this](TChanges changes) { Changed(changes); }};
    TObserver OwnObserver{*this, [](TChanges) { MainOptions().Changed(mcDocPane); }};
};
TLWQDocumentationOptions& DocumentationOptions();
