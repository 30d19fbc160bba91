/*
 * Runs the sort and rearrange commands on small Pascal units and compares the resulting text, in
 * nearly every case the whole unit, so a lost comment, directive, section word or line break fails
 * a test. The fixture helpers wrap declarations and method bodies into a unit, run a command on it
 * and return the text, while a few tests open the unit and read the host text themselves. Where
 * the expected text equals the input, the order carries meaning and sorting has to leave it alone.
 * Declarations and bodies are both covered, since sorting a class also reorders its
 * implementations.
 */
#include "OrvelFixture.h"
#include "refactoring/MemberSorters.h"
#include "sourcemodel/services/PascalCodeItemSort.h"

// Sorted classes still compile, do what they did, and have lost nothing.
class SortedClasses : public TOrvelFixture {
protected:
    // Sorts every class in the unit. Tests that only care about declarations leave the bodies
    // empty.
    std::wstring Sorted(const std::wstring& types, const std::wstring& bodies = {}) {
        return After(Unit(types, bodies), [&] { Editor.SortAllClasses(false); });
    }
    // Sorts a single type looked up by name, so the given text must declare TA.
    std::wstring SortedOne(const std::wstring& types) {
        return After(Unit(types), [&] { Editor.SortClasses({&M.Item(L"TA")}); });
    }
    const TMemberSorters Sorters{};
    TSortingOptionsBase& Options = PascalSortingOptions();
    // Must stay below Options: members are initialised in declaration order, and this one is built
    // from that reference.
    TKeptOptions KeptOrder{Options};
};

// Sections end up from strict private to published. The two private sections merge, so FB joins
// FA, and the comment beside the dropped second heading survives on a line of its own. The comment
// beside published stays there because that heading is kept. A section holding nothing but a
// comment, like protected here, must not vanish.
TEST_F(SortedClasses, KeepTheWordsOfTheirSections) {
    EXPECT_EQ(Sorted(L"  TA = class\r\n"
                     L"  published // seen\r\n"
                     L"    property Z: Byte read FZ;\r\n"
                     L"  strict private\r\n"
                     L"    FZ: Byte;\r\n"
                     L"  private\r\n"
                     L"    FA: Byte;\r\n"
                     L"    { Methods }\r\n"
                     L"  protected\r\n"
                     L"    { Protected }\r\n"
                     L"  public\r\n"
                     L"    procedure B;\r\n"
                     L"  private // more\r\n"
                     L"    FB: Byte;\r\n"
                     L"  end;\r\n"),
              Unit(L"  TA = class\r\n"
                   L"  strict private\r\n"
                   L"    FZ: Byte;\r\n"
                   L"  private\r\n"
                   L"    FA: Byte;\r\n"
                   L"    FB: Byte;\r\n"
                   L"    { Methods }\r\n"
                   L"  // more\r\n"
                   L"  protected\r\n"
                   L"    { Protected }\r\n"
                   L"  public\r\n"
                   L"    procedure B;\r\n"
                   L"  published // seen\r\n"
                   L"    property Z: Byte read FZ;\r\n"
                   L"  end;\r\n"));
}

// The first comment under a section word belongs to the section and stays on top, although FB
// follows it. The second comment belongs to FB and moves down with it when FA goes first.
TEST_F(SortedClasses, KeepTheHeadlinesOfTheirSections) {
    EXPECT_EQ(Sorted(L"  TA = class\r\n"
                     L"  private\r\n"
                     L"    { Private declarations }\r\n"
                     L"    { of FB }\r\n"
                     L"    FB: Byte;\r\n"
                     L"    FA: Byte;\r\n"
                     L"  end;\r\n"),
              Unit(L"  TA = class\r\n"
                   L"  private\r\n"
                   L"    { Private declarations }\r\n"
                   L"    FA: Byte;\r\n"
                   L"    { of FB }\r\n"
                   L"    FB: Byte;\r\n"
                   L"  end;\r\n"));
}

// Whether Z and A are published or public depends on X, so no single section can be named for
// them. The text stays as it is, even though A would otherwise come before Z.
TEST_F(SortedClasses, KeepTheWordsThatDependOnACondition) {
    const std::wstring text = L"  TA = class\r\n"
                              L"  private\r\n"
                              L"    FA: Byte;\r\n"
                              L"  {$IFDEF X}\r\n"
                              L"  published\r\n"
                              L"  {$ELSE}\r\n"
                              L"  public\r\n"
                              L"  {$ENDIF}\r\n"
                              L"    procedure Z;\r\n"
                              L"    procedure A;\r\n"
                              L"  end;\r\n";
    EXPECT_EQ(Sorted(text), Unit(text));
}

// Z and Y share a line and Y's parameters run on to the next, so neither can move without the
// other. Both lines travel as one block with their trailing comment, Z still ahead of Y, and A
// goes above them.
TEST_F(SortedClasses, HoldMembersOfSharedLinesAndSeveral) {
    EXPECT_EQ(Sorted(L"  TA = class\r\n"
                     L"    procedure Z; procedure Y(A: Byte;\r\n"
                     L"      B: Byte); // y\r\n"
                     L"    procedure A;\r\n"
                     L"  end;\r\n"),
              Unit(L"  TA = class\r\n"
                   L"    procedure A;\r\n"
                   L"    procedure Z; procedure Y(A: Byte;\r\n"
                   L"      B: Byte); // y\r\n"
                   L"  end;\r\n"));
}

