#include "engine/text/CodeIndent.h"
#include "engine/text/CodeReader.h"
#include "rtl/text/Indents.h"

// Only C# has strings that go on in the next line.
std::vector<bool> LinesInStrings(const TLines& lines, TSourceLanguageKind language) {
    std::vector<bool> inString(lines.size());
    if (language != lanCSharp) return inString;
    TCodeReader reader(lines, language);
    while (reader.Next() != tkEnd) {
        if (reader->TokenKind != tkString) continue;
        for (int line = reader.Start().Line + 1; line <= reader.End().Line; line++)
            inString[size_t(line)] = true;
    }
    return inString;
}

template <class F> static void ChangeOthers(TLines& lines, const std::vector<bool>& stays, F change) {
    TLines code;
    for (size_t i = 0; i < lines.size(); i++)
        if (!stays[i]) code.push_back(std::move(lines[i]));
    change(code);
    for (size_t i = 0, next = 0; i < lines.size(); i++)
        if (!stays[i]) lines[i] = std::move(code[next++]);
}

// Conditional directives of C# stand in the first column, whatever the code around them does. Regions go with the code.
static bool IsRegion(std::wstring_view directive) {
    const auto text = Trim(directive.substr(1));
    return text.starts_with(L"region") || text.starts_with(L"endregion");
}

static std::vector<bool> FixedLines(const TLines& lines, TSourceLanguageKind language, bool withRegions) {
    auto fixed = LinesInStrings(lines, language);
    for (size_t i = 0; i < lines.size(); i++)
        if (language == lanCSharp && lines[i].starts_with(L'#') && (withRegions || !IsRegion(lines[i])))
            fixed[i] = true;
    return fixed;
}

void ConvertCodeIndent(TLines& lines, TSourceLanguageKind language, int tabWidth, bool useTabs) {
    ChangeOthers(lines, LinesInStrings(lines, language),
                 [=](TLines& code) { ConvertIndentLines(code, tabWidth, useTabs); });
}

void RemoveCodeIndent(TLines& lines, TSourceLanguageKind language, int tabWidth) {
    ChangeOthers(lines, FixedLines(lines, language, true), [=](TLines& code) { RemoveCommonIndent(code, tabWidth); });
}

void IndentCode(TLines& lines, TSourceLanguageKind language, int count) {
    ChangeOthers(lines, FixedLines(lines, language, false), [=](TLines& code) { IndentLines(code, count); });
}
