#include "engine/editor/EntityCommands.h"
#include "engine/editor/ClipboardCommands.h"
#include "engine/editor/PropertyLinks.h"
#include "ScriptedUser.h"

// The commands that all languages share, on modules of C#.

namespace {
struct TPlainEditor : TModuleEditor {
    TPlainEditor(TModuleItem* module, TEditSynchronizer* synchronizer)
        : TModuleEditor(module, synchronizer, lanCSharp) {}
    TConversionKinds GetConversionKinds() const override { return {ckField, {ckProperty, ckResClause}}; }
    TLines WriteCopyText(const TEntityCopy& copy) override {
        TLines lines{WriteCopyBufferHeader({copy.CopyKind, lanCSharp})};
        for (auto* item : copy.Items)
            lines.push_back(GetSourceLine(item->LineNr));
        return lines;
    }
    void DeleteCutEntities(const TEntityCopy& copy) override { DeleteEntityList(copy.Items); }
    void PasteEntities(TCodeItem* target, TCodeItem*, TLines lines, const TPasteSettings&) override {
        CheckPasteBuffer(*this, lines);
        InsertLines(target->GetEndLine(), lines);
    }
};

const wchar_t Source[] = L"class A\r\n"
                         L"{\r\n"
                         L"    int x;   // first\r\n"
                         L"\r\n"
                         L"    // shows it\r\n"
                         L"    void Show()\r\n"
                         L"    {\r\n"
                         L"    }\r\n"
                         L"\r\n"
                         L"\tint  y;\r\n"
                         L"}\r\n";
}

class EntityCommands : public testing::Test {
protected:
    void CaretAt(int line, int column = 5) { M.Host.SetCursorPos({line, column}); }
    TParsedModule<TPlainEditor> M{lanCSharp, Source};
    TPlainEditor& Editor = M.Editor;
    TScriptedUser User;
};

TEST_F(EntityCommands, FindWhatStandsAtTheCaret) {
    CaretAt(6);
    EXPECT_EQ(Editor.EntityAtCursor(true)->Name, L"Show");
    auto [member, container] = Editor.GetCursorItems();
    EXPECT_EQ(member->Name, L"Show");
    EXPECT_EQ(container->Name, L"A");
    EXPECT_EQ(&Editor.ClassAtCursorFor(ckMethod), container);
    EXPECT_EQ(&Editor.RenameScopeContainer(*member), member);
    EXPECT_EQ(Editor.FindLastChild(*container, ckField, {scDefault, scStrictPrivate})->Name, L"y");
    M.Host.Caret.reset();
    EXPECT_THROW(Editor.EntityAtCursor(true), EAbort);
}

TEST_F(EntityCommands, MoveEntitiesWithAllThatBelongsToThem) {
    CaretAt(7, 4);
    Editor.MoveUp();
    EXPECT_EQ(M.Host.Text(),
              L"class A\r\n{\r\n    // shows it\r\n    void Show()\r\n    {\r\n    }\r\n\r\n    int x;   // first\r\n"
              L"\r\n\tint  y;\r\n}\r\n");
    EXPECT_EQ(Editor.EditResult.EntityLines, std::vector{3});
    EXPECT_EQ(Editor.EditResult.Cursor, (TTextPos{5, 4}));

    M.Open(Source);
    MoveEntities(Editor, {&M.Item(L"x")}, &M.Item(L"y"));
    EXPECT_EQ(M.Host.Text(),
              L"class A\r\n{\r\n    // shows it\r\n    void Show()\r\n    {\r\n    }\r\n\r\n\tint  y;\r\n"
              L"\r\n    int x;   // first\r\n}\r\n");
    EXPECT_EQ(Editor.EditResult.EntityLines, std::vector{9});

    M.Open(L"class A {}\r\n\r\nclass B {}");
    MoveItemDown(Editor, &M.Item(L"A"));
    EXPECT_EQ(M.Host.Text(), L"class B {}\r\n\r\nclass A {}");

    M.Open(Source);
    EXPECT_EQ(ErrorOf([&] {
                  MoveEntities(Editor, {&M.Item(L"x"), &M.Item(L"y")}, &M.Item(L"Show"));
              }),
              L"Entities surrounding target entity.\rUnable to determine insertion position.");
    EXPECT_EQ(ErrorOf([&] { MoveItemUp(Editor, &M.Item(L"x")); }), L"No entity found in this direction");
    EXPECT_EQ(M.Host.Text(), Source);
}

