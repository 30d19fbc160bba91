#include "engine/csharp/CSharpEditor.h"
#include "engine/pascal/PascalEditor.h"
#include "rtl/text/Format.h"
#include "support/ParsedModule.h"
#include "support/User.h"
#include "wizards/text/AssignmentReverser.h"
#include "wizards/text/CodeAlignment.h"
#include "wizards/text/ReservedWordStyleForm.h"
#include <gtest/gtest.h>

class TextTools : public testing::Test {
protected:
    template <class F> std::wstring After(TSourceLanguageKind language, const std::wstring& text, F tool) {
        if (language == lanCSharp) return After<TCustomCSModuleEditor>(language, text, tool);
        return After<TPascalModuleEditor>(language, text, tool);
    }
    template <class TTool> std::wstring After(TSourceLanguageKind language, const std::wstring& text) {
        return After(language, text, [](auto& editor) { TTool(editor).Execute(); });
    }

private:
    template <class TEditor, class F>
    std::wstring After(TSourceLanguageKind language, const std::wstring& text, F tool) {
        TParsedModule<TEditor> m{language, text};
        tool(m.Editor);
        auto result = m.Host.Text();
        std::erase(result, L'\r');   // new lines have one
        if (m.Host.CanUndo()) m.Host.UndoLast();
        EXPECT_EQ(m.Host.MarkedText(), text);
        return result;
    }
};

TEST_F(TextTools, ReverseAssignments) {
    struct {
        TSourceLanguageKind Language;
        const wchar_t *Before, *After;
    } const cases[] = {
        {lanPascal, L"  «a := b;\n    c := d;\n»x", L"  b := a;\n  d := c;\nx"},
        {lanPascal, L"  a¦ := b; c[1] := d; // e\n", L"  b := a;\n  d := c[1]; // e\n"},
        {lanPascal, L"  «a := b // first\n    + c;\n\n  {d}\n  e := f»;\n",
         L"  b { first } + c := a;\n\n  {d}\n  f := e;\n"},
        {lanPascal, L"  a :=¦\n    b // c\n  end;\n", L"  b := a // c\n  end;\n"},
        {lanPascal, L"¦\n  a := b;\n", L"\n  b := a;\n"},
        {lanCSharp, L"a.b[int.Parse(c)] ¦= (D)e; /* f\n g */ h = i;", L"(D)e = a.b[int.Parse(c)]; /* f\n g */\ni = h;"},
        {lanCSharp, L"a = ¦@\"x\n  y\"; // b\nc", L"@\"x\n  y\" = a; // b\nc"},
    };
    for (auto& test : cases)
        EXPECT_EQ(After<TAssignmentReverser>(test.Language, test.Before), test.After);
}

TEST_F(TextTools, ReverseNothingButAssignments) {
    struct {
        TSourceLanguageKind Language;
        const wchar_t *Text, *Token;
    } const cases[] = {
        {lanPascal, L"«a := b;\nif c then d := e;»\n", L"\"if\" in line 2 : 1"},
        {lanPascal, L"«a := b end;»\n", L"\"end\" in line 1 : 8"},
        {lanPascal, L"«a := b;\n{$IFDEF X}\nc := d;»\n", L"\"{$IFDEF X}\" in line 2 : 1"},
        {lanPascal, L"Run;¦\n", L"\";\" in line 1 : 4"},
        {lanPascal, L"¦a := b", L"\"none\" in line 2 : 1"},
        {lanCSharp, L"int a = ¦b;\n", L"\"a\" in line 1 : 5"},
        {lanCSharp, L"List<int> a = ¦b;\n", L"\"a\" in line 1 : 11"},
        {lanCSharp, L"a += ¦b;\n", L"\";\" in line 1 : 7"},
        {lanCSharp, L"a = b = ¦c;\n", L"\"=\" in line 1 : 7"},
    };
    for (auto& test : cases) {
        std::wstring text = test.Text, message;
        After(test.Language, text, [&](auto& editor) {
            const auto caret = editor.EditorInterface->GetCursorPos();
            const auto selection = editor.EditorInterface->GetSelRect();
            try {
                TAssignmentReverser(editor).Execute();
            } catch (const EZERavuvException& error) {
                message = error.Message();
            }
            const auto place = *editor.EditorInterface->GetCursorPos();
            EXPECT_TRUE(message.ends_with(Format(L"line %d : %d", place.Line + 1, place.Column + 1)));
            editor.EditorInterface->SetCursorPos(*caret);   // for the comparison of the texts
            if (selection) editor.EditorInterface->SetSelRect(*selection);
        });
        EXPECT_EQ(message, std::wstring(L"Unexpected token ") + test.Token);
    }
}

