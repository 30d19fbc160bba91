#include "explorer/hints/SortingHints.h"
#include "ExplorerFixture.h"
#include "sourcemodel/parsers/ModuleExplorer.h"

// Hints about a module, and what the explorer's commands make of them.
class ExplorerHintsTest : public ExplorerTest {
protected:
    std::wstring Unsorted(TSortingCheck check = TSortingCheck::AsHints) {
        TMessagesItem hints;
        AddSortingHints(hints, FrontModule().GetModuleItem(), FrontModule().Designer(), check);
        return hints.GetMessagesText();
    }
    static void Run(TLWExplorerForm& form, TExplorerPart part, std::wstring_view name) {
        for (auto& command : ExplorerCommands(part))
            if (command.Name == name) return form.Run(command);
        throw std::logic_error("no such command");
    }
    TKeptOptions Pascal{PascalSortingOptions()}, CSharp{CSharpSortingOptions()};
};

TEST_F(ExplorerHintsTest, SortingATypeEndsItsHint) {
    TLWExplorerForm form;
    Open(L"A.cs", {L"class A", L"{", L"    public void Run()", L"    {", L"    }", L"    int x;", L"}", L"class B",
                   L"{", L"    int x;", L"    static int b = 1;", L"    static int a = b;", L"}"});
    EXPECT_EQ(Unsorted(), L"A is not sorted\r\n");
    Run(form, epContents, L"SortCurrentAction");
    EXPECT_EQ(Unsorted(), L"");
    CSharpSortingOptions().SortingHints = {};
    UserTypes({L"class A", L"{", L"    public void Run() { }", L"    int x;", L"}"});
    EXPECT_EQ(Unsorted(), L"");
    EXPECT_EQ(Unsorted(TSortingCheck::All), L"A is not sorted\r\n");

    Open(L"U.pas", {L"unit U;", L"interface", L"type", L"  TA = class", L"  public", L"    procedure Run;",
                    L"    procedure Add;", L"  end;", L"implementation", L"procedure TA.Run;", L"begin", L"end;",
                    L"procedure TA.Add;", L"begin", L"end;", L"end."});
    EXPECT_EQ(Unsorted(), L"TA is not sorted\r\n");
    Run(form, epContents, L"SortCurrentAction");
    EXPECT_EQ(Unsorted(), L"") << Utf8(JoinLines(Texts.Lines));

    // Those in a conditional stay there
    Open(L"V.pas", {L"unit V;",
                    L"interface",
                    L"type",
                    L"  TA = class",
                    L"  public",
                    L"    procedure Add;",
                    L"    procedure Run;",
                    L"    procedure Sum;",
                    L"  end;",
                    L"implementation",
                    L"procedure TA.Sum;",
                    L"begin",
                    L"end;",
                    L"{$IFDEF X}",
                    L"procedure TA.Add;",
                    L"begin",
                    L"end;",
                    L"{$ENDIF}",
                    L"procedure TA.Run;",
                    L"begin",
                    L"end;",
                    L"end."});
    EXPECT_EQ(Unsorted(), L"TA is not sorted\r\n");
    Run(form, epContents, L"SortCurrentAction");
    EXPECT_EQ(Unsorted(), L"") << Utf8(JoinLines(Texts.Lines));
}

TEST_F(ExplorerHintsTest, CommandsTakeWhatTheirHintsAreAbout) {
    TLWExplorerForm form;
    TExplorerSelection at;
    Open(L"A.cs", {L"class A", L"{", L"    public void Run() { }", L"    int x;", L"}", L"class B", L"{",
                   L"    public void Run() { }", L"    int x;", L"}"});
    at.Messages = {{L"B is not sorted", 6, 7}};
    Command(epMembers, L"SortingHintsAction").Run(form, at);
    EXPECT_EQ(Unsorted(), L"A is not sorted\r\n");

    Open(L"U.pas", {L"unit U;", L"interface", L"type", L"  TA = class", L"  private", L"  public",
                    L"    procedure Run; virtual; abstract;", L"  protected", L"  end;", L"implementation", L"end."});
    at.Messages = {{L"void private visibility", 5, 3}, {L"of a method", 7, 5}};
    Command(epMembers, L"ClassInterfaceHintsAction").Run(form, at);
    EXPECT_EQ(JoinLines(Texts.Lines, L"|"),
              L"unit U;|interface|type|  TA = class|  public|"
              L"    procedure Run; virtual; abstract;|  protected|  end;|implementation|end.|");
}

TEST_F(ExplorerHintsTest, AncestorsStandAboveTheirDescendants) {
    Open(L"U.pas", {L"unit U;", L"interface", L"type", L"  TB = class(TA) end;", L"  TA = class end;",
                    L"  TC = class(TA) end;", L"implementation", L"end."});
    TMessagesItem warnings;
    AddClassOrderWarnings(warnings, FrontModule().GetModuleItem());
    ASSERT_EQ(warnings.Messages.size(), 1u);
    EXPECT_EQ(warnings.Messages[0].Text, L"class TB declared before ancestor TA");
    EXPECT_EQ(warnings.Messages[0].Line, 4);
}