// The GUID has to follow the interface heading directly. That must hold when methods are sorted
// below it and when the first method is added to an interface that has nothing else.
TEST_F(SortedClasses, BeginWithTheGuidOfAnInterface) {
    const std::wstring heading = L"  IA = interface\r\n    ['{D2A1C5E0-0000-0000-0000-000000000001}']\r\n";
    EXPECT_EQ(Sorted(heading + L"    procedure B;\r\n    procedure A;\r\n  end;\r\n"),
              Unit(heading + L"    procedure A;\r\n    procedure B;\r\n  end;\r\n"));
    // Supplies the name of the new method, so it must be set before AddMethod runs. The cast is
    // unchecked and relies on the edited item being a TCodeItem.
    Dialog = [](TEditable& item) { static_cast<TCodeItem&>(item).Name = L"Run"; };
    EXPECT_EQ(After(Unit(heading + L"  end;\r\n"), [&] { Editor.AddMethod(Class(L"IA"), L"Run"); }),
              Unit(heading + L"    procedure Run;\r\n  end;\r\n"));
}

// Sorting by name must yield to use before declaration: Count reads GetCount, and the default
// value of Add needs Max. So GetCount comes before Count and Max before Add, though the names
// alone would reverse both pairs.
TEST_F(SortedClasses, DeclareWhatIsNamedFirst) {
    SetPropertyText(Options, L"ClassIntfSortMode", L"moName");
    EXPECT_EQ(Sorted(L"  TA = class\r\n"
                     L"  public\r\n"
                     L"    const Max = 1;\r\n"
                     L"    function GetCount: Byte;\r\n"
                     L"    property Count: Byte read GetCount;\r\n"
                     L"    procedure Add(Limit: Byte = Max);\r\n"
                     L"  end;\r\n"),
              Unit(L"  TA = class\r\n"
                   L"  public\r\n"
                   L"    function GetCount: Byte;\r\n"
                   L"    property Count: Byte read GetCount;\r\n"
                   L"  public\r\n"
                   L"  const\r\n"
                   L"    Max = 1;\r\n"
                   L"    procedure Add(Limit: Byte = Max);\r\n"
                   L"  end;\r\n"));
}

// The order of a record's fields decides its memory layout. A record with only methods is sorted,
// but once fields are present they keep their order, even though Bottom would come before Left by
// name.
TEST_F(SortedClasses, LeaveTheFieldsOfRecordsInTheirPlaces) {
    const std::wstring fields = L"    Left, Top: Integer;\r\n    Right: Byte;\r\n    Bottom: Byte;\r\n";
    EXPECT_EQ(SortedOne(L"  TA = packed record\r\n    procedure Z;\r\n    procedure A;\r\n  end;\r\n"),
              Unit(L"  TA = packed record\r\n    procedure A;\r\n    procedure Z;\r\n  end;\r\n"));
    const std::wstring text = L"  TA = packed record\r\n" + fields + L"    procedure A;\r\n  end;\r\n";
    EXPECT_EQ(SortedOne(text), Unit(text));
}

TEST_F(SortedClasses, LeaveWhatOthersKnowByItsPlace) {
    const std::wstring fields = L"    B: Byte;\r\n    A: Byte;\r\n",
                       methods = L"    procedure B;\r\n    procedure A;\r\n",
                       safecall = L"    procedure B; safecall;\r\n    procedure A; safecall;\r\n",
                       layout = L"  [StructLayout(LayoutKind.Sequential)]\r\n  TA = class\r\n";
    // In each of these, code outside the class relies on positions: the method order of an
    // imported or safecall interface, and the field order of a sequential layout. B therefore
    // stays before A.
    for (auto& text : {L"  [ComImport]\r\n  [Guid('1')]\r\n  TA = interface\r\n" + methods,
                       L"  TA = interface\r\n" + safecall, layout + fields}) {
        EXPECT_EQ(Sorted(text + L"  end;\r\n"), Unit(text + L"  end;\r\n"));
    }
    const std::wstring others = L"  TB = interface\r\n    procedure A;\r\n    procedure B;\r\n  end;\r\n";
    // The exception applies per type: TA keeps B before A, while the plain interface TB in the
    // same unit is still sorted.
    EXPECT_EQ(Sorted(layout + fields + L"  end;\r\n  TB = interface\r\n" + methods + L"  end;\r\n"),
              Unit(layout + fields + L"  end;\r\n" + others));
}

// Ends with a blank line, so joined bodies already have the spacing the exact comparisons expect.
static std::wstring Body(const std::wstring& name) { return L"procedure TA." + name + L";\r\nbegin\r\nend;\r\n\r\n"; }
// Already in name order, so in the tests using it only the bodies have to move.
static const std::wstring Methods =
    L"  TA = class\r\n    procedure A;\r\n    procedure B;\r\n    procedure C;\r\n  end;\r\n";

