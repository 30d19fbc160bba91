#include "refactoring/csharp/FileHead.h"
#include "engine/text/CodeReader.h"

static bool StaysOnTop(std::wstring_view directive) {
    return directive.find(L"define") != directive.npos || directive.find(L"undef") != directive.npos;
}

int LineBelowFileHead(const TLines& lines) {
    TCodeReader reader(lines, lanCSharp);
    int below = 0;
    int commentEnd = 0;   // of the comments that may still belong to the code below them
    while (reader.Next() == tkComment || reader->TokenKind == tkDirective) {
        if (reader->TokenKind == tkDirective && !StaysOnTop(reader.Token())) break;
        if (reader.Token().starts_with(L"///")) break;
        if (reader.Start().Line > commentEnd) below = std::max(below, commentEnd);   // a blank line parts them
        commentEnd = reader.End().Column ? reader.End().Line + 1 : reader.End().Line;
        if (reader->TokenKind == tkDirective) below = commentEnd;
    }
    const bool standsAlone = reader->TokenKind == tkEnd || reader.Start().Line > commentEnd || reader.IsWord(L"using");
    return standsAlone ? std::max(below, commentEnd) : below;
}
