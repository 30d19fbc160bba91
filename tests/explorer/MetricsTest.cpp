#include "explorer/hints/MetricsHandler.h"
#include "ExplorerFixture.h"

// What it has hints about, as "line:column category: text".
static TLines Hints(TSourceLanguageKind language, const std::wstring& text, TLWQMetrics wanted) {
    TKeptOptions kept(LiveMetricsOptions());
    TLWQMetrics all;
    for (int metric = mtLongMethods; metric <= mtAnonymousMethods; metric++)
        all = all + TLWQMetric(metric);
    LiveMetricsOptions().DisabledMetrics = all - wanted;
    TLiveMetrics metrics;
    auto explorer = NewExplorer(language);
    explorer->Explore(text);
    TLines hints;
    for (auto& hint : explorer->MetricsHandler->Messages.Messages)
        hints.push_back(std::to_wstring(hint.Line) + L":" + std::to_wstring(hint.Column) + L" " + hint.Text);
    return hints;
}

static std::wstring PascalUnit(const std::wstring& types, const std::wstring& code) {
    return L"unit U;\r\ninterface\r\ntype\r\n" + types + L"implementation\r\n" + code + L"end.\r\n";
}

static std::wstring Lines(int count, const wchar_t* line) {
    std::wstring text;
    for (int i = 0; i < count; i++)
        text += line;
    return text;
}

TEST(LiveMetrics, RoutinesAreTooLargeFromTheirLimitsOn) {
    const auto routine = [](int lines) {
        return L"procedure A;\r\nbegin\r\n" + Lines(lines - 3, L"X;\r\n") + L"end;\r\n";
    };
    EXPECT_EQ(Hints(lanPascal, PascalUnit(L"", routine(49)), mtLongMethods), TLines());
    EXPECT_EQ(Hints(lanPascal, PascalUnit(L"", routine(50)), mtLongMethods), TLines{L"5:1 50 lines: A"});
    const auto method = [](int lines) {
        return L"class A {\r\n  void B()\r\n  {\r\n" + Lines(lines - 2, L"X();\r\n") + L"  }\r\n}";
    };
    EXPECT_EQ(Hints(lanCSharp, method(49), mtLongMethods), TLines());
    EXPECT_EQ(Hints(lanCSharp, method(50), mtLongMethods), TLines{L"2:3 50 lines: A.B"});

    EXPECT_EQ(Hints(lanCSharp,
                    L"class A { void B(int a, int b, /* 1, 2 */ int c, string d = \",;\", Map<int, int> e = null) {} }",
                    mtLongParams),
              TLines());
    EXPECT_EQ(Hints(lanCSharp, L"class A { void B(int a, int b, int c, int d, int e, int f) {} }", mtLongParams),
              TLines{L"1:11 6 params in A.B"});
    const std::wstring types = L"  TA = class\r\n    procedure B(a, b: Integer; c, d, e, f: string);\r\n  end;\r\n";
    EXPECT_EQ(Hints(lanPascal, PascalUnit(types, L"procedure TA.B;\r\nbegin\r\nend;\r\n"), mtLongParams),
              TLines{L"5:5 6 params in TA.B"});

    const auto nesting = [](int count) {
        return L"procedure A;\r\nvar I: Integer;\r\n" + Lines(count, L"procedure N; begin end;\r\n") +
               L"begin end;\r\n";
    };
    EXPECT_EQ(Hints(lanPascal, PascalUnit(L"", nesting(3)), mtNestedProcs), TLines());
    EXPECT_EQ(Hints(lanPascal, PascalUnit(L"", nesting(4)), mtNestedProcs), TLines{L"5:1 4 nested procedures in A"});
}

