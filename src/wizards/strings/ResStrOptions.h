#pragma once
#include "wizards/strings/StringScanFilter.h"

// What becomes of a string literal.
enum TSectionType : uint8_t {
    stResourceString,
    stConst,
    stUnlocalized,   // its line is marked as not to be translated
    stCustomMark     // its line gets a mark of the user's own
};
enum TResStrIdentifierCase : uint8_t { icMixedcase, icUppercase, icLowercase };
enum TIdentifierScope : uint8_t { risModuleInterface, risModuleImplementation, risLocal, risFile };

// How literals get names, and where their declarations go.
class TResStrOptions : public TOptionSet<TStringFilterChange> {
public:
    OPTION(TSectionType, DefaultConversion, stConst,
           [](TSectionType type) { return type == stResourceString ? stConst : type; });

    // Names
    OPTION(std::wstring, IdentPrefix, L"S", [this](auto text) { return ValidOr(*IdentPrefix, L"", text); });
    OPTION(std::wstring, ConstPrefix, L"S", [this](auto text) { return ValidOr(*ConstPrefix, L"", text); });
    OPTION(bool, PrefixModuleName, false);
    OPTION(std::wstring, ModuleConcatStr, L"_", [this](auto text) { return ValidOr(*ModuleConcatStr, L"a", text); });
    OPTION(std::wstring, WordConcatStr, L"", [this](auto text) { return ValidOr(*WordConcatStr, L"a", text); });
    OPTION(int, MaxIdentLength, 32, Between(12, 512));   // without the prefix
    OPTION(TResStrIdentifierCase, IdentCase, icMixedcase);

    // Declarations
    OPTION(TIdentifierScope, DefaultStringScope, risModuleImplementation,
           [](TIdentifierScope scope) { return scope == risLocal ? risModuleInterface : scope; });
    OPTION(std::wstring, DefaultStringFile, L"");
    OPTION(int, WrapWidth, 256, [](int width) { return std::max(width, 24); });   // of literals
    OPTION(bool, MarkSection, true);                                              // with comments around it

    // At the ends of lines that stay as they are
    OPTION(std::wstring, UnlocalizedComment, L" // do not localize");
    OPTION(std::wstring, CustomMarkComment, L" // TODO : check string");

    OPTION(int, ScrollOffset, 2, Between(0, 20));   // lines above the one that is shown in the editor

    TStringScanFilter ScanFilter;   // published with the others
    std::vector<TPublished> Published() override;

    // The name for a literal, or for a number or expression. The module's name may become a part of it.
    std::wstring MakeIdentifier(std::wstring_view source, TSectionType, std::wstring_view moduleName = {}) const;
    const std::wstring& PrefixOf(TSectionType type) const {
        return type == stResourceString ? IdentPrefix : ConstPrefix;
    }

    // What names have in place of characters that can't be in them. The user keeps that in a file.
    void LoadCharMap();
    void EditCharMap();   // asks first
    std::wstring_view MapChar(wchar_t) const;

private:
    static std::wstring ValidOr(const std::wstring& former, std::wstring_view before, const std::wstring& text);
    struct TCharMapping {
        wchar_t Char;
        std::wstring Replacement;
    };
    std::vector<TCharMapping> CharMap;
};
TResStrOptions& ResStrOptions();