// A body may use whatever is declared above it, so the text in between acts as a barrier. C and B
// swap on their side, but A stays below instead of moving to the front.
TEST_F(SortedClasses, MoveNoBodyAboveWhatItMayUse) {
    for (const std::wstring between : {L"const\r\n  Max = 1;\r\n\r\n", L"procedure Help;\r\nbegin\r\nend;\r\n\r\n",
                                       L"{$I Types.inc}\r\ntype\r\n  T = Byte;\r\n\r\n"})
        EXPECT_EQ(Sorted(Methods, Body(L"C") + Body(L"B") + between + Body(L"A")),
                  Unit(Methods, Body(L"B") + Body(L"C") + between + Body(L"A")));
}

// One C body has statements left over after its end, the other lacks its begin. All of that text
// must move with C, so C, B, A becomes A, B, C with no fragment left behind to join another
// method.
TEST_F(SortedClasses, TakeAlongWhatIsHalfTyped) {
    const std::wstring moreEnds = L"procedure TA.C;\r\nbegin\r\n  end;\r\n  Go;\r\nend;\r\n\r\n",
                       noBegin = L"procedure TA.C;\r\n  Go;\r\nend;\r\n\r\n";
    for (auto& body : {moreEnds, noBegin}) {
        M.Open(Unit(Methods, body + Body(L"B") + Body(L"A")));
        Editor.SortAllClasses(false);
        EXPECT_EQ(M.Host.Text(), Unit(Methods, Body(L"A") + Body(L"B") + body));
    }
}

// Both bodies and the final end of the unit start out on one line. After the swap that final end
// needs a line of its own.
TEST_F(SortedClasses, ShareNoLineWithTheEndOfTheModule) {
    const std::wstring b = L"procedure TA.B;\r\nbegin\r\nend; ", a = L"procedure TA.A;\r\nbegin\r\nend; ";
    M.Open(L"unit U;\r\ninterface\r\ntype\r\n" + Methods + L"implementation\r\n" + b + a + L"end.\r\n");
    Editor.SortAllClasses(false);
    const auto text = M.Host.Text();
    // The declarations lack the class prefix, so these searches find the bodies.
    EXPECT_LT(text.find(L"TA.A"), text.find(L"TA.B"));
    EXPECT_TRUE(text.ends_with(L"end;\r\n\r\nend.\r\n") || text.ends_with(L"end;\r\nend.\r\n")) << Utf8(text);
}

TEST_F(SortedClasses, TakeTheUsersOrder) {
    // Reorders the list in place, so Click, B, A becomes A, B, Click. Setting parts to rpMembers
    // limits the change to the declarations, and returning true lets it go ahead.
    const auto reverse = [](TCodeItem&, TItemList& members, TItemList&, TSet<TRearrangePart>& parts) {
        std::ranges::reverse(members);
        parts = rpMembers;
        return true;
    };
    EXPECT_EQ(After(Unit(L"  TA = class\r\n"
                         L"    procedure Click;\r\n"
                         L"  private\r\n"
                         L"    procedure B;\r\n"
                         L"    procedure A;\r\n"
                         L"  end;\r\n"),
                    [&] { Editor.RearrangeMembers(&M.Item(L"TA"), reverse); }),
              Unit(L"  TA = class\r\n"
                   L"  private\r\n"
                   L"    procedure A;\r\n"
                   L"    procedure B;\r\n"
                   L"    procedure Click;\r\n"
                   L"  end;\r\n"));
}

TEST_F(SortedClasses, OnlyChangeTheirLayoutWhenReformatted) {
    const auto rewrite = [](TCodeItem& type, TItemList& members, TItemList& bodies, TSet<TRearrangePart>& parts) {
        PascalSortOrder(type, members, bodies);
        parts = {rpMembers, rpRewrite};
        return true;
    };
    // The directives inside B trigger a question, so the answer has to be queued before the
    // command runs.
    User.Answers = {TAnswer::Ok};
    const auto text = After(Unit(L"  TA = class\r\n"
                                 L"    function  B:{$IFDEF W}Word{$ELSE}Byte{$ENDIF};\r\n"
                                 L"      // Draws\r\n"
                                 L"     procedure  A( X:Byte );   // a\r\n"
                                 L"    { last }\r\n"
                                 L"  end;\r\n"),
                            [&] { Editor.RearrangeMembers(&M.Item(L"TA"), rewrite); });
    // A is rewritten with normal indent and spacing, and the comment above it moves along. B keeps
    // its double space and its directives, and the closing comment stays last.
    EXPECT_EQ(text, Unit(L"  TA = class\r\n"
                         L"    // Draws\r\n"
                         L"    procedure A(X:Byte);   // a\r\n"
                         L"    function  B:{$IFDEF W}Word{$ELSE}Byte{$ENDIF};\r\n"
                         L"    { last }\r\n"
                         L"  end;\r\n"));
    EXPECT_EQ(User.Seen.back(),
              L"Class TA contains compiler directives.\r\nSorting will erase these. Continue anyway?");
}