TEST(LiveMetrics, StatementsThatReadersStumbleOver) {
    const std::wstring types = L"  TA = class\r\n    procedure B;\r\n  end;\r\n";
    const auto in = [&](const wchar_t* statement) {
        return PascalUnit(types, std::wstring(L"procedure TA.B;\r\nbegin\r\n  ") + statement + L"\r\nend;\r\n");
    };
    const struct {
        const wchar_t* Statement;
        TLWQMetric Metric;
        const wchar_t* Hint;   // nullptr: none
    } cases[] = {
        {L"A(0, 1, $0, $0001, 0.0, 0e5);", mtMagicNumbers, nullptr},
        {L"A(2);", mtMagicNumbers, L"10:5 2 in TA.B"},
        {L"A($10);", mtMagicNumbers, L"10:5 $10 in TA.B"},
        {L"A(0.50);", mtMagicNumbers, L"10:5 0.50 in TA.B"},
        {L"asm mov eax, 50 end; A(2);", mtMagicNumbers, L"10:26 2 in TA.B"},
        {L"A('x y');", mtHardCodedStrings, L"10:5 'x y' in TA.B"},
        {L"A('x y'); // do not localize", mtHardCodedStrings, nullptr},
        {L"A('%s.');", mtHardCodedStrings, nullptr},
        {L"With C['do'], D do E; // do", mtWithStatements, L"10:3 With C['do'], D (TA.B)"},
        {L"with C,", mtWithStatements, L"10:3 with C, (TA.B)"},
        {L"A := procedure begin end;", mtAnonymousMethods, L"10:8 Anonymous method"},
    };
    for (auto& c : cases)
        EXPECT_EQ(Hints(lanPascal, in(c.Statement), c.Metric), c.Hint ? TLines{c.Hint} : TLines()) << Utf8(c.Statement);

    const TLWQMetrics pascalOnly{mtNestedProcs, mtHardCodedStrings, mtWithStatements, mtAnonymousMethods,
                                 mtMagicNumbers};
    EXPECT_EQ(Hints(lanCSharp, L"class A { void B() { C(1, 0x0, \"x\", with); } }", pascalOnly),
              TLines{L"1:27 0x0 in A.B"});
}

TEST(LiveMetrics, CommentsThatSayTODO) {
    const std::pair<const wchar_t*, TLines> cases[] = {
        {L"// TODOs", {}},
        {L"// a TODO", {}},
        {L"//TODO", {L"2:1 TODO (A)"}},
        {L"/* todo: x */", {L"2:1 todo: x (A)"}},
        {L"/*\tToDo-x\r\ny*/", {L"2:1 ToDo-x  y (A)"}},
    };
    for (auto& [comment, hints] : cases)
        EXPECT_EQ(Hints(lanCSharp, L"class A {\r\n" + std::wstring(comment) + L"\r\n}", mtTODOItems), hints)
            << Utf8(comment);
}

TEST(LiveMetrics, SectionsWithNothingInThem) {
    const std::wstring types = L"  TA = class\r\n  private\r\n  public\r\n  const\r\n  var\r\n    X: Integer;\r\n  "
                               L"protected\r\n  type\r\n  end;\r\n";
    EXPECT_EQ(Hints(lanPascal, PascalUnit(types, L""), mtClassInterface),
              (TLines{L"11:3 void type section", L"10:3 void protected visibility", L"7:3 void const section",
                      L"5:3 void private visibility"}));
    // Not all of these have items
    const std::wstring_view held[] = {L"type\r\n  TState = (stOpen);", L"type\r\n  P = ^T;", L"{$I Form1.inc}",
                                      L"const\r\n{$I Consts.inc}", L"{$IFDEF X}{$ELSE}\r\n  A: T;\r\n{$ENDIF}"};
    for (auto text : held) {
        const auto type = L"  TA = class\r\n  private\r\n  " + std::wstring(text) +
                          L"\r\n  public\r\n    B: T;\r\n  end;\r\n";
        EXPECT_EQ(Hints(lanPascal, PascalUnit(type, L""), mtClassInterface), TLines()) << Utf8(text);
    }
}

