#include "wizards/strings/ResStrOptions.h"
#include "rtl/system/Services.h"
#include "rtl/text/Chars.h"
#include "rtl/text/Letters.h"
#include "rtl/text/StrUtils.h"
#include "shared/files/DefaultFiles.h"
#include "shared/files/Paths.h"
#include "sourcemodel/languages/Languages.h"

TResStrOptions& ResStrOptions() {
    static TResStrOptions options;
    return options;
}

std::vector<TPublished> TResStrOptions::Published() {
    auto all = TOptionSet::Published();
    std::ranges::copy(ScanFilter.Published(), std::back_inserter(all));
    return all;
}

// It may be empty, or has to continue an identifier that begins so.
std::wstring TResStrOptions::ValidOr(const std::wstring& former, std::wstring_view before, const std::wstring& text) {
    return text.empty() || Chrome().Validator().IsValidIdentifier(std::wstring(before) + text) ? text : former;
}

// The character map

static std::wstring CharMapFile() { return SharedDataDir() + L"SharedSettings.ini"; }

void TResStrOptions::LoadCharMap() {
    CharMap.clear();
    for (auto& line : ReadUserSection(CharMapFile(), L"ResStrWizardCharMap"))
        if (line.size() > 2 && line[1] == '=') CharMap.push_back({line[0], line.substr(2)});
}

void TResStrOptions::EditCharMap() {
    const TQuestion question{
        L"The Loomwright resourcestring wizard allows defining\ra character map for special characters.\r"
        L"This map is stored in SharedSettings.ini\rDo you want to edit that file now?\r"
        L"After saving click \"Reload Character Map...\".",
        {TAnswer::Yes, TAnswer::No}};
    if (Prompts().Ask(question) == TAnswer::Yes) Programs().Open(CharMapFile());
}

std::wstring_view TResStrOptions::MapChar(wchar_t c) const {
    auto found = std::ranges::find(CharMap, c, &TCharMapping::Char);
    return found == CharMap.end() ? std::wstring_view() : found->Replacement;
}

// Names

static void CutTo(std::wstring& text, size_t length) {
    if (text.size() <= length) return;
    if ((text[length] & 0xFC00) == 0xDC00) length--;   // the second half of a character
    text.resize(length);
}

std::wstring TResStrOptions::MakeIdentifier(std::wstring_view source, TSectionType type,
                                            std::wstring_view moduleName) const {
    std::wstring value, name;
    TryUnquotePascalString(source, value);
    if (PrefixModuleName && !moduleName.empty()) {
        name = std::wstring(moduleName) + *ModuleConcatStr;
        std::ranges::replace(name, L'.', L'_');
    }
    bool isNewWord = true;
    TFormatSkipper format;
    for (const wchar_t& c : value) {
        const bool isText = format.IsText(c);
        std::wstring part;
        if (isText) part = IsIdentChar(c) ? std::wstring(1, c) : std::wstring(MapChar(c));
        if (part.empty()) {
            if (isText || c == '%') isNewWord = true;
            continue;
        }
        if (std::exchange(isNewWord, false)) {
            if (!name.empty()) name += *WordConcatStr;
            part[0] = UpperCase(part[0]);
        }
        name += part;
    }
    CutTo(name, size_t(MaxIdentLength));
    if (IdentCase == icUppercase) std::ranges::transform(name, name.begin(), UpperLetter);
    if (IdentCase == icLowercase) name = LowerLetters(name);
    return PrefixOf(type) + name;
}
