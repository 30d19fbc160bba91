#include "engine/editor/TextCommands.h"
#include "engine/csharp/CSharpEditor.h"
#include "engine/editor/TemplateCommands.h"
#include "engine/pascal/PascalEditor.h"
#include "ScriptedUser.h"

// Commands on the caret's line or the selected lines. "¦" is the caret, "«…»" the selection.

class TextCommands : public testing::Test {
protected:
    struct TCase {
        const wchar_t *Before, *After;
    };
    template <class F> void Check(std::initializer_list<TCase> cases, F command) {
        for (auto& [before, after] : cases) {
            M.Open(before);
            try {
                command();
            } catch (const EAbort&) {}
            EXPECT_EQ(M.Host.MarkedText(), after);
        }
    }
    struct TPascalText : TModuleEditor {
        TPascalText(TModuleItem* module, TEditSynchronizer* synchronizer)
            : TModuleEditor(module, synchronizer, lanPascal) {}
    };
    TParsedModule<TPascalText> M{lanPascal, L""};
    TModuleEditor& Editor = M.Editor;
};

TEST_F(TextCommands, ToggleComments) {
    auto toggle = [&] { Editor.CommentSelection(); };
    M.Module->ModuleType = mtUnit;
    Check({{L"unit A;\r\n    b¦;\r\nc\r\n", L"unit A;\r\n//  b¦;\r\nc\r\n"},
           {L"unit A;\r\n//  b¦;\r\nc\r\n", L"unit A;\r\n    b¦;\r\nc\r\n"},
           {L"unit A;\r\nb¦;\r\n", L"unit A;\r\n/¦/b;\r\n"},
           {L"unit A;\r\n//b¦;\r\n", L"unit A;\r\n  b¦;\r\n"}},
          toggle);
    Editor.Options.CommentText = L"off";
    Check({{L"unit A;\r\n  b;¦\r\n", L"unit A;\r\n// off\r\n//b;¦\r\n"},
           {L"unit A;\r\n// off\r\n«//b;\r\n\t//\r\n»c;", L"unit A;\r\n«  b;\r\n\r\n»c;"},
           {L"unit A;\r\n// offline¦\r\n", L"unit A;\r\n   offline¦\r\n"}},
          toggle);
    Check({{L"unit A;\r\n  «b;\r\n  c;»\r\n", L"unit A;\r\n// off\r\n//«b;\r\n//c;»\r\n"}}, toggle);
    M.Open(L"unit A;\r\n«// off\r\n//b;\r\n»c;\r\n");
    toggle();
    EXPECT_EQ(M.Host.Text(), L"unit A;\r\n  b;\r\nc;\r\n");
    Editor.Options.CommentText = L"";
}

// What a string holds at the begin of its lines belongs to it.
TEST(TextCommandsOfCSharp, KeepTheLinesOfStrings) {
    struct TCSharpText : TModuleEditor {
        TCSharpText(TModuleItem* module, TEditSynchronizer* synchronizer)
            : TModuleEditor(module, synchronizer, lanCSharp) {}
    };
    TParsedModule<TCSharpText> m{lanCSharp, L""};
    const std::wstring code = L"«    s = @\"a\r\n\t\tb\r\nc\r\n  d\"\r\n    + t;\r\n»";
    m.Open(code);
    m.Editor.CommentSelection();
    EXPECT_EQ(m.Host.MarkedText(), L"«//  s = @\"a\r\n//\t\tb\r\n//c\r\n//  d\"\r\n//  + t;\r\n»");
    m.Editor.CommentSelection();
    EXPECT_EQ(m.Host.MarkedText(), code);
    m.Open(L"«s = @\"\r\n\tb\r\n\ta\";\r\n»");
    SortText(m.Editor);
    EXPECT_EQ(m.Host.Text(), L"\ta\";\r\n\tb\r\ns = @\"\r\n");
}

TEST_F(TextCommands, MoveAndDuplicateLines) {
    Check({{L"a\r\n«b\r\n»c\r\nd\r\n", L"a\r\nc\r\n«b\r\n»d\r\n"},
           {L"a¦\r\n\tb\r\n", L"\tb\r\na¦\r\n"},
           {L"a\r\nb¦", L"a\r\nb¦"}},
          [&] { MoveSelectionDown(Editor); });
    Check({{L"a\r\n«b\r\nc\r\n»d\r\n", L"«b\r\nc\r\n»a\r\nd\r\n"}, {L"a¦\r\nb\r\n", L"a¦\r\nb\r\n"}},
          [&] { MoveSelectionUp(Editor); });
    Check({{L"a\r\n«b\r\nc»\r\nd\r\n", L"a\r\n«b\r\nc»\r\nb\r\nc\r\nd\r\n"}, {L"\ta¦", L"\ta¦\r\n\ta"}},
          [&] { DuplicateLines(Editor); });
}

