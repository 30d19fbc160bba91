#include "wizards/blocks/TryFinally.h"
#include "engine/csharp/CSharpOptions.h"
#include "engine/editor/ModuleEditor.h"
#include "engine/text/CodeReader.h"
#include "refactoring/templates/CodeSnippets.h"
#include "refactoring/templates/Macros.h"
#include "rtl/text/Indents.h"
#include "wizards/blocks/FinallyCode.h"

static constexpr wchar_t BlockSnippets[] = L"try-finally-wizard", CaretMark[] = L">|<";

void AddTryFinallySnippets(TCodeSnippetStore& store) {
    if (store.FindSnippetType(BlockSnippets)) return;
    auto& type = store.AddSnippetType(BlockSnippets, {L"FinallyCode"});
    type.AddPredefinedSnippet(L"try", L"try");
    type.AddPredefinedSnippet(L"finally", L"finally\r\n\t<!FinallyCode!>\r\nend;");
}

static void BuildPascalBlock(const std::wstring& finallyCode, const TModuleEditorOptions& options,
                             TSurroundTemplateData& data) {
    auto& snippets = CodeSnippets(lanPascal);
    data.Prefix = snippets.GetSnippetCode(BlockSnippets, L"try");
    auto lines = SplitLines(
        ExpandMacros(snippets.GetSnippetCode(BlockSnippets, L"finally"), {{L"FinallyCode", finallyCode}}));
    ConvertIndentLines(lines, options.IndentWidth(), options.UseTabs);
    data.Postfix = TrimRight(JoinLines(lines));
}

static void BuildCSharpBlock(const std::wstring& finallyCode, const TModuleEditorOptions& options,
                             TSurroundTemplateData& data) {
    const auto* csharp = dynamic_cast<const TCSharpEditorOptions*>(&options);
    const std::wstring open = csharp && csharp->CompactBlocks ? L" {\r\n" : L"\r\n{\r\n";
    data.Prefix = L"try" + open;
    data.Postfix = L"}\r\nfinally" + open + Spaces(options.IndentWidth()) + finallyCode + L"\r\n}";
}

// The last line of code above. What a comment there begins must not go on in the block.
static std::wstring StatementAbove(const TModuleEditor& editor, int line) {
    std::wstring statement;
    TTextPos behind{-1, 0};
    TCodeReader reader(editor.Lines(), editor.LanguageId(), {}, {tkComment, tkDirective});
    while (reader.Next() != tkEnd && reader.Start().Line < line) {
        const auto start = reader.Start();
        if (start.Line != behind.Line) statement.clear();
        if (!statement.empty() && behind < start) statement += L' ';
        statement += reader.Token();
        behind = reader.End();
        if (behind.Line != start.Line) statement.clear();   // a string over several lines
    }
    return statement;
}

void FillTryFinally(const TModuleEditor& editor, const TTextRange& range, TSurroundTemplateData& data) {
    const auto language = editor.LanguageId();
    auto code = FinallyCode(StatementAbove(editor, range.Start.Line), language);
    if (code.empty()) code = CaretMark;
    data = {};
    data.Indent = 1;
    data.CaretInBody = true;
    if (language == lanCSharp)
        BuildCSharpBlock(code, editor.Options, data);
    else
        BuildPascalBlock(code, editor.Options, data);
}