TEST_F(EntityCommands, RefuseWhatSharesALine) {
    const wchar_t text[] = L"class A { int x;\r\nint y; }\r\n";
    M.Open(text);
    for (auto* name : {L"x", L"y"}) {
        EXPECT_NE(ErrorOf([&] { DeleteMembers(Editor, {&M.Item(name)}); }), L"");
        EXPECT_NE(ErrorOf([&] { CommentOutItem(Editor, M.Item(name)); }), L"");
        EXPECT_NE(ErrorOf([&] { CutToClipboard(Editor, {copyMembers, &M.Item(L"A"), {&M.Item(name)}}); }), L"");
    }
    EXPECT_NE(ErrorOf([&] { MoveItemUp(Editor, &M.Item(L"y")); }), L"");
    EXPECT_EQ(M.Host.Text(), text);
}

TEST_F(EntityCommands, DeleteAfterAskingAndCommentOut) {
    User.Answers = {TAnswer::Cancel, TAnswer::Ok};
    TItemList items{&M.Item(L"x"), &M.Item(L"Show")};
    EXPECT_THROW(DeleteSelectedMembers(Editor, items), EAbort);
    EXPECT_EQ(M.Host.Text(), Source);
    DeleteSelectedMembers(Editor, {&M.Item(L"x"), &M.Item(L"Show")});
    EXPECT_EQ(User.Seen, TLines(2, L"Delete selected members (2)"));
    EXPECT_EQ(M.Host.Text(), L"class A\r\n{\r\n\tint  y;\r\n}\r\n");
    EXPECT_TRUE(Editor.EditResult.Flags.Has(erDeletion));

    CommentOutItem(Editor, M.Item(L"y"));
    EXPECT_EQ(M.Host.Text(), L"class A\r\n{\r\n// TODO: y\r\n//int  y;\r\n}\r\n");
}

TEST_F(EntityCommands, ConvertOnlyWhatCanBeConverted) {
    CaretAt(5);
    EXPECT_EQ(ErrorOf([&] { ConvertMemberAtCursor(Editor, ckProperty); }),
              L"Converting Method into Property not supported");
    CaretAt(2);
    EXPECT_EQ(ErrorOf([&] { ConvertMemberAtCursor(Editor, ckEvent); }),
              L"Converting members into Event not supported.");
    EXPECT_EQ(ErrorOf([&] { ConvertMemberAtCursor(Editor, ckResClause); }),
              L"Converting Field into Method Resolution Clause not supported in this context");
    EXPECT_EQ(ErrorOf([&] { ConvertMemberAtCursor(Editor, ckProperty); }), L"This function is not implemented");
    CaretAt(0, 0);
    EXPECT_EQ(ErrorOf([&] { ConvertMemberAtCursor(Editor, ckEvent); }),
              L"No class member found at this position to convert to Event");
}

TEST_F(EntityCommands, CutOnlyWhatTheClipboardTook) {
    struct TBusy : TClipboard {
        void SetText(const std::wstring&, const TFormats&) override { throw EError(L"The clipboard is busy"); }
    };
    {
        TBusy busy;
        EXPECT_THROW(CutToClipboard(Editor, {copyMembers, &M.Item(L"A"), {&M.Item(L"x")}}), EError);
        EXPECT_EQ(M.Host.Text(), Source);
    }
    TClipboard clipboard;
    CutToClipboard(Editor, {copyMembers, &M.Item(L"A"), {&M.Item(L"x")}});
    EXPECT_EQ(clipboard.Text(), L"//LWWIN:MEMBERSCOPY;Language=C#\r\n    int x;   // first\r\n");
    PasteFromClipboard(Editor, &M.Item(L"A"), &M.Item(L"A"));
    EXPECT_EQ(M.Host.Text(),
              L"class A\r\n{\r\n    // shows it\r\n    void Show()\r\n    {\r\n    }\r\n\r\n\tint  y;\r\n"
              L"    int x;   // first\r\n}\r\n");
    clipboard.SetText(L"int x;");
    EXPECT_EQ(ErrorOf([&] { PasteFromClipboard(Editor, &M.Item(L"A"), nullptr); }),
              L"Cannot paste: copy buffer signature not found.");
    clipboard.SetText(L"//LWWIN:PROCEDURECOPY\r\nprocedure A;");
    EXPECT_EQ(ErrorOf([&] { PasteFromClipboard(Editor, &M.Item(L"A"), nullptr); }),
              L"Cannot mix source languages in paste operations");
}