TEST_F(TextTools, FormatReservedWords) {
    TUser user;
    Desktop->User = [&](TForm& form) {
        auto& dialog = dynamic_cast<TReservedWordStyleForm&>(form);
        user.Click(*dialog.StyleGroup.Buttons[rwsFirstCapital]);
        EXPECT_EQ(*dialog.SampleEdit.Text, L"Function Begin If Then Else End");
        user.Click(dialog.DontAskBox);
        user.Click(dialog.Ok);
    };
    const wchar_t* text = L"BEGIN {begin}\n  Beginner('begin', &begin);\nend.\n¦";
    const wchar_t* formatted = L"Begin {begin}\n  Beginner('begin', &begin);\nEnd.\n";
    EXPECT_EQ(After<TFormatReservedWordsWizard>(lanPascal, text), formatted);
    Desktop->User = [](TForm&) { FAIL() << "he is not asked again"; };
    EXPECT_EQ(After<TFormatReservedWordsWizard>(lanPascal, text), formatted);
    // Each dialect has its own
    EXPECT_EQ(After<TFormatReservedWordsWizard>(lanPascal, L"unit A;\nvar Method: PACKED record end;\nend.\n¦"),
              L"Unit A;\nVar Method: Packed Record End;\nEnd.\n");
    EXPECT_EQ(After<TFormatReservedWordsWizard>(lanPascal, L"namespace A;\nMETHOD B;\nend.\n¦"),
              L"Namespace A;\nMethod B;\nEnd.\n");
    ResWordFmtOptions().DontAskMeAgain = false;
}

TEST_F(TextTools, ArrangeWhiteSpace) {
    const wchar_t* text = L"¦\t\ta\tb  \n    c @\"  \n\t\td  \n\t\" \n \t \n\n";
    EXPECT_EQ(After<TExpandTabsWizard>(lanCSharp, text), L"    a\tb  \n    c @\"  \n\t\td  \n\t\" \n");
    EXPECT_EQ(After<TOptimalFillTabsWizard>(lanCSharp, text), L"\t\ta\tb  \n\t\tc @\"  \n\t\td  \n\t\" \n");
    EXPECT_EQ(After<TTrimWhiteSpaceWizard>(lanCSharp, text), L"\t\ta\tb\n    c @\"  \n\t\td  \n\t\"\n");

    TParsedModule<TCustomCSModuleEditor> module{lanCSharp, L"\t\ta¦b\n"};
    TExpandTabsWizard(module.Editor).Execute();
    EXPECT_EQ(module.Host.GetCursorPos(), (TTextPos{0, 5}));
}

TEST_F(TextTools, MakeStringsOfCode) {
    EXPECT_EQ(After<TCodeToStringWizard>(lanPascal, L"x\n«a := 'x';\n  b\n»c\n"),
              L"x\n'a := ''x'';'#13#10 + //0\n'  b'#13#10 + //1\nc\n");
    EXPECT_EQ(After<TCodeToStringWizard>(lanCSharp, LR"(«a = "\n" + 'b';»)"), LR"("a = \"\\n\" + 'b';\r\n" + //0)");
    EXPECT_THROW(After<TCodeToStringWizard>(lanPascal, L"¦a"), EZERavuvException);
}

TEST_F(TextTools, AlignCode) {
    TUser user;
    Desktop->User = [&](TForm& form) {
        auto& dialog = dynamic_cast<TCodeAlignmentForm&>(form);
        user.Click(dialog.Ok);
        EXPECT_EQ(user.Errors.back(), L"No alignment selected");
        user.Click(*dialog.Boxes[0]);
        user.Click(*dialog.Boxes[3]);
        user.Click(dialog.Ok);
    };
    EXPECT_EQ(After<TCodeAlignmentWizard>(lanPascal, L"«\ta: B; // c\n  abc: D; // e\n  x := 1;\n»  y: Z;\n"),
              L"  a  : B; // c\n  abc: D; // e\n  x := 1;\n  y: Z;\n");
    EXPECT_THROW(After<TCodeAlignmentWizard>(lanPascal, L"«  a: B;\n»  b: C;\n"), EZERavuvException);
}
