#include "explorer/views/DocumentationPane.h"
#include "ExplorerFixture.h"

// The pane at work, by what the user sees and types.
class DocumentationPane : public ExplorerTest {
protected:
    DocumentationPane() {
        DocumentationOptions().ShowDocPane = true;
        Open(L"A.cs",
             {L"class A", L"{", L"    /// <summary>", L"    /// Runs.", L"    /// </summary>", L"    [Obsolete]",
              L"    void Run(int count)", L"    {", L"    }", L"    int x, y; int z;", L"}"});
    }
    void GoTo(int line, int column = 8) {
        Buffer->Caret = {line, column};
        Entities.Update();
    }
    std::wstring ErrorOf(TKey key) {
        try {
            Memo().SetFocus();
            static_cast<TForm&>(Form).Key(key);
        } catch (const EZERavuvException& e) {
            return e.Message();
        }
        return {};
    }
    TMemo& Memo() { return Find<TMemo>(Find<TDocumentationPane>(Form)); }

    TUser User;
    TLWExplorerForm Form;
    static constexpr TKey SaveKey = kCtrl | kAlt | 'S';
};

TEST_F(DocumentationPane, FollowsTheCaretUntilItsTextIsChanged) {
    GoTo(7);
    EXPECT_EQ(*Memo().Text, L"<summary>\r\nRuns.\r\n</summary>");
    GoTo(0);
    EXPECT_EQ(*Memo().Text, L"");
    EXPECT_FALSE(Memo().ReadOnly);
    GoTo(9, 18);   // what is written above would document x
    EXPECT_TRUE(Memo().ReadOnly);
    EXPECT_FALSE(HasButton(Form, L"DefaultTemplateAction"));
    GoTo(7);
    EXPECT_TRUE(HasButton(Form, L"DefaultTemplateAction"));
    Memo().Type(L"Walks.");
    GoTo(0);
    EXPECT_EQ(*Memo().Text, L"Walks.");
    EXPECT_EQ(ErrorOf(SaveKey), L"");
    EXPECT_EQ(Texts.Lines[2], L"    /// Walks.");
    EXPECT_EQ(Texts.Lines[3], L"    [Obsolete]");
    EXPECT_EQ(*Memo().Text, L"");   // of the class, where the caret is
}

TEST_F(DocumentationPane, LeavesTheNameAboveAClassAlone) {
    Open(L"B.pas", {L"unit B; interface type", L"{ TMain }", L"", L"TMain = class", L"end;", L"implementation end."});
    GoTo(3, 2);
    EXPECT_EQ(*Memo().Text, L"");
    Memo().Type(L"The window");
    EXPECT_EQ(ErrorOf(SaveKey), L"");
    EXPECT_EQ(Texts.Lines[1], L"{ TMain }");
    EXPECT_EQ(Texts.Lines[3], L"/// The window");
}

TEST_F(DocumentationPane, ALocalRoutineHasNoDocumentation) {
    Open(L"B.pas", {L"unit B; interface implementation", L"// Runs", L"procedure Run;", L"  procedure Step;",
                    L"  var I: Byte;", L"  begin", L"  end;", L"begin", L"end;", L"end."});
    GoTo(7, 2);
    EXPECT_EQ(*Memo().Text, L"Runs");
    for (int line : {3, 4, 5}) {
        GoTo(line, 4);
        EXPECT_EQ(*Memo().Text, L"");
        EXPECT_TRUE(Memo().ReadOnly);
    }
}

TEST_F(DocumentationPane, LosesNothingThatWasTyped) {
    GoTo(7);
    Memo().Type(L"Walks.");
    const auto before = Texts.Lines;
    auto& pane = Find<TDocumentationPane>(Form);
    pane.Visible = false;
    GoTo(0);
    pane.Visible = true;
    FrontModule().Detach();
    EXPECT_EQ(ErrorOf(SaveKey), L"Unable to save documentation: Original module A.cs changed.");
    EXPECT_EQ(*Memo().Text, L"Walks.");
    Open(L"B.cs", {L"class B { }"});
    EXPECT_EQ(ErrorOf(SaveKey), L"Unable to save documentation: Original module A.cs changed.");
    Open(L"A.cs", {});
    UserTypes({L"class A { }"});
    EXPECT_EQ(ErrorOf(SaveKey), L"Unable to save documentation: Original entity A::Run(count) not found.");
    EXPECT_EQ(Texts.Lines, TLines{L"class A { }"});
    EXPECT_EQ(*Memo().Text, L"Walks.");
    ErrorOf(kShift | kBack);   // asks, and this user says no
    EXPECT_EQ(*Memo().Text, L"Walks.");

    auto changed = before;   // by somebody else
    changed[3] = L"    /// Jumps.";
    UserTypes(changed);
    EXPECT_EQ(ErrorOf(SaveKey), L"");
    changed.insert(changed.begin() + 2, L"    /// Walks.");
    EXPECT_EQ(Texts.Lines, changed);
}