TEST(LiveMetrics, LongAndWrappedLines) {
    const std::wstring line(120, L'x');
    EXPECT_EQ(Hints(lanCSharp, L"class A\r\n{\r\n//" + line + L"xxxxxx\r\n//" + line + L"xxxxxxx\r\n}", mtLongLines),
              TLines{L"4:129 129 columns (A)"});
    EXPECT_EQ(Hints(lanCSharp, L"class A {\r\n  void B(int x,\r\n    int y) {}\r\n  void C()\r\n  {}\r\n}",
                    mtWrappedDeclaration),
              TLines{L"2:3 Wrapped: Method B"});
}

TEST(LiveMetrics, LinesOfAnyWidthAndBreak) {
    TKeptOptions kept(LiveMetricsOptions());
    const std::wstring text = L"//\r\n//c\r//cd\n\r\n//cde";
    const std::pair<int, TLines> cases[] = {
        {1, {L"1:2 2 columns", L"2:3 3 columns", L"3:4 4 columns", L"5:5 5 columns"}},
        {3, {L"3:4 4 columns", L"5:5 5 columns"}},
        {4, {L"5:5 5 columns"}},
        {5, {}},
    };
    for (auto& [width, hints] : cases) {
        LiveMetricsOptions().LongLine = width;
        auto expected = hints;
        expected.push_back(L"0:0 Irregular line breaks detected");
        expected.push_back(L"0:0 Use pop up menu | \"Repair\" to normalize line breaks");
        EXPECT_EQ(Hints(lanCSharp, text, mtLongLines), expected) << width;
    }
}

TEST(LiveMetrics, StringsAreExcludedAsTheUserSaysNow) {
    TKeptOptions kept(ResStrOptions().ScanFilter);
    const auto text = PascalUnit(L"", L"procedure A;\r\nbegin\r\n  B('one', 'two');\r\nend;\r\n");
    EXPECT_EQ(Hints(lanPascal, text, mtHardCodedStrings), (TLines{L"7:5 'one' in A", L"7:12 'two' in A"}));
    ResStrOptions().ScanFilter.StringFilter = L"one";
    ResStrOptions().ScanFilter.UseStringFilter = true;
    EXPECT_EQ(Hints(lanPascal, text, mtHardCodedStrings), TLines{L"7:12 'two' in A"});
    ResStrOptions().ScanFilter.LineFilter = L"B\\(";
    EXPECT_EQ(Hints(lanPascal, text, mtHardCodedStrings), TLines());
}

using MetricsNode = ExplorerTest;

TEST_F(MetricsNode, HintsComeAndGoWithTheirCause) {
    TLiveMetrics metrics;
    TLWExplorerForm form;
    auto& tree = Find<TTreeView>(form);
    auto& members = Find<TMembersList>(form);
    const TLines clean{L"class A", L"{", L"  void B() {}", L"}"};
    auto typed = clean;
    typed[2] = L"  void B() { C(5); D(6); }";
    Open(L"A.cs", typed);
    const auto shown = [&] { return tree.Reading(); };
    EXPECT_NE(shown().find(L"Magic numbers (2)"), std::wstring::npos) << Utf8(shown());

    for (int row = 0; row < tree.RowCount(); row++)
        if (tree.LabelOf(row) == L"Magic numbers (2)") tree.Pick(row);
    EXPECT_EQ(members.LabelOf(0), L"5 in A.B");
    members.Pick(1);
    EXPECT_EQ(Buffer->Caret, (TTextPos{2, 21}));

    typed[2] = L"  void B() { C(5); }";
    UserTypes(typed);
    EXPECT_EQ(tree.Selected->Text, L"Magic numbers (1)");
    UserTypes(clean);
    EXPECT_EQ(shown().find(L"Magic"), std::wstring::npos) << Utf8(shown());
    EXPECT_NE(shown().find(L"Live Metrics"), std::wstring::npos);
    LiveMetricsOptions().ForceVisible = false;
    EXPECT_EQ(shown().find(L"Live Metrics"), std::wstring::npos);
    LiveMetricsOptions().ForceVisible = true;
}