TEST_F(EntityCommands, LeaveTheDesignerItsOwn) {
    struct TFormDesigner : TDesignerInterface {
        bool IsComponentField(const TFieldItem& field) override { return field.Name == L"x"; }
        bool IsEventHandler(const TMethodItem&) override { return true; }
        TEventInfoList GetEventLinks(const std::wstring&, const std::wstring&) override {
            return {{L"Button", L"Click", L"Show"}};
        }
    } designer;
    Editor.Designer = &designer;
    TItemList items{&M.Item(L"Show")};
    EXPECT_EQ(ErrorOf([&] { Editor.FilterDesignerItems(items, TModuleEditor::dgWiredHandlers); }),
              L"Operation is blocked for Components and/or Event Handlers");
    items = {&M.Item(L"x"), &M.Item(L"y")};
    Editor.FilterDesignerItems(items, TModuleEditor::dgComponents);
    EXPECT_EQ(items, TItemList{&M.Item(L"y")});
    EXPECT_EQ(User.Seen, TLines{L"Removed Components from selection"});
    items = {&M.Item(L"Show")};
    User.Answers = {TAnswer::Cancel, TAnswer::Ok};
    EXPECT_THROW(Editor.FilterDesignerItems(items, TModuleEditor::dgAskForWiredHandlers), EAbort);
    items = {&M.Item(L"Show")};
    Editor.FilterDesignerItems(items, TModuleEditor::dgAskForWiredHandlers);
    EXPECT_EQ(items.size(), 1u);
}

TEST_F(EntityCommands, RememberAnswersThatNeedNoSecondQuestion) {
    TDictionary renames{{L"A", L"B"}};
    User.Answers = {TAnswer::Cancel, TAnswer::Yes};
    User.Checks = true;
    EXPECT_FALSE(Editor.ConfirmParamRename({}));
    EXPECT_FALSE(Editor.ConfirmParamRename(renames));
    EXPECT_TRUE(Editor.ConfirmParamRename(renames));
    EXPECT_TRUE(Editor.ConfirmParamRename(renames));
    EXPECT_EQ(User.Seen, TLines(2, L"Rename Parameters:\r\nA => B\r\nStrings and comments change, too."));
    Editor.Options.GetRippleRenameOptions().ParamRenameMode = prmAsk;

    User.Answers = {TAnswer::No};
    EXPECT_FALSE(Editor.ConfirmPropertyCompletion(L"Foo"));
    EXPECT_FALSE(Editor.ConfirmPropertyCompletion(L"Foo"));
    Editor.Options.PropertyCompletionMode = pcmConfirmation;
}

TEST(PropertyLinks, FindTheMembersBehindAProperty) {
    RegisterPropertyLinks();
    TParsedModule<TModuleEditor> m(
        lanPascal, L"unit A;\r\ninterface\r\ntype\r\n  TA = class\r\n  private\r\n    FFoo: Integer;\r\n"
                   L"    procedure SetFoo(const Value: Integer);\r\n  public\r\n"
                   L"    property Foo: Integer read FFoo write SetFoo;\r\n"
                   L"    property Twin: Integer read FFoo write Missing;\r\n"
                   L"  end;\r\nimplementation\r\nend.\r\n");
    auto& links = static_cast<TPascalPropertyLinks&>(static_cast<TPropertyItem&>(m.Item(L"Foo")).GetLinks());
    EXPECT_EQ(links.Read.Kind, rwField);
    EXPECT_EQ(links.Write.Kind, rwMethod);
    EXPECT_EQ(links.StateField, &m.Item(L"FFoo"));
    EXPECT_TRUE(links.SetterValueIsConst);
    EXPECT_EQ(links.SetterValueName, L"Value");
    auto& twin = static_cast<TPascalPropertyLinks&>(static_cast<TPropertyItem&>(m.Item(L"Twin")).GetLinks());
    EXPECT_EQ(twin.Read.Kind, rwCustom);
    EXPECT_EQ(twin.Write.Kind, rwCustom);
    EXPECT_EQ(twin.Write.Item, nullptr);

    TItemList items{&m.Item(L"Foo")};   // the field has another user
    m.Editor.AddAccessMembers(items, true);
    EXPECT_EQ(items, (TItemList{&m.Item(L"Foo"), &m.Item(L"SetFoo")}));
}