TEST_F(TextCommands, SortLines) {
    auto sort = [&] { SortText(Editor); };
    Check({{L"«b\r\n  C\r\nA\r\n»0\r\n", L"«A\r\nb\r\n  C\r\n»0\r\n"}}, sort);
    M.Open(L"«b»\r\na\r\n");
    EXPECT_EQ(ErrorOf(sort), L"Please, select multiple lines of text to sort");
}

TEST_F(TextCommands, SelectTheTokenAtTheCaret) {
    auto select = [&] { SelectTokenAtCursor(Editor); };
    Check({{L"Foo.B¦ar", L"Foo.«Bar»"}, {L"Foo¦.Bar", L"«Foo».Bar"}, {L"a 'b¦ c'", L"a '«b» c'"}}, select);
    Editor.Options.SelectLanguageToken = true;
    Check({{L"a 'b¦ c'", L"a «'b c'»"}, {L"a ¦  b", L"«a»   b"}, {L"a b¦", L"a «b»"}}, select);
    Editor.Options.SelectLanguageToken = false;
}

namespace {
struct TOneTemplate : TTemplates {
    TSurroundTemplateData Data;
    TDictionary Macros;
    bool SelectTemplate(const TTemplateRequest& request, TSurroundTemplateData& data) override {
        data = Data;
        Macros = request.Macros;
        return true;
    }
    bool EditMultiLineTemplate(TSurroundTemplateData& data) override {
        data = Data;
        return true;
    }
};
}

TEST_F(TextCommands, SurroundWithTemplates) {
    TOneTemplate user;
    auto surround = [&] { SurroundWithTemplate(Editor); };
    user.Data = {L"begin", L"end;>|<", 1};
    Check({{L"unit A;\r\n  «a;\r\n\r\n\tb;\r\n»c;\r\n",
            L"unit A;\r\n  begin\r\n    a;\r\n\r\n    b;\r\n  end;¦\r\nc;\r\n"},
           {L"unit A;\r\n  x;\r\n¦\r\n", L"unit A;\r\n  x;\r\n  begin\r\n\r\n  end;¦\r\n"}},
          surround);
    user.Data.Indent = -1;
    Check({{L"unit A;\r\n\t  «a;»  // c\r\n", L"unit A;\r\n  begin\r\n\t  a;  // c\r\n  end;¦\r\n"}}, surround);
    user.Data = {L"begin", L"end;", 0};
    Check({{L"unit A;\r\n  «a;»\r\n", L"unit A;\r\n  ¦begin\r\n  a;\r\n  end;\r\n"}}, surround);
    user.Data.Indent = -1;
    user.Data.CaretInBody = true;
    Check({{L"unit A;\r\n    «a;»\r\n", L"unit A;\r\n  begin\r\n    ¦a;\r\n  end;\r\n"},
           {L"unit A;\r\n\t  «a;»\r\n", L"unit A;\r\n  begin\r\n\t  ¦a;\r\n  end;\r\n"}},
          surround);
    user.Data = {L"Trim(", L")>|<", 0, stsSingleLine};
    user.Data.WordSelect = true;
    Check({{L"unit A;\r\n\tx :=\t«a + b»;\r\n", L"unit A;\r\n\tx :=\tTrim(a + b)¦;\r\n"},
           {L"unit A;\r\nx := fo¦o;\r\n", L"unit A;\r\nx := Trim(foo)¦;\r\n"}},
          surround);
    EXPECT_EQ(user.Macros.Value(L"token"), L"foo");
    Check({{L"unit A;\r\nx := foo¦;\r\n", L"unit A;\r\nx := Trim(foo)¦;\r\n"},
           {L"unit A;\r\nx := ¦;\r\n", L"unit A;\r\nx := Trim()¦;\r\n"},
           {L"unit A;\r\n// see fo¦o\r\n", L"unit A;\r\n// see Trim(foo)¦\r\n"},
           {L"unit A;\r\nx := 'a «b» c';\r\n", L"unit A;\r\nx := 'a Trim(b)¦ c';\r\n"},
           {L"unit A;\r\nx := 'a «b' + »c;\r\n", L"unit A;\r\nx := Trim('a b' + )¦c;\r\n"}},
          surround);
    Check({{L"unit A;\r\n«a + b»\r\n", L"unit A;\r\n(a + b)¦\r\n"}},
          [&] { SurroundWithTemplate(Editor, L"parentheseswizard"); });
    user.Data = {L"Add('", L"');", 0, stsMultiLine};
    user.Data.CorrectQuotes = true;
    Check({{L"unit A;\r\n  «it's\r\n  b\r\n»", L"unit A;\r\n  Add('it''s');\r\n  Add('b');¦\r\n"}},
          [&] { SurroundWithTemplate(Editor, L"MultiLineWizard"); });
}

