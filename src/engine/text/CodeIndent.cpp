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

template <class F> static void ChangeOutsideStrings(TLines& lines, TSourceLanguageKind language, F change) {
    const auto inString = LinesInStrings(lines, language);
    TLines code;
    for (size_t i = 0; i < lines.size(); i++)
        if (!inString[i]) code.push_back(std::move(lines[i]));
    change(code);
    for (size_t i = 0, next = 0; i < lines.size(); i++)
        if (!inString[i]) lines[i] = std::move(code[next++]);
}

void ConvertCodeIndent(TLines& lines, TSourceLanguageKind language, int tabWidth, bool useTabs) {
    ChangeOutsideStrings(lines, language, [=](TLines& code) { ConvertIndentLines(code, tabWidth, useTabs); });
}

void RemoveCodeIndent(TLines& lines, TSourceLanguageKind language, int tabWidth) {
    ChangeOutsideStrings(lines, language, [=](TLines& code) { RemoveCommonIndent(code, tabWidth); });
}

void IndentCode(TLines& lines, TSourceLanguageKind language, int count) {
    ChangeOutsideStrings(lines, language, [=](TLines& code) { IndentLines(code, count); });
}