TEST_F(DocumentationPane, FollowsARenamedEntityAndAsksBeforeItWritesAboveAnother) {
    struct : TUser {
        std::wstring Heard;
        TAnswer Ask(const TQuestion&) override {
            Heard = L"a question";
            return TAnswer::Cancel;
        }
    } user;
    const TLines first = {L"class A", L"{", L"    void First() { }", L"    void Second() { }", L"}"};
    // When he saves, and has changed the two methods meanwhile
    const auto hears = [&](const wchar_t* third, const wchar_t* fourth) {
        UserTypes(first);
        GoTo(2);
        Memo().Type(L"Begins.");
        UserTypes({first[0], first[1], third, fourth, first[4]});
        user.Heard.clear();
        try {
            user.Heard = ErrorOf(SaveKey);
        } catch (const EAbort&) {}
        return user.Heard;
    };
    EXPECT_EQ(hears(L"    void Start() { }", L"    void Second() { }"), L"");
    EXPECT_EQ(Texts.Lines[2], L"    /// Begins.");
    EXPECT_EQ(hears(L"    int Sum(int a) { }", L"    void Second() { }"), L"a question");
    const auto savesAfterUndo = [&] {
        EXPECT_EQ(*Memo().Text, L"Begins.");
        UserTypes(first);
        EXPECT_EQ(ErrorOf(SaveKey), L"");
    };
    savesAfterUndo();
    EXPECT_EQ(hears(L"    void Second() { }", L"    void Third() { }"),
              L"Unable to save documentation: Original entity A::First() not found.");
    savesAfterUndo();
}

TEST_F(DocumentationPane, GivesBackWhatTheExplorerHadWhenItWasClosed) {
    GoTo(7);
    TMemoryStore settings;
    {
        TLWExplorerForm closed;
        Entities.ForceUpdate();
        Find<TMemo>(Find<TDocumentationPane>(closed)).Type(L"Walks.\r\nAnd \"jumps\".");
        UnsavedDocumentation().OnSessionEnd.Notify();   // Windows ends, and may not even close it
        UnsavedDocumentation().SaveTo(settings);
    }
    TMemoryStore closed;
    UnsavedDocumentation().SaveTo(closed);
    EXPECT_EQ(closed.Sections, settings.Sections);
    UnsavedDocumentation().LoadFrom(settings);
    TLWExplorerForm opened;
    GoTo(0);
    auto& memo = Find<TMemo>(Find<TDocumentationPane>(opened));
    EXPECT_EQ(*memo.Text, L"Walks.\r\nAnd \"jumps\".");
    memo.SetFocus();
    static_cast<TForm&>(opened).Key(SaveKey);
    EXPECT_EQ(Texts.Lines[2], L"    /// Walks.");
    EXPECT_EQ(Texts.Lines[3], L"    /// And \"jumps\".");
    EXPECT_FALSE(UnsavedDocumentation().Take());
}

TEST_F(DocumentationPane, HasTheKeysThatTheUserGivesIt) {
    const auto commands = ExplorerCommands(epDocumentation);
    auto& save = *std::ranges::find(commands, std::wstring(L"CommitAction"), &TExplorerCommand::Name);
    ExplorerShortcuts().Set(save, kCtrl | 'K');
    TMemoryStore stored;
    ExplorerShortcuts().SaveTo(stored);
    ExplorerShortcuts().Set(save, save.ShortCut);
    ExplorerShortcuts().LoadFrom(stored);
    GoTo(7);
    Memo().Type(L"Walks.");
    EXPECT_EQ(ErrorOf(kCtrl | 'K'), L"");
    EXPECT_EQ(Texts.Lines[2], L"    /// Walks.");
    ExplorerShortcuts().LoadFrom(TMemoryStore());
}

TEST_F(DocumentationPane, SharesNoKeyWithTheMembersCommandOfTheSameName) {
    auto selectAll = [](TExplorerPart part) -> const TExplorerCommand& {
        return *std::ranges::find(ExplorerCommands(part), std::wstring(L"SelectAllAction"), &TExplorerCommand::Name);
    };
    ExplorerShortcuts().Set(selectAll(epDocumentation), kCtrl | 'K');
    EXPECT_EQ(ExplorerShortcuts().Of(selectAll(epMembers)), selectAll(epMembers).ShortCut);
    ExplorerShortcuts().LoadFrom(TMemoryStore());
}
