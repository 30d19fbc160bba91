#include "ExplorerFixture.h"
#include "rtl/text/TextFile.h"

// Somebody types into real modules, and the explorer reads them after each character, also where they are wrong for a moment.
class ExplorerWhileTyping : public ExplorerTest {
protected:
    ExplorerWhileTyping() {
        MainOptions().AutoSyncExplorer = false;   // what stays must not come from the caret
        MainOptions().ContentsDisplayMode = dmHierarchy;
        Form.Bounds = {0, 0, 300, 500};
    }

    void Load(const char* path, const wchar_t* file) { Open(file, SplitLines(TTextFile::Load(path).Text)); }

    // At the end of the line that holds these words
    void Type(std::wstring_view behind, std::wstring_view text) {
        auto lines = Texts.Lines;
        auto line = std::ranges::find_if(lines, [&](auto& each) { return each.find(behind) != each.npos; });
        ASSERT_NE(line, lines.end());
        for (const wchar_t letter : text) {
            if (letter == L'\n')
                line = lines.insert(line + 1, L"");
            else
                *line += letter;
            const auto at = line - lines.begin();
            UserTypes(lines);
            line = lines.begin() + at;
            // Behind an open brace members can be missing for a moment, but nothing else takes their place.
            EXPECT_TRUE(Before.starts_with(Selected(Form))) << Utf8(Selected(Form)) << " after " << Utf8(*line);
        }
        EXPECT_EQ(Look(), Before);
    }

    std::wstring Look() {
        auto& tree = Find<TTreeView>(Form);
        auto text = Selected(Form) + L", from " + tree.NodeAt(tree.Top).Text;
        for (int row = 0; row < tree.RowCount(); row++)
            if (auto& node = tree.NodeAt(row); node.HasNodes() && !node.Expanded) text += L", closed " + node.Text;
        return text;
    }
    void Choose(std::wstring_view type, std::wstring_view member) {
        auto& module = FrontModule().GetModuleItem();
        auto* item = module.FindItemByName(type, ClassKinds);
        ASSERT_TRUE(item);
        Form.GoTo(*item->FindChild(member, EntityKinds));
    }

    TLWExplorerForm Form;
    std::wstring Before;
};

TEST_F(ExplorerWhileTyping, NothingMovesInCSharp) {
    Load("devhost/samples/Orders.cs", L"Orders.cs");
    auto& tree = Find<TTreeView>(Form);
    for (auto& node : tree.Root.Nodes)
        if (node.Text == L"Module") tree.Expand(node, false);
    Choose(L"Order", L"Add");
    Before = Look();
    ASSERT_NE(Before.find(L"closed Module"), Before.npos);
    Type(L"event OrderChanged Changed;",
         L"\n        void Check(string s, int n)\n        {\n            if (s == \"x\") { Add(s, n, 0); }\n        }");
    Type(L"lines.Add(line);", L" /* that's \"all\" */");
    Type(L"using System;", L"\nclass Zone { int a; }");
}

TEST_F(ExplorerWhileTyping, NothingMovesInPascal) {
    Load("devhost/samples/Stock.pas", L"Stock.pas");
    Choose(L"Shelf", L"Put");
    Before = Look();
    Type(L"fCapacity := aCapacity;", L"\n  if fCapacity < 0 then begin\n    fCapacity := 0;\n  end;");
    Type(L"read fCapacity;", L"\n    method Clear(aWhy: String); virtual;");
    Type(L"  System.Collections.Generic;", L"\n{ that's all }");
}
