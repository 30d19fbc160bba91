#include "sourcemodel/services/HungarianTypes.h"
#include "rtl/settings/IniFile.h"
#include "rtl/settings/Values.h"
#include "rtl/system/Services.h"
#include "sourcemodel/services/DataTypes.h"

namespace {
struct TPrefix {
    std::wstring Text, TypeName;
};

struct TLookup {
    std::vector<TPrefix> Prefixes;
    bool ReplacePrefix = false;
    std::wstring ReplaceWith = L"A";
};

constexpr auto Languages = {lanPascal, lanCSharp};

struct TLookups {
    TPath File;
    TLookup Of[3];
};

TLookups& Lookups() {
    static TLookups lookups;
    return lookups;
}

std::wstring ParamsSection(TSourceLanguageKind language) {
    return std::wstring(LanguageDisplayName(language)) + L".Params";
}

void WriteDefaults(const TPath& file) {
    auto defaults = TTextFile::New();
    for (auto language : Languages) {
        std::wstring name(LanguageDisplayName(language));
        defaults.Text += JoinLines(
            {L"[" + name + L"]", L"[" + ParamsSection(language) + L"]", L"ReplacePrefix=False", L"ReplaceWith=A", L""});
    }
    try {
        defaults.Save(file);
    } catch (const EError&) {}   // there are no prefixes then
}

// Prefixes differ by case, so their sections are read here and not as settings.
void ReadPrefixes(const TPath& file) {
    auto language = lanUndefined;
    for (auto& line : SplitLines(TTextFile::Load(file).Text)) {
        if (size_t open = line.find(L'['); open != line.npos) {
            language = LanguageKindFromName(Trim(line.substr(open + 1, line.find(L']', open) - open - 1)));
            continue;
        }
        size_t sign = line.find(L'=');
        if (!language || sign == line.npos) continue;
        TPrefix prefix{Trim(line.substr(0, sign)), Trim(line.substr(sign + 1))};
        if (!prefix.Text.empty()) Lookups().Of[language].Prefixes.push_back(std::move(prefix));
    }
}

void ReadParams(const TPath& file) {
    TUtf8IniFile ini(file);
    bool missing = false;
    auto read = [&](const std::wstring& section, const wchar_t* key, auto& value) {
        if (auto text = ini.Find(section, key)) return FromText(*text, value);
        ini.WriteString(section, key, ToText(value));
        missing = true;
    };
    for (auto language : Languages) {
        auto& lookup = Lookups().Of[language];
        read(ParamsSection(language), L"ReplacePrefix", lookup.ReplacePrefix);
        read(ParamsSection(language), L"ReplaceWith", lookup.ReplaceWith);
    }
    if (missing) ini.UpdateFileIfPossible();
}
}

void LoadHungarianLookups(const TPath& file) {
    Lookups() = {file, {}};
    if (!FileExists(file)) WriteDefaults(file);
    if (FileExists(file)) ReadPrefixes(file);
    ReadParams(file);
}

void EditHungarianTypePrefixes() {
    TPath file = Lookups().File;
    Programs().Open(file.wstring());
    auto answer = Prompts().Ask(
        {.Text = L"Hungarian Type Prefixes should be defined like:\r\n\r\n\t[Object Pascal]\r\n\tsz=PChar\r\n"
                 L"\ts=String\r\n\ti=Integer\r\n\t[C#]\r\n\ts=String\r\n\r\n"
                 L"Click OK after saving changes to reload type prefixes.",
         .Answers = {TAnswer::Ok, TAnswer::Cancel},
         .Kind = mtInformation});
    if (answer == TAnswer::Ok) LoadHungarianLookups(file);
}

bool LookupHungarianType(TSourceLanguageKind language, std::wstring& name, std::wstring& typeName, bool replace) {
    auto& lookup = Lookups().Of[language];
    for (auto& prefix : lookup.Prefixes) {
        if (!name.starts_with(prefix.Text)) continue;
        typeName = prefix.TypeName;
        if (replace && lookup.ReplacePrefix) name.replace(0, prefix.Text.size(), lookup.ReplaceWith);
        return true;
    }
    return false;
}

bool HungarianTypeOf(TSourceLanguageKind language, std::wstring name, std::wstring& typeName) {
    return LookupHungarianType(language, name, typeName, false);
}
