#include "explorer/views/SelectTargetForm.h"
#include "sourcemodel/parsers/ModuleExplorer.h"
#include "support/User.h"
#include <gtest/gtest.h>

class SelectTargetForm : public testing::Test {
protected:
    SelectTargetForm() {
        auto explorer = NewExplorer(lanCSharp);
        explorer->Explore(L"namespace N { class A { class Inner { } } class B { } }");
        Module = std::move(explorer->ModuleItem);
    }
    TCodeItem& Type(const wchar_t* name) { return *Module->FindItemByName(name, ckClass); }
    static TTreeNode* NodeOf(TTreeNode& parent, std::wstring_view text) {
        for (auto& node : parent.Nodes) {
            if (node.Text == text) return &node;
            if (auto* inner = NodeOf(node, text)) return inner;
        }
        return nullptr;
    }

    std::unique_ptr<TModuleItem> Module;
    TDesignerInterface Designer;
    TUser User;
};

TEST_F(SelectTargetForm, MovesMembersToAnotherType) {
    TLWSelectTargetForm form(TMemberTransfer::Move, Type(L"A"), *Module, Designer);
    EXPECT_EQ(User.Uses(form,
                        [&] {
                            User.Click(form.Ok);
                            User.Select(form.Tree, *NodeOf(form.Tree.Root, L"A"));
                            User.Click(form.Ok);
                            User.Select(form.Tree, *NodeOf(form.Tree.Root, L"Inner"));
                            User.Click(form.Ok);
                        }),
              mrOk);
    EXPECT_EQ(User.Errors,
              (TLines{L"No target selected", L"Target should be different from source for this operation"}));
    EXPECT_EQ(form.SelectedTarget(), &Type(L"Inner"));
    EXPECT_EQ(Faults(form), TLines());
}

TEST_F(SelectTargetForm, CopiesMembersWithinAType) {
    TLWSelectTargetForm form(TMemberTransfer::Copy, Type(L"A"), *Module, Designer);
    EXPECT_EQ(User.Uses(form,
                        [&] {
                            User.Select(form.Tree, *NodeOf(form.Tree.Root, L"A"));
                            User.Click(form.Ok);
                        }),
              mrOk);
    EXPECT_EQ(form.SelectedTarget(), &Type(L"A"));
}

TEST(EntityPath, IsSplitIntoNames) {
    const std::pair<const wchar_t*, TLines> cases[] = {{L"A::Inner::Run", {L"A", L"Inner", L"Run"}},
                                                       {L"A", {L"A"}},
                                                       {L"A::", {L"A"}},
                                                       {L"::A", {L"", L"A"}},
                                                       {L"", {}}};
    for (auto& [path, names] : cases)
        EXPECT_EQ(SplitEntityPath(path), names) << Utf8(path);
}
