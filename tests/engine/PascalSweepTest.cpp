#include "PascalFixture.h"

// Every command on every item of a module, while the host fails at each call in turn.
class PascalSweep : public TPascalFixture {
protected:
    using TCommand = std::function<void(TCodeItem&)>;

    TItemList Items() {
        TItemList items;
        M.Module->CollectItems(items, EntityKinds + ckUses, true);
        return items;
    }
    // Gives the text after the command, and how many calls reached the host.
    std::wstring Run(const TCommand& command, size_t index, int failing, int& calls) {
        M.Open(Text);
        auto& item = *Items()[index];
        M.Host.Caret = {item.LineNr, std::max(item.ItemStartPos, 0)};
        calls = 0;
        M.Host.OnCall = [&](const char*) {
            if (++calls == failing) throw EError(L"The host is busy");
        };
        bool refused = false;
        try {
            command(item);
        } catch (const EError&) { refused = true; }
        M.Host.OnCall = nullptr;
        EXPECT_FALSE(Editor.IsEditing());
        if (refused && !failing) EXPECT_EQ(M.Host.Text(), Text);
        return M.Host.Text();
    }
    const std::wstring Text =
        L"unit Sweep;\r\n\r\ninterface\r\n\r\nuses\r\n  System;\r\n\r\ntype\r\n  TShape = class\r\n  public\r\n"
        L"    constructor Create(aName: string);   // names it\r\n    procedure Draw; virtual;\r\n  end;\r\n\r\n"
        L"  TColours = set of (red, green);\r\n\r\n// Adds.\r\nfunction Sum(a, b: Integer): Integer; overload;\r\n"
        L"function Sum(a, b: Double): Double; overload;\r\nprocedure Beep; external 'user32.dll';\r\n\r\nimplementation\r\n\r\n"
        L"uses Utils;\r\n\r\nprocedure Later; forward;\r\n\r\nconstructor TShape.Create(aName: string);\r\nbegin\r\nend;\r\n\r\n"
        L"procedure TShape.Draw; begin Later end;\r\n\r\nfunction Sum(a, b: Integer): Integer;\r\n  procedure Check;\r\n  begin\r\n"
        L"  end;\r\nbegin\r\n  Result := a + b;\r\nend;\r\n\r\nfunction Sum(a, b: Double): Double; begin Result := a + b; end;\r\n\r\n"
        L"procedure Later;\r\nbegin\r\nend;\r\n\r\nprocedure One; begin end; procedure Two; begin end;\r\n\r\nend.\r\n";
};

TEST_F(PascalSweep, LeavesTheTextUnchangedOrCompletelyChanged) {
    Dialog = [](TProcData& item) {
        item.Name += L"X";
        item.Parameters = L"c: Integer";
        if (item.ShowPublic) item.SetIsPublic(!item.IsPublic());
    };
    const TCommand commands[] = {
        [&](auto& item) { Editor.DeleteItem(item); },
        [&](auto& item) { Editor.EditEntity(item); },
        [&](auto& item) { Editor.AddProcedure(&item); },
        [&](auto& item) { Editor.ChangeMemberVisibility(M.Module.get(), {&item}, scStrictPrivate); },
        [&](auto& item) { Editor.ChangeMemberVisibility(M.Module.get(), {&item}, scPublic); },
        [&](auto&) { Editor.SyncDeclarationImplementation(); },
        [&](auto& item) { Editor.RearrangeMembers(&item, ImplementationsInDeclarationOrder); },
        [&](auto& item) { Editor.CutToStrings({copyModule, M.Module.get(), {&item}}); },
        [&](auto& item) { Editor.PasteLines(&item, M.Module.get(), Editor.CopyToStrings({copyModule, M.Module.get(), {&item}})); },
        [&](auto& item) { Editor.CommentOutItem(item); },
    };
    M.Open(Text);
    const size_t count = Items().size();
    for (auto& command : commands)
        for (size_t i = 0; i < count; i++) {
            int calls = 0;
            const auto done = Run(command, i, 0, calls);
            for (int failing = calls; failing > 0; failing--) {
                auto text = Run(command, i, failing, calls);
                if (text != done) ASSERT_EQ(text, Text) << "command " << &command - commands << ", item " << i << ", call " << failing;
            }
        }
}
