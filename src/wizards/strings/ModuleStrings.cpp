#include "wizards/strings/ModuleStrings.h"
#include "rtl/text/StrUtils.h"
#include "sourcemodel/languages/Languages.h"
#include <set>

static bool IsWanted(const std::wstring& literal, const std::wstring& line) {
    auto& options = ResStrOptions();
    auto& filter = options.ScanFilter;
    return int(UnquotePascalString(literal).size()) >= filter.MinStringLength && !filter.StringRejected(literal) &&
           options.MakeIdentifier(literal, stResourceString).size() > 1 && !filter.LineRejected(line);
}

TStringTokenList ScanModuleStrings(const TLines& source, int firstLine) {
    TStringTokenList list;
    std::map<std::wstring, size_t> known;
    TValueReader reader(source, lanPascal);
    while (reader.Next() != tkEnd) {
        if (reader->TokenKind != tkString || !reader.IsValue() || reader.InConstants()) continue;
        const auto place = reader.Start();
        const std::wstring literal(reader.Token());
        if (place.Line < firstLine || !IsWanted(literal, source[size_t(place.Line)])) continue;
        const auto [found, isNew] = known.try_emplace(literal, list.size());
        if (isNew) list.push_back({literal});
        list[found->second].Places.push_back(place);
    }
    return list;
}

void MakeIdentifiers(TStringTokenList& list, TUsedNames used, std::wstring_view moduleName) {
    for (auto& token : list) {
        auto name = ResStrOptions().MakeIdentifier(token.TokenText, token.Conversion, moduleName);
        if (!LanguageOfKind(lanPascal).Validator().IsValidIdentifier(name))
            name = L"S" + name;   // "begin", say, without a prefix
        token.Identifier = used.Unique(name, token.TokenText);
        used.Add(token.Identifier);
    }
}

static void AddComment(std::wstring& line, const std::wstring& comment) {
    if (line.find(Trim(comment)) == line.npos) line += comment;
}

TConvertedStrings ConvertStrings(const TStringTokenList& list, const TLines& source) {
    TConvertedStrings result{source};
    std::map<TTextPos, const TStringTokenData*, std::greater<>> replaced;   // the last one first
    std::set<int> unlocalized, custom;
    for (auto& token : list)
        for (auto& place : token.Places)
            if (token.Conversion == stUnlocalized)
                unlocalized.insert(place.Line);
            else if (token.Conversion == stCustomMark)
                custom.insert(place.Line);
            else
                replaced[place] = &token;
    for (auto& [place, token] : replaced) {
        auto& line = result.Lines[size_t(place.Line)];
        const size_t start = size_t(place.Column), length = token->TokenText.size();
        line.replace(start, length, SeparatedName(line, start, start + length, token->Identifier));
    }
    for (int line : custom)
        AddComment(result.Lines[size_t(line)], ResStrOptions().CustomMarkComment);
    for (int line : unlocalized)
        AddComment(result.Lines[size_t(line)], ResStrOptions().UnlocalizedComment);
    result.Converted = int(replaced.size());
    result.Marked = int(custom.size() + unlocalized.size());
    return result;
}
