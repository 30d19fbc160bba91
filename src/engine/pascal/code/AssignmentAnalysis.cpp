#include "engine/pascal/code/ParamDetection.h"
#include "engine/text/CodeReader.h"

// A word that stands in no expression.
static bool IsStatementWord(const TCodeReader& reader) {
    static const TLines words = SplitDelimited(
        L"array asm begin case class const constructor destructor dispinterface do downto exports file "
        L"finalization function goto if implementation in initialization inline interface label library mod "
        L"object of out packed procedure program property raise record repeat resourcestring sealed set "
        L"static then threadvar to try type unit unsafe until uses var while xor",
        L' ');
    return reader->TokenKind == tkWord &&
           std::binary_search(words.begin(), words.end(), std::wstring(reader.Token()), TNoCase());
}

static bool EndsValue(const TCodeReader& reader) {
    return reader.Is(L";") || reader.IsWord(L"end") || reader.IsWord(L"else") || reader.IsWord(L"finally") ||
           reader.IsWord(L"except");
}

void TPascalAssignmentAnalyzer::Analyze(int line) {
    Statement = {};
    Assignment = {};
    Target = Value = {};
    HasFor = HasAssignment = HasValue = false;

    TCodeReader reader(Source, lanPascal, {line, 0}, NoCode);
    reader.Next();
    if (reader.IsWord(L"for")) {
        HasFor = true;
        reader.Next();
    }
    Statement = {reader.Start(), reader.Start()};
    TCursor from = reader->Start;
    for (; !reader.Is(L":="); reader.Next()) {
        const bool isStop = EndsValue(reader) || reader.IsWord(L"is") || reader.IsWord(L"for") ||
                            IsStatementWord(reader);
        if (isStop || reader->TokenKind == tkEnd || reader->TokenKind == tkInvalid) return;
    }
    Target = OneLine(TextBetween(from, reader->Start), lanPascal);
    Assignment = Statement.End = reader.Start();
    HasAssignment = true;
    if (HasFor) return;

    from = reader->Here;
    TTextPos end = reader.End();
    for (reader.Next(); !EndsValue(reader); reader.Next()) {
        const bool isStop = reader.Is(L":=") || reader.IsWord(L"for") || IsStatementWord(reader);
        if (isStop || reader->TokenKind == tkEnd || reader->TokenKind == tkInvalid) return;
        end = reader.End();
    }
    Value = OneLine(TextBetween(from, reader->Start), lanPascal);
    // Each new function has such a line, which tells nothing of what is added next.
    if (Value.empty() && SameText(Target, L"Result")) Target = {};
    Statement.End = end;
    HasValue = true;
}
