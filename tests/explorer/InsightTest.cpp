#include "explorer/insight/InsightBars.h"
#include "ExplorerFixture.h"
#include "refactoring/templates/CodeSnippets.h"
#include "shared/EditorFactory.h"
#include "sourcemodel/services/TypeHistories.h"
#include "wizards/templates/CodeTemplates.h"

// What the bar makes of the selected members.
class InsightBarTest : public ExplorerTest {
protected:
    void Select(const std::vector<int>& rows) {
        auto& members = Find<TMembersList>(Form);
        members.Mark(rows, rows.empty() ? -1 : rows.front());
        Form.UpdateAll();
    }
    const TItem& Item(const wchar_t* name) { return *Bar().Find(name); }
    void Choose(const wchar_t* name, const wchar_t* caption) {
        TMenu menu;
        Item(name).OnOpen(menu);
        for (auto& entry : menu)
            if (entry.Action && entry.Action->Text == caption) return Guard([&] { entry.Action->Execute(); });
        ADD_FAILURE() << Utf8(caption);
    }
    TLines Offered(const wchar_t* name) {
        TMenu menu;
        Item(name).OnOpen(menu);
        TLines captions;
        for (auto& entry : menu)
            captions.push_back(entry.Action->Text);
        return captions;
    }
    template <class T> void Enter(const wchar_t* text) { Enter<T>(Bar(), text); }
    template <class T> void Enter(TInsightBar& bar, const wchar_t* text) {
        auto& field = Find<T>(bar);
        field.Enter();
        field.Type(text);
        Guard([&] { field.Key(kEnter); });
    }
    TColor TypeColor() { return dynamic_cast<TFieldColors&>(Find<TTypeNameEdit>(Bar())).Back; }
    TInsightBar& Bar() { return Find<TInsightBar>(Form); }
    std::wstring Text() const { return JoinLines(Texts.Lines, L"\n"); }
    bool HasLine(const wchar_t* line) const { return std::ranges::count(Texts.Lines, line) == 1; }

    TUser User;
    TLWExplorerForm Form;
};

TEST_F(InsightBarTest, ChangesCSharpMembers) {
    Open(L"A.cs", {L"class A", L"{", L"    private int x;", L"    public void Run() { }",
                   L"    private int Stop(int x) { return x; }", L"    A() { }", L"}"});
    Select({1});
    EXPECT_EQ(Find<TTypeNameEdit>(Bar()).Text, L"void");
    Choose(L"Visibility", L"internal");
    EXPECT_TRUE(HasLine(L"    internal void Run() { }")) << Utf8(Text());
    Select({1});
    Choose(L"Binding", L"Virtual");
    EXPECT_TRUE(HasLine(L"    internal virtual void Run() { }")) << Utf8(Text());
    Select({0, 2});   // a field and a method
    EXPECT_FALSE(Item(L"Binding").Action->Visible);
    TypeNamesHistory(lanCSharp).clear();
    for (auto* typed : {L"short", L"long"})
        Enter<TTypeNameEdit>(typed);
    EXPECT_TRUE(HasLine(L"    private long x;")) << Utf8(Text());
    EXPECT_TRUE(HasLine(L"    private long Stop(int x) { return x; }")) << Utf8(Text());
    int changes = 0;   // one edit, or Undo Last would give nothing back
    auto& type = Find<TTypeNameEdit>(Bar());
    Writer->OnChange = [&, told = Writer->OnChange] {
        changes++;
        told();
    };
    type.Enter();
    type.Type(L"");
    for (const TKey key : {kDown, kDown, kEnter})
        Guard([&] { type.Key(key); });
    EXPECT_TRUE(HasLine(L"    private short x;")) << Utf8(Text());
    EXPECT_EQ(changes, 2);   // its begin and its end
    Enter<TTypeNameEdit>(L"long");
    Select({1, 2});   // both get what the first one lacks
    Item(L"NewModifier").Action->Execute();
    EXPECT_NE(Text().find(L"virtual new void Run"), std::wstring::npos) << Utf8(Text());
    EXPECT_NE(Text().find(L"new long Stop"), std::wstring::npos) << Utf8(Text());
    Select({0});
    for (const std::wstring type : {L"byte[]", L"int?", L"List<int>[]", L"int*", L"global::A.B<C, D[,]>"}) {
        Enter<TTypeNameEdit>(type.c_str());
        EXPECT_TRUE(HasLine((L"    private " + type + L" x;").c_str())) << Utf8(Text());
    }
    EXPECT_EQ(User.Errors, TLines());

    const auto before = Text();
    for (auto* typed : {L"not a type!", L"int)", L"int // x"})
        Enter<TTypeNameEdit>(typed);
    EXPECT_EQ(User.Errors.size(), 3);
    EXPECT_EQ(Text(), before);
}

