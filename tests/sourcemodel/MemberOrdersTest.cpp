#include "rtl/system/Services.h"
#include "rtl/text/TextFile.h"
#include "sourcemodel/parsers/ModuleExplorer.h"
#include "sourcemodel/services/CSCodeItemSort.h"
#include "sourcemodel/services/PascalCodeItemSort.h"
#include "support/KeptOptions.h"
#include <gtest/gtest.h>

using TItems = std::vector<TCodeItem*>;

static std::unique_ptr<TModuleItem> Parse(TSourceLanguageKind language, const std::wstring& text) {
    auto explorer = NewExplorer(language);
    explorer->Explore(text);
    return std::move(explorer->ModuleItem);
}

static TItems MembersOf(const TModuleItem& module) {
    TItems members;
    for (auto& child : module.AllItems().front()->Children)
        if (EntityKinds.Has(child->Kind)) members.push_back(child.get());
    return members;
}

// Each by its name, overloads with their parameters.
static std::wstring Text(const TItems& items) {
    std::wstring text;
    for (auto* item : items) {
        auto* routine = dynamic_cast<const TProcItem*>(item);
        text += (text.empty() ? L"" : L" ") + item->Name;
        if (routine && !routine->Parameters.empty()) text += L"(" + routine->Parameters + L")";
    }
    return text;
}

// What std::sort asks of an order: without it, it may crash.
static void ExpectWeakOrder(const TItems& items, const TItemCompare& compare) {
    auto less = [&](auto* a, auto* b) { return compare(*a, *b) < 0; };
    auto same = [&](auto* a, auto* b) { return compare(*a, *b) == 0; };
    for (auto* a : items)
        for (auto* b : items) {
            EXPECT_EQ(less(a, b), compare(*b, *a) > 0) << Utf8(a->Name + L" " + b->Name);
            for (auto* c : items) {
                const auto names = Utf8(a->Name + L" " + b->Name + L" " + c->Name);
                EXPECT_TRUE(!less(a, b) || !less(b, c) || less(a, c)) << names;
                EXPECT_TRUE(!same(a, b) || !same(b, c) || same(a, c)) << names;
            }
        }
}

static constexpr TMemberOrder AllOrders[] = {moCode, moName, moVisibility, moKind, moVisibilityKind, moKindVisibility};

TEST(MemberOrders, SortCSharpByKindVisibilityAndName) {
    const auto module = Parse(lanCSharp, LR"(class C {
  event E Changed;
  private int Size { get; set; }
  int this[int i] { get { return i; } }
  public void Run(string s) { }
  public void Run(int i) { }
  private void Add() { }
  public C(string s) { }
  public C(int i) { }
  static C() { }
  int b, a;
  public static int Zero;
  const int Size = 1;
  enum T { }
  class A { }
})");
    const TItems members = MembersOf(*module);
    const std::pair<TMemberOrder, const wchar_t*> cases[] = {
        {moCode, L"Changed Size this Run(string s) Run(int i) Add C(string s) C(int i) C b a Zero Size T A"},
        {moName, L"A Add C C(int i) C(string s) Changed Run(int i) Run(string s) Size Size T Zero a b this"},
        {moVisibility, L"Run(int i) Run(string s) Zero C(string s) C(int i) Add Size Changed a b this C Size T A"},
        {moKind, L"T A C C(string s) C(int i) Size a b Zero Add Run(int i) Run(string s) Size this Changed"},
        {moVisibilityKind, L"C(string s) C(int i) Zero Run(int i) Run(string s) Add Size T A C Size a b this Changed"},
        {moKindVisibility, L"T A C C(string s) C(int i) Size a b Zero Run(int i) Run(string s) Add Size this Changed"},
    };
    for (auto& [order, expected] : cases) {
        TItems sorted(members.rbegin(), members.rend());
        SortCSMembers(sorted, order);
        EXPECT_EQ(Text(sorted), expected) << order;
    }
    for (auto order : AllOrders)
        ExpectWeakOrder(members, [=](auto& a, auto& b) { return CompareCSMembers(a, b, order); });
}

