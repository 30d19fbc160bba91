#include "engine/editor/PropertyLinks.h"
#include "explorer/views/ContentsTree.h"
#include "explorer/views/MembersView.h"
#include "sourcemodel/parsers/ModuleExplorer.h"
#include "support/KeptOptions.h"
#include <gtest/gtest.h>

// What the tree and the list of the explorer show of a module.
class ExplorerViews : public testing::Test {
protected:
    ExplorerViews() { RegisterPropertyLinks(); }

    void Parse(TSourceLanguageKind language, const std::wstring& text) {
        auto explorer = NewExplorer(language);
        explorer->Explore(text);
        Module = std::move(explorer->ModuleItem);
    }

    // A(B C) D: nodes with those in them
    static std::wstring Outline(const TTreeNode& parent) {
        std::wstring text;
        for (auto& node : parent.Nodes) {
            text += (text.empty() ? L"" : L" ") + node.Text;
            if (!node.Nodes.empty()) text += L"(" + Outline(node) + L")";
        }
        return text;
    }
    std::wstring Tree(TContentsView view) {
        TTreeNode root;
        std::vector<TContentsNode> nodes;
        TClassTreeBuilder builder(root, nodes, *Module, Designer, view);
        builder.Build();
        Recursion = builder.HasRecursion();
        return Outline(root);
    }

    // Members by name, ">" before those that belong to the one above
    static std::wstring Names(const TDisplayCache& cache) {
        std::wstring text;
        for (auto& row : cache.Rows)
            text += (text.empty() ? L"" : L" ") + std::wstring(row.Indented ? L">" : L"") + row.Item->Name;
        return text;
    }
    std::wstring Members(std::wstring_view type, const TMemberFilter& filter = {}) {
        return Names(MembersOf(*Module->FindItemByName(type, ClassKinds), filter, Designer));
    }

    std::unique_ptr<TModuleItem> Module;
    TDesignerInterface Designer;
    bool Recursion = false;
    TKeptOptions Options{MainOptions()};
    TKeptOptions SearchOptions{SearchBarOptions()};
};

TEST_F(ExplorerViews, TreeShowsTypesInEachMode) {
    Parse(lanCSharp,
          L"namespace N {\n class Stack : Collections.Stack { enum State { On } class Node {} }\n"
          L" class Base : Control {}\n class A : Base {}\n class List<T> : Base {}\n class B : List<int> {}\n}\n");
    EXPECT_EQ(Tree({dmCode}), L"Module(N(Stack(State Node) Base A List<T> B))");
    EXPECT_EQ(Tree({dmSorted}), L"Module(N(A B Base List<T> Stack(Node State)))");
    EXPECT_EQ(Tree({dmHierarchy}), L"Base(A List<T>(B)) Stack.Node Stack(State) Module(N)");
    EXPECT_EQ(Tree({.Mode = dmHierarchy, .QualifyNestedClasses = false, .Ancestors = true}),
              L"Node Control(Base(A List<T>(B))) Stack(Stack(State)) Module(N)");
    EXPECT_FALSE(Recursion);

    Parse(lanPascal, L"unit U;\ninterface\nuses X;\ntype\n  TB = class(TA) end;\n  TA = class(TObject, IRun) end;\n"
                     L"  TE = (a, b);\nimplementation\nend.\n");
    EXPECT_EQ(Tree({dmCode}), L"TB TA Module");
    EXPECT_EQ(Tree({.Mode = dmHierarchy, .Interfaces = true, .ModuleSubItems = {ckUses, ckModuleSection}}),
              L"TA(IRun TB) Module(interface interface uses clause implementation)");

    Parse(lanCSharp, L"class A : B {}\nclass B : A {}\nclass C {}\n");
    EXPECT_EQ(Tree({dmHierarchy}), L"C A B Module");
    EXPECT_TRUE(Recursion);
}