TEST_F(InsightBarTest, ChangesPascalMembers) {
    Open(L"A.pas", {L"unit A;", L"interface", L"type", L"  TA = class", L"  private", L"    procedure Run;",
                    L"    procedure Stop;", L"  public", L"  end;", L"implementation", L"procedure TA.Run;", L"begin",
                    L"end;", L"procedure TA.Stop;", L"begin", L"end;", L"end."});
    Select({0});
    EXPECT_EQ(Find<TTypeNameEdit>(Bar()).Text, L"void");
    const auto before = Text();
    Enter<TTypeNameEdit>(L"void");   // it says that there is none, and is no type
    EXPECT_EQ(Text(), before);
    Select({0, 1});
    Choose(L"Binding", L"Virtual");
    EXPECT_TRUE(HasLine(L"    procedure Run; virtual;")) << Utf8(Text());
    EXPECT_TRUE(HasLine(L"    procedure Stop; virtual;")) << Utf8(Text());
    Select({0, 1});
    Enter<TTypeNameEdit>(L"Integer");
    EXPECT_TRUE(HasLine(L"function TA.Stop: Integer;")) << Utf8(Text());
    Select({0, 1});
    Choose(L"CallConvention", L"stdcall");
    EXPECT_EQ(User.Errors, TLines());
}

TEST_F(InsightBarTest, OffersWhatTheSelectionCanHave) {
    Open(L"A.cs", {L"class A", L"{", L"    A() { }", L"    int x;", L"    static int y;", L"    void Run() { }", L"}"});
    Select({1, 2});
    EXPECT_EQ(Offered(L"FieldKind"), (TLines{L"Instance Field", L"Static Field"}));
    EXPECT_FALSE(Item(L"Params").Action->Visible);
    EXPECT_EQ(TypeColor(), -1);
    Select({1, 3});   // their types differ
    EXPECT_NE(TypeColor(), -1);
    Select({});
    EXPECT_FALSE(Item(L"Visibility").Action->Enabled);
    EXPECT_FALSE(Find<TTypeNameEdit>(Bar()).Enabled);
}

TEST_F(InsightBarTest, WritesSnippetsAndLeadsToTheirEditor) {
    TCodeTemplates templates;
    Open(L"A.cs", {L"class A", L"{", L"    void Run() { }", L"}"});
    Select({0});
    const auto hint = Item(L"EntityType").Action->Hint;
    EXPECT_EQ(hint, L"@Entity declaration|void Run()\r\nin A\r\n\r\nClick to locate Run");
    auto& type = *CodeSnippets(lanCSharp).FindSnippetType(MethodSnippets);
    EditorFactory().RegisterEditor(ekCodeSnippetType, [&](TEditable& edited) {
        EXPECT_EQ(&edited, &type);
        type.AddPredefinedSnippet(L"Stops", L"Stop();");
        return true;
    });
    Choose(L"AddCodeSnippet", L"Edit implementation snippets...");
    EditorFactory().UnregisterEditor(ekCodeSnippetType);
    Choose(L"AddCodeSnippet", L"Stops");
    EXPECT_NE(Text().find(L"Stop();"), std::wstring::npos) << Utf8(Text());
    EXPECT_EQ(User.Errors, TLines());
    type.DeleteSnippet(*type.FindSnippet(L"Stops"));
}

// The user has typed above the members, and nobody has told the explorer yet.
TEST_F(InsightBarTest, NeverTouchesEntitiesOfAnOlderParse) {
    Open(L"A.cs", {L"class A", L"{", L"    int x;", L"}"});
    Select({0});
    Texts.Lines.insert(Texts.Lines.begin(), L"// New");
    FrontModule().MarkModified();
    Enter<TTypeNameEdit>(L"long");
    EXPECT_TRUE(HasLine(L"    long x;")) << Utf8(Text());

    Select({0});
    Texts.Lines[3] = L"    int other;";
    FrontModule().MarkModified();
    Enter<TTypeNameEdit>(L"byte");
    EXPECT_TRUE(HasLine(L"    int other;")) << Utf8(Text());
}

TEST_F(InsightBarTest, TheEditorsBarFollowsTheCaretAndTheExplorer) {
    Open(L"A.cs", {L"class A", L"{", L"    int x;", L"    void Run() { }", L"    A() { }", L"}"});
    TForm above(L"");
    TEditorInsightBar bar(above);
    above.Layout = Column(bar);
    above.Bounds = {0, 0, 600, 30};
    Buffer->Caret = {3, 10};
    Entities.Update();
    auto& name = Find<TEditCombo>(bar);
    EXPECT_EQ(*name.Text, L"A.Run");
    Enter<TEditCombo>(bar, L"Go");
    EXPECT_TRUE(HasLine(L"    void Go() { }")) << Utf8(Text());
    Buffer->Caret = {4, 5};   // constructors are called as their class
    Entities.Update();
    EXPECT_EQ(*name.Text, L"");
    Enter<TEditCombo>(bar, L"B");
    EXPECT_TRUE(HasLine(L"    A() { }")) << Utf8(Text());

    above.HasFocus = false;
    Form.OnFocus(true);
    MainOptions().HideToolbar(mtEntityInsight);
    Select({0});
    EXPECT_EQ(*name.Text, L"A.x");
    Select({0, 1});
    Form.OnFocus(false);
    above.HasFocus = true;
    Entities.ForceUpdate();
    Enter<TTypeNameEdit>(bar, L"long");
    EXPECT_TRUE(HasLine(L"    long x;") && HasLine(L"    long Go() { }")) << Utf8(Text());
    MainOptions().ShowToolbar(mtEntityInsight);
}
