#include "wizards/text/AssignmentReverser.h"
#include "engine/editor/TextCommands.h"
#include "engine/text/CodeReader.h"
#include "rtl/text/Format.h"
#include "rtl/text/Indents.h"
#include "rtl/text/Words.h"
#include "sourcemodel/tokens/CodeText.h"
#include "wizards/strings/StringTokens.h"

// What can't be a part of an assignment, and what ends the last one of a block without a semicolon.
struct TAssignmentSyntax {
    std::wstring_view Operator, Foreign, Ends;
};

static constexpr TAssignmentSyntax PascalSyntax{
    L":=",
    L"array asm begin case class const constructor destructor dispinterface do downto exports file finalization for "
    L"function "
    L"goto if implementation initialization interface label library object of out packed procedure program property "
    L"raise "
    L"record repeat resourcestring set then threadvar to try type unit uses var while with",
    L"else end except finally goto until"};
static constexpr TAssignmentSyntax CSharpSyntax{
    L"=",
    L"abstract break case catch checked class const continue default delegate do else enum event explicit extern "
    L"finally fixed "
    L"for foreach goto if implicit in interface internal is lock namespace object operator override params private "
    L"protected "
    L"public readonly return sealed static struct switch throw try typeof unchecked using virtual volatile while",
    L""};

struct EUnexpectedToken : EZERavuvException {
    explicit EUnexpectedToken(const TCodeReader& reader)
        : EZERavuvException(Format(L"Unexpected token \"%s\" in line %d : %d",
                                   reader->TokenKind == tkEnd ? L"none" : reader.Token(), reader.Start().Line + 1,
                                   reader.Start().Column + 1)),
          Place(reader.Start()) {}
    const TTextPos Place;
};

class TStatementReverser {
public:
    TStatementReverser(const TLines& source, TSourceLanguageKind language)
        : Language(language), Syntax(language == lanCSharp ? CSharpSyntax : PascalSyntax), Reader(source, language) {}

    void Reverse(const std::wstring& indent, int firstLine, int lastLine) {
        Indent = indent;
        Behind = {firstLine, 0};
        while (Reader.Next() != tkEnd && Reader.End() <= Behind) {}
        if (Reader.Start() < Behind) throw EUnexpectedToken(Reader);   // a comment that began before
        for (bool found = false; !found || Reader.Start().Line <= std::max(lastLine, Behind.Line);) {
            if (found && Reader->TokenKind == tkEnd) break;
            KeepGap();
            if (Reader->TokenKind == tkComment) {
                Keep({Reader.Token(), Reader.Start().Line == Behind.Line && !Lines.empty()});
                Behind = Reader.End();
                Reader.Next();
                continue;
            }
            found = true;
            if (!ReverseStatement()) break;
        }
    }

    TLines Lines;                                     // with the sides exchanged
    int EndLine() const { return Behind.Line + 1; }   // they replace all before this line

private:
    struct TComment {
        std::wstring_view Text;
        bool IsBehindCode;
    };
    struct TSide {
        std::wstring_view Code;
        int LastLine = 0;
        std::vector<TComment> Comments;   // behind it
    };

    bool IsOneOf(std::wstring_view words) const {
        if (Reader->TokenKind != tkWord) return false;
        return std::ranges::any_of(SplitWords(words),
                                   [&](auto word) { return SameString(word, Reader.Token(), Language == lanCSharp); });
    }

    // Up to what can't be a part of it: the operator, a semicolon, the end of a block.
    TSide ReadSide(bool isTarget) {
        TSide side;
        int depth = 0;
        bool isType = false;   // if a name follows: "int a" declares something
        for (;; Reader.Next()) {
            const auto token = Reader.Token();
            const auto kind = Reader->TokenKind;
            if (kind == tkComment) {
                side.Comments.push_back({token, side.Code.empty() || Reader.Start().Line == side.LastLine});
                continue;
            }
            const bool ends = Reader.Is(L";") || (!depth && Reader.Is(Syntax.Operator)) || IsOneOf(Syntax.Ends);
            if (ends && !depth && !side.Code.empty()) return side;
            const bool isForeign = kind == tkEnd || kind == tkDirective || kind == tkInvalid || IsOneOf(Syntax.Foreign);
            if (ends || isForeign || (isType && !depth && kind == tkWord)) throw EUnexpectedToken(Reader);

            if (Reader->IsAny(L"([{")) depth++;
            if (Reader->IsAny(L")]}")) depth--;
            isType = isTarget && (kind == tkWord || (!side.Code.empty() && Reader->IsAny(L"]>?*")));
            const wchar_t* start = side.Code.empty() ? token.data() : side.Code.data();
            side = {{start, size_t(token.data() + token.size() - start)}, Reader.End().Line};
        }
    }

    bool ReverseStatement() {   // false: it was the last one of its block
        const auto left = ReadSide(true);
        if (!Reader.Is(Syntax.Operator)) throw EUnexpectedToken(Reader);
        Reader.Next();
        const auto right = ReadSide(false);
        if (Reader.Is(Syntax.Operator)) throw EUnexpectedToken(Reader);

        const bool isTerminated = Reader.Is(L";");
        Append(SplitLines(Format(L"%s%s %s %s%s", Indent, OneLine(right.Code, Language), Syntax.Operator,
                                 OneLine(left.Code, Language), isTerminated ? L";" : L"")));
        EndsWithLineComment = false;
        for (auto* side : {&left, &right})
            for (auto& comment : side->Comments)
                Keep(comment);
        if (isTerminated) {
            Behind = Reader.End();
            Reader.Next();
        } else {
            if (Reader.Start().Line == right.LastLine) throw EUnexpectedToken(Reader);
            Behind = {Reader.Start().Line - 1, 0};
        }
        return isTerminated;
    }

    void Append(const TLines& lines) { Lines.insert(Lines.end(), lines.begin(), lines.end()); }

    void KeepGap() {   // the blank lines before the current token
        for (int line = Behind.Line + !Lines.empty(); line < Reader.Start().Line; line++)
            Lines.emplace_back();
    }

    void Keep(const TComment& comment) {
        auto lines = SplitLines(comment.Text);
        if (comment.IsBehindCode && !EndsWithLineComment)
            Lines.back() += L" " + lines[0];
        else
            Lines.push_back(Indent + lines[0]);
        lines.erase(lines.begin());
        Append(lines);
        EndsWithLineComment = comment.Text.starts_with(L"//");
    }

    const TSourceLanguageKind Language;
    const TAssignmentSyntax& Syntax;
    TCodeReader Reader;
    std::wstring Indent;
    TTextPos Behind;   // all before this place is in the new lines
    bool EndsWithLineComment = false;
};

void TAssignmentReverser::Execute() {
    const auto range = SelectedRange(Editor);
    const auto source = ReadSource(Editor);
    const int first = range ? range->Start.Line : 0;
    if (!range || first >= int(source.size())) throw EAbort();

    TStatementReverser reverser(source, Editor.LanguageId());
    auto code = source.begin() + first;
    while (code + 1 != source.end() && IsBlank(*code))
        ++code;
    try {
        reverser.Reverse(code->substr(0, LeadingWhiteSpaceCount(*code)), first, range->LastLine());
    } catch (const EUnexpectedToken& error) {
        Editor.EditorInterface->SetCursorPos(error.Place);
        throw;
    }
    TEditBracket edit(Editor);
    Editor.ReplaceLines(first, reverser.EndLine() - first, reverser.Lines, rtKeep);
    Editor.EditorInterface->SetCursorPos({first, 0});
}