TEST_F(ExplorerViews, MembersAreFilteredSortedAndGrouped) {
    Parse(lanPascal,
          L"unit U;\ninterface\ntype\n  TA = class\n  private\n    FX: Integer;\n    procedure SetX(Value: Integer);\n"
          L"    function GetX: Integer;\n  protected\n    procedure DoClick;\n  public\n    procedure Run;\n"
          L"    procedure Add;\n    property X: Integer read GetX write SetX;\n"
          L"    event OnClick: EventHandler;\n  end;\nimplementation\n"
          L"procedure TA.Run;\n  procedure Inner;\n  begin\n  end;\nbegin\nend;\nend.\n");
    auto& options = MainOptions();
    options.DetailsSortMode = moCode;
    EXPECT_EQ(Members(L"TA"), L"FX SetX GetX DoClick Run >Inner Add X OnClick");
    options.DetailsSortMode = moKindVisibility;
    EXPECT_EQ(Members(L"TA"), L"Add Run >Inner X >FX >GetX >SetX OnClick >DoClick");
    EXPECT_EQ(Members(L"TA", {.Kinds = ckMethod, .LocalProcs = false, .Accessors = false}), L"DoClick Add Run");
    EXPECT_EQ(Members(L"TA", {.Visibilities = scPublic, .LocalProcs = false, .Search = L"u"}), L"Run");
    SearchBarOptions().SubStrings = false;
    EXPECT_EQ(Members(L"TA", {.Search = L"a"}), L"Add");
    EXPECT_EQ(Names(FindInModule(*Module, {.Search = L"run"})), L"TA >Run");

    // Who moves members about sees them all
    EXPECT_EQ(Members(L"TA", {.Kinds = ckField, .Mode = rmDeclarations, .Fixed = {ckEvent, ckVisibility}}),
              L"FX SetX GetX DoClick Run Add X");
    EXPECT_EQ(Members(L"TA", {.Kinds = ckField, .Mode = rmImplementations}), L"Run");
}

TEST_F(ExplorerViews, MethodsShowHowTheyAreBound) {
    const auto shown = [this] {
        std::vector<TPicture> pictures;
        for (auto& row : MembersOf(*Module->FindItemByName(L"TA", ckClass), {}, Designer).Rows)
            pictures.push_back(row.Info);
        return pictures;
    };
    using enum TPicture;
    MainOptions().DetailsSortMode = moCode;
    Parse(lanPascal,
          L"unit U;\ninterface\ntype\n  TA = class\n    procedure A;\n    procedure B; virtual;\n"
          L"    procedure C; virtual; abstract;\n    procedure D; override;\n    class procedure E;\n  end;\n"
          L"implementation\nend.\n");
    EXPECT_EQ(shown(), (std::vector{NonVirtual, Virtual, Abstract, Override, Static}));
    Parse(lanCSharp, L"abstract class TA {\n  void A() {}\n  public virtual void B() {}\n  public abstract void C();\n"
                     L"  public override void D() {}\n  static void E() {}\n}\n");
    EXPECT_EQ(shown(), (std::vector{NonVirtual, Virtual, Abstract, Override, Static}));
}

TEST_F(ExplorerViews, CSharpAccessorsStandBelowTheirProperty) {
    Parse(lanCSharp, L"class A {\n  int x;\n  int y;\n  public int X { get { return x; } set { x = value; } }\n  void "
                     L"Run() {}\n}\n");
    EXPECT_EQ(Members(L"A"), L"y Run X >x >get >set");
    EXPECT_EQ(Members(L"A", {.Accessors = false}), L"y Run X");
    EXPECT_EQ(Members(L"A", {.Kinds = ckField}), L"x y");
    Module->FindItemByName(L"A", ckClass)->FindChild(L"Run", ckMethod)->IsFavorite = true;
    EXPECT_EQ(Members(L"A", {.Accessors = false}), L"Run y X");
    MainOptions().ExclusiveAccessFilter = true;
    EXPECT_EQ(Members(L"A", {.Kinds = ckMethod}), L"Run");
}
