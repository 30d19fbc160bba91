#include "engine/csharp/CSharpOptions.h"
#include "engine/editor/CopyBuffer.h"
#include "engine/editor/EditorTools.h"
#include "engine/editor/EditResult.h"
#include "engine/editor/TemplateCommands.h"
#include "engine/IDEServices.h"
#include "engine/pascal/PascalOptions.h"
#include "engine/text/CodeWrap.h"
#include "support/TestEditor.h"
#include <gtest/gtest.h>

// What the engine keeps and hands on: edit results, options, copy buffers, registries.

TEST(EditResult, MovesItsLinesWithLaterEdits) {
    TEditResult result([] { return nullptr; });
    result.SetEntityLine(10);
    result.SetEntityLine(20);
    result.SetCursor(5, 7, -1);
    result.AddEntityLine(9);
    result.AddEntityLine(11);
    result.LinesInserted(6, 2);
    EXPECT_EQ(result.EntityLine, 12);
    EXPECT_EQ(result.TopLine, 5);
    EXPECT_EQ(result.Cursor, (TTextPos{9, -1}));
    result.LinesInserted(12, -3);
    EXPECT_EQ(result.EntityLines, (std::vector{11, 10}));

    result.Clear();
    result.MarkDeletion();
    EXPECT_EQ(result.Flags, (TEditResult::TFlags{erDeletion, erMembers}));
    EXPECT_EQ(result.EntityLine, -1);
    EXPECT_TRUE(result.EntityLines.empty());
    result.LinesInserted(0, 5);
    EXPECT_EQ(result.Cursor.Line, -1);
}

TEST(EditorOptions, KeepToTheirLimits) {
    TModuleEditorOptions options;
    options.BlockIndention = 0;
    options.WrapMargin = 2000;
    options.WrapIndention = -3;
    options.AutoIDESync = true;
    EXPECT_EQ(options.BlockIndention, 1);
    EXPECT_EQ(options.WrapMargin, 1024);
    EXPECT_EQ(options.WrapIndention, 0);
    EXPECT_FALSE(options.AutoIDESync);
    auto stored = [&] {
        TMemoryStore store;
        SaveProperties(options, store, L"Editing");
        return store.Find(L"Editing", L"AutoIDESync").has_value();
    };
    EXPECT_FALSE(stored());
    options.EnableAutoIDESync();
    EXPECT_TRUE(options.AutoIDESync);
    EXPECT_TRUE(stored());

    auto& csharp = TModuleEditorOptions::ForLanguage(lanCSharp);
    EXPECT_EQ(&csharp, &TModuleEditorOptions::ForLanguage(lanCSharp));
    EXPECT_EQ(csharp.Language, lanCSharp);
    EXPECT_FALSE(csharp.AppendMembers());
    EXPECT_FALSE(TCSharpEditorOptions().AutoCompleteUsedUnits);
}

TEST(CopyBuffer, ReadsWhatItWrites) {
    EXPECT_EQ(WriteCopyBufferHeader({copyMembers, lanCSharp}), L"//LWWIN:MEMBERSCOPY;Language=C#");
    EXPECT_EQ(WriteCopyBufferHeader({copyMembers, lanPascal}), L"//LWWIN:MEMBERSCOPY");
    struct {
        TLines Lines;
        std::optional<TCopyBufferHeader> Header;
    } cases[] = {
        {{L" //lwwin:classcopy ; language = C#", L"class A {}"}, TCopyBufferHeader{copyClass, lanCSharp}},
        {{L"//LWWIN:PROCEDURECOPY", L"procedure A;"}, TCopyBufferHeader{copyProcedure, lanPascal}},
        {{L"//LWWIN:MODULECOPY", L"", L"{ x } UNIT A;"}, TCopyBufferHeader{copyModule, lanPascal}},
        {{L"//LWWIN:MODULECOPY", L"class A"}, TCopyBufferHeader{copyModule, lanUndefined}},
        {{L"//LWWIN:MODULECOPY;Language=Default language"}, TCopyBufferHeader{copyModule, lanUndefined}},
        {{L"procedure A;"}, {}},
        {{}, {}},
    };
    for (auto& [lines, header] : cases) {
        auto text = lines;
        auto read = ReadCopyBufferHeader(lines);
        ASSERT_EQ(read.has_value(), header.has_value());
        EXPECT_EQ(lines.size(), text.size() - (read ? 1 : 0));
        if (!read) continue;
        EXPECT_EQ(read->CopyKind, header->CopyKind);
        EXPECT_EQ(read->Language, header->Language) << Utf8(text[0]);
    }
}

TEST(CodeWrap, BreaksBeforeTheTokenThatCrossesTheMargin) {
    std::wstring line = L"  procedure Foo(const First: Integer; const Second: string);";
    EXPECT_EQ(WrapCode(line, lanPascal, 40, 4, 2),
              (TLines{L"  procedure Foo(const First: Integer;", L"      const Second: string);"}));
    EXPECT_EQ(WrapCode(L"\tshort  ", lanPascal, 40, 4, 2), (TLines{L"  short"}));
    std::wstring word(50, L'x');
    EXPECT_EQ(WrapCode(word, lanPascal, 40, 4, 2), (TLines{word}));
    EXPECT_EQ(WrapCode(L"a " + word + L" b", lanPascal, 40, 4, 2), (TLines{L"a", L"    " + word, L"    b"}));
}

TEST(Wizards, AreFoundByTheirNames) {
    static int runs = 0;
    struct TCount : TModuleEditorWizard {
        using TModuleEditorWizard::TModuleEditorWizard;
        void Execute() override { runs++; }
    };
    auto create = [](TModuleEditor& editor) -> std::unique_ptr<TModuleEditorWizard> {
        return std::make_unique<TCount>(editor);
    };
    RegisterModuleEditorWizard({L"TCount", lanPascal, create});
    TModuleItem module;
    TModuleEditor editor(&module, nullptr);
    RunWizard(editor, L"tcount");
    RunWizard(editor, L"TOther");
    EXPECT_EQ(runs, 1);
    module.SetLanguage(&CSharp());
    EXPECT_THROW(RunWizard(editor, L"TCount"), EZERavuvException);
}

TEST(NullEditors, RefuseOrDoNothing) {
    EXPECT_THROW(RefactoringEditorOf(nullptr).ExtractMethod(), EZERavuvException);
    EntityInsightEditorOf(nullptr).ChangeType({}, L"Integer");
    EXPECT_TRUE(ClassEditorOf(nullptr).IsNull());
}

TEST(IDEServices, PutTheCaretOnTheName) {
    struct TFind : TLWQIDEServices {
        void Run(TIDEService, TCodeItem* item, TEditorInterface& editor) override { SelectEntityName(item, editor); }
    };
    TTestEditor host(L"function Foo: Foo;\r\n", L"A.pas");
    TProcData routine;
    routine.Name = L"foo";
    routine.LineNr = 0;
    routine.SetStartPos(1);
    EXPECT_THROW(IDEServices().Run(isFind, &routine, host), EZERavuvException);
    TFind find;
    IDEServices().Run(isFind, &routine, host);
    EXPECT_EQ(host.Caret, (TTextPos{0, 9}));
}