// What a template makes of a branch
template <class TEditor> static std::string Surrounded(const std::wstring& code, const TSurroundTemplateData& data) {
    TOneTemplate user;
    user.Data = data;
    user.Data.Indent = 1;
    constexpr bool isCSharp = std::is_same_v<TEditor, TCustomCSModuleEditor>;
    TParsedModule<TEditor> m{isCSharp ? lanCSharp : lanPascal, L""};
    m.Editor.Options.BlockIndention = 2;
    m.Editor.Options.UseTabs = false;
    m.Open(code);
    SurroundWithTemplate(m.Editor);
    return Utf8(m.Host.MarkedText());
}

TEST(SurroundWithTemplates, LeavesElseToItsOwner) {
    auto pascal = [](const std::wstring& code, const std::wstring& prefix, const std::wstring& postfix) {
        return Surrounded<TPascalModuleEditor>(L"unit A;\r\n" + code, {prefix, postfix});
    };
    const std::wstring ifThen = L"if >|< then\r\nbegin", branch = L"if B then\r\n  «Go»\r\nelse\r\n";
    EXPECT_EQ(pascal(L"begin\r\n  if B then\r\n    «Go;\r\n    Run;»\r\n  else\r\n", L"begin",
                     L"end;"),   // they get into one
              "unit A;\r\nbegin\r\n  if B then\r\n    ¦begin\r\n      Go;\r\n      Run;\r\n    end\r\n  else\r\n");
    EXPECT_EQ(pascal(L"case K of\r\n  1:\r\n    «Go;»\r\nelse\r\n", ifThen, L"end;"),
              "unit A;\r\ncase K of\r\n  1:\r\n    if ¦ then\r\n    begin\r\n      Go;\r\n    end;\r\nelse\r\n");
    EXPECT_EQ(pascal(branch, ifThen, L"end;"),
              "unit A;\r\nif B then\r\nbegin\r\n  if ¦ then\r\n  begin\r\n    Go\r\n  end;\r\nend\r\nelse\r\n");
    EXPECT_EQ(pascal(branch, ifThen, L"end\r\nelse\r\n  Stop;"),
              "unit A;\r\nif B then\r\n  if ¦ then\r\n  begin\r\n    Go\r\n  end\r\n  else\r\n    Stop\r\nelse\r\n");
    EXPECT_EQ(pascal(branch, L"begin", L"end;>|<"), "unit A;\r\nif B then\r\n  begin\r\n    Go\r\n  end¦\r\nelse\r\n");
    EXPECT_EQ(Surrounded<TCustomCSModuleEditor>(L"if (b)\r\n  «Go();»\r\nelse\r\n", {L"if (>|<)\r\n{", L"}"}),
              "if (b)\r\n{\r\n  if (¦)\r\n  {\r\n    Go();\r\n  }\r\n}\r\nelse\r\n");
}

TEST(SurroundWithTemplates, KeepsSeveralStatementsInTheirBranch) {
    EXPECT_EQ(Surrounded<TPascalModuleEditor>(L"unit A;\r\nif B then\r\n  «Go;»\r\n",
                                              {L"Lock;\r\ntry", L"finally\r\n  Unlock;\r\nend;>|<"}),
              "unit A;\r\nif B then\r\nbegin\r\n  Lock;\r\n  try\r\n    Go;\r\n  finally\r\n    Unlock;\r\n  end;¦\r\n"
              "end;\r\n");
}

TEST_F(TextCommands, WriteTheToDoText) {
    EXPECT_EQ(GetToDoText(Editor, L"TFoo.Bar"), L"// TODO -cLW: TFoo.Bar default body inserted");
    const std::pair<const wchar_t*, const wchar_t*> cases[] = {
        {L"// <!Location!>\\N\\L<!Other!>  ", L"// X\r\n<!Other!>"},
        {L"To do by Anna\\N\\L(<!Location!>)", L"// To do by Anna\r\n// (X)"},
        {L"Log('<!Location!>')", L"Log('X')"},
        {L"raise ENotDone", L"raise ENotDone"},
        {L"", L""},
    };
    for (auto& [option, text] : cases) {
        Editor.Options.ToDoText = option;
        EXPECT_EQ(GetToDoText(Editor, L"X"), text);
    }
    Editor.Options.ToDoText = L"// TODO -cLW: <!Location!> default body inserted";
}