TEST(MemberOrders, SortPascalByKindVisibilityAndName) {
    const auto module = Parse(lanPascal, LR"(unit U; interface type
TFoo = class
  Zero: TButton;
  procedure ZeroClick;
  Button: TButton;
private
  FSize: Integer;
  procedure SetSize(Value: Integer);
  function GetSize: Integer;
  procedure WMSize(var M: TMessage); message 5;
public
  property Size: Integer read GetSize write SetSize;
  procedure Run(S: string); overload;
  procedure run(I: Integer); overload;
  procedure Add;
  constructor Create;
end;
implementation
procedure TFoo.Add; begin end;
constructor TFoo.Create; begin end;
function TFoo.GetSize: Integer; begin end;
procedure TFoo.ZeroClick; begin end;
end.)");
    TItems members = MembersOf(*module);
    auto& type = static_cast<TClassItem&>(*module->AllItems().front());
    auto* size = static_cast<TPropertyItem*>(type.FindChild(L"Size", {ckProperty}));
    for (auto name : {L"SetSize", L"GetSize"})
        static_cast<TMethodItem*>(type.FindChild(name, {ckMethod}))->PropRef = size;

    struct TCase {
        TMemberOrder Order;
        TDetailsSortOptions Options;
        const wchar_t* Members;
    };
    const TCase cases[] = {
        {moName, {}, L"Button Zero ZeroClick Add Create FSize GetSize run Run SetSize Size WMSize"},
        {moVisibilityKind, {}, L"Button Zero ZeroClick FSize GetSize SetSize WMSize Create Add run Run Size"},
        {moKind,
         {dsoAccessLast, dsoMsgHandlersLast},
         L"Button Zero ZeroClick FSize Create Add run Run GetSize SetSize WMSize Size"},
        {moKindVisibility,
         {dsoAccessLast},
         L"Button Zero ZeroClick FSize Create WMSize Add run Run GetSize SetSize Size"},
    };
    for (auto& [order, options, expected] : cases) {
        TItems sorted(members.rbegin(), members.rend());
        SortPascalMembers(sorted, order, options);
        std::wstring names;
        for (auto* item : sorted)
            names += (names.empty() ? L"" : L" ") + item->Name;
        EXPECT_EQ(names, expected) << order;
    }
    for (auto order : AllOrders) {
        TItems sorted = members;
        SortPascalMembers(sorted, order, {dsoAccessLast});
        for (size_t turns = 1; turns < members.size(); turns++) {   // whatever they come from
            TItems other = members;
            std::rotate(other.begin(), other.begin() + std::ptrdiff_t(turns), other.end());
            SortPascalMembers(other, order, {dsoAccessLast});
            EXPECT_EQ(other, sorted) << order;
        }
    }

    TKeptOptions options(SortingOptionsOf(lanPascal));   // other tests change them
    SetPropertyText(SortingOptionsOf(lanPascal), L"ClassImplSortMode", L"moKind");
    SetPropertyText(SortingOptionsOf(lanPascal), L"ClassImplSortOptions", L"");
    TItems bodies;
    module->CollectChildren(bodies, {ckMethodImpl});
    const auto sorted = PascalSortOrder(type, members, bodies);   // by their declarations, with the options as they are
    EXPECT_TRUE(sorted.Declarations && sorted.Implementations);
    EXPECT_EQ(Text(bodies), L"Create Add GetSize ZeroClick");
}

TEST(MemberOrders, OfCSharpStandInTheUsersFile) {
    struct TUser : TPrompts {
        TAnswer Ask(const TQuestion& question) override {
            Asked.push_back(question.Text);
            return Answer;
        }
        TLines Asked;
        TAnswer Answer = TAnswer::Cancel;
    } user;
    const TPath file = std::filesystem::temp_directory_path() / "SortingOrder.txt";
    RemoveFile(file);
    const TCSSortOrder order = CSSortOrder();
    LoadSortingOrder(file);
    const std::string defaults = LoadBytes(file);
    EXPECT_TRUE(user.Asked.empty());
    EXPECT_NE(defaults.find("Method=9,Alpha"), std::string::npos);
    EXPECT_NE(defaults.find("protected internal=1"), std::string::npos);

    SaveBytes(file, "[C#.KindOrder]\r\nMethod = 4\r\n");
    LoadSortingOrder(file);
    EXPECT_EQ(user.Asked.size(), 2u);
    EXPECT_NE(user.Asked[0].find(L"Using\r\nNameSpace"), std::wstring::npos);
    EXPECT_EQ(CSSortOrder(), order);

    SaveBytes(file, "[C#.KindOrder]\r\nMethod = 4\r\n; mine\r\n");
    user.Answer = TAnswer::Ok;
    LoadSortingOrder(file);
    EXPECT_EQ(CSSortOrder().KindRanks[csikMethod], 4);
    EXPECT_FALSE(CSSortOrder().AlphaKinds.Has(csikMethod));
    EXPECT_GT(CSSortOrder().KindRanks[csikEvent], 1000);
    EXPECT_NE(LoadBytes(file).find("; mine"), std::string::npos);

    SaveBytes(file, defaults);
    LoadSortingOrder(file);
    EXPECT_EQ(CSSortOrder(), order);
}
