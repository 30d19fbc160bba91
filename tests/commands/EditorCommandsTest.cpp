#include "commands/EditorToolbar.h"
#include "shared/settings/UsageLog.h"
#include "sourcemodel/cache/ModuleTexts.h"
#include "ui/Forms.h"
#include <gtest/gtest.h>
#include <set>

// The host shows one module, whose text commands change.
class EditorCommands : public testing::Test {
protected:
    struct TBuffer : TEditorInterface {
        std::optional<TTextPos> Caret;
        std::optional<TTextPos> GetCursorPos() override { return Caret; }
        void SetCursorPos(TTextPos pos) override { Caret = pos; }
    };
    struct TWriter : TStringsSynchronizer {
        using TStringsSynchronizer::TStringsSynchronizer;
        bool HasUndo = false;
        bool CanUndo() const override { return HasUndo; }
        void UndoLast() override { HasUndo = false; }
    };
    struct THost : TModuleTexts {
        TLines Lines;
        bool IsOpenInHost(const std::wstring&) override { return true; }
        std::optional<std::wstring> ReadTextFromHost(const std::wstring&) override { return JoinLines(Lines); }
    } Host;
    TModuleCache Cache;
    TBuffer* Buffer = new TBuffer;
    TWriter* Writer = new TWriter(Host.Lines);
    TTopModuleTracker Tracker{std::make_unique<TLWQModuleLink>(std::unique_ptr<TEditorInterface>(Buffer),
                                                               std::unique_ptr<TEditSynchronizer>(Writer))};
    TCurrentEntityTracker Entities;
    TEditorToolsDataModule Commands;

    void Open(const wchar_t* file, TLines lines) {
        Host.Lines = std::move(lines);
        Tracker.Link().AttachToFile(file);
        if (auto module = Cache.FindByFileName(file)) Cache.MarkModuleModified(*module);
        Tracker.Link().EnsureModuleCurrent();
    }
    void OpenPascal() {
        Open(L"A.pas", {L"unit A;", L"interface", L"type", L"  TA = class", L"    F: Integer;", L"    procedure Run;",
                        L"  end;", L"implementation", L"", L"procedure TA.Run;", L"begin", L"end;", L"", L"end."});
    }
    void OpenCSharp() { Open(L"B.cs", {L"class B {", L"  int x;", L"  void Run() {", L"  }", L"}"}); }

    // Of these commands, those that can be used with the caret in that line.
    std::wstring Usable(int line, const std::vector<std::wstring_view>& names) {
        Buffer->Caret = TTextPos{line, 4};
        Entities.Update();
        std::wstring usable;
        for (auto name : names) {
            auto* action = Commands.FindAction(L"LWQ" + std::wstring(name) + L"Action");
            if (action->Enabled && action->Visible) usable += (usable.empty() ? L"" : L" ") + std::wstring(name);
        }
        return usable;
    }
    int Uses(std::wstring_view name, TSourceLanguageKind language) {
        auto& all = UsageLogger().Entries();
        return std::ranges::find(all, name, &TUsageLogEntry::Name)->Counters[language];
    }
};

TEST_F(EditorCommands, AreKnownByNameAndNumber) {
    std::set<std::wstring> names;
    std::set<int> ids;
    for (auto& command : EditorCommandTable()) {
        EXPECT_TRUE(names.insert(command.Name).second) << Utf8(command.Name);
        for (int id : {command.Ids.First, command.Ids.Second})
            EXPECT_TRUE(id < 0 || ids.insert(id).second) << id;
    }
    for (auto& action : Commands.LWQActions)
        EXPECT_FALSE(action.Text.empty() || action.Hint.empty()) << Utf8(action.Name);
    EXPECT_EQ(Commands.FindAction(L"LWQNextIndexerMatchAction")->ShortCut, KeyOf(L"Ctrl+Alt+F8"));
}

TEST_F(EditorCommands, FollowTheEntityAtTheCaret) {
    const std::vector<std::wstring_view> names = {
        L"EditEntity",       L"AddField",        L"AddProperty",       L"AddLocalVar",       L"AddParam",
        L"ConvertToField",   L"ConvertToMethod", L"ConvertToProperty", L"SyncDeclImpl",      L"ToggleFavorite",
        L"RearrangeMembers", L"ExtractMethod",   L"AddDescendant",     L"DefaultSortMembers"};
    OpenPascal();
    EXPECT_EQ(Usable(4, names), L"EditEntity AddField AddProperty ConvertToMethod ConvertToProperty ToggleFavorite "
                                L"RearrangeMembers ExtractMethod AddDescendant");
    EXPECT_EQ(Usable(10, names), L"EditEntity AddField AddProperty AddLocalVar AddParam SyncDeclImpl ToggleFavorite "
                                 L"RearrangeMembers ExtractMethod AddDescendant");
    OpenCSharp();
    EXPECT_EQ(Usable(2, names),
              L"EditEntity AddField AddProperty AddLocalVar AddParam ConvertToField ConvertToProperty "
              L"ToggleFavorite RearrangeMembers ExtractMethod AddDescendant DefaultSortMembers");
    EXPECT_EQ(Usable(9, names), L"");
    Open(L"C.cs", {L"interface I {", L"  int Size { get; }", L"}", L"struct S {", L"  int x;", L"}"});
    EXPECT_EQ(Usable(1, {L"AddDescendant"}), L"AddDescendant");
    EXPECT_EQ(Usable(4, {L"AddDescendant"}), L"");
}

TEST_F(EditorCommands, SpeakTheLanguageOfTheModule) {
    const std::vector<std::wstring_view> names = {L"AddProcedure", L"PastePrototype", L"NormalizeUses", L"AddClass"};
    OpenPascal();
    EXPECT_EQ(Usable(3, names), L"AddProcedure PastePrototype NormalizeUses AddClass");
    EXPECT_EQ(Commands.FindAction(L"LWQAddStructAction")->Text, L"Add Record");
    OpenCSharp();
    EXPECT_EQ(Usable(0, names), L"AddClass");
    EXPECT_EQ(Commands.FindAction(L"LWQAddStructAction")->Text, L"Add Struct");
}

TEST_F(EditorCommands, GiveAccessorsNoParameters) {
    Open(L"D.cs", {L"class D {", L"  int X {", L"    get { return 1; }", L"  }", L"}"});
    EXPECT_EQ(Usable(2, {L"AddLocalVar", L"AddParam", L"RenameParam", L"DelegateFromMethod"}), L"AddLocalVar");
}

TEST_F(EditorCommands, WorkOnWhatIsAtTheCaretNow) {
    OpenCSharp();
    Usable(9, {});
    Buffer->Caret = TTextPos{1, 2};   // nobody has told the tracker
    int uses = Uses(L"LWQDuplicateLinesAction", lanCSharp);
    Commands.ExecuteCommand(85);
    EXPECT_EQ(Host.Lines[1], L"  int x;");
    EXPECT_EQ(Host.Lines[2], L"  int x;");
    EXPECT_EQ(Uses(L"LWQDuplicateLinesAction", lanCSharp), uses + 1);
    EXPECT_TRUE(Commands.FindAction(L"LWQEditEntityAction")->Enabled);
    for (long id : {9, 97, -1}) {
        try {
            Commands.ExecuteCommand(id);
            FAIL();
        } catch (const EZERavuvException& error) {
            EXPECT_EQ(error.Message(), L"Unknown Command " + std::to_wstring(id) + L" received");
        }
    }
}

TEST_F(EditorCommands, StandOnAToolbar) {
    TForm form(L"");
    TToolBar bar(form, EditorToolbarItems(Commands));
    std::wstring shown;
    for (auto& item : bar.GetLayout())
        if (item.Visible && !item.IsSeparator()) shown += item.Name + L" ";
    EXPECT_EQ(
        shown,
        L"TB_ShowORVELExplorerAction LWQEditEntityAction LWQDeleteEntityAction LWQUndoLastAction "
        L"LWQSyncDeclImplAction LWQExtractMethodAction LWQApplyClassTemplateAction TB_LWQSourceIndexerAction TB3Root "
        L"TB_LWQAddFieldAction TB_LWQAddMethodAction TB_LWQAddPropertyAction TB_LWQAddIndexerAction "
        L"TB_LWQAddEventAction TB_LWQDelegateFromMethodAction TB4Root TB_LWQHistoryBackAction "
        L"TB_LWQTryFinallyWizardAction TB_LWQConvertToPropertyAction TB_LWQConvertConstAction "
        L"TB_LWQCreationalWizardAction TB_LWQShowEventHandlersAction ");
    EXPECT_EQ(bar.Find(L"TB4Root")->Menu.size(), 9u);   // seven commands in two groups

    OpenCSharp();
    Buffer->Caret = TTextPos{1, 2};
    int changes = 0;
    TSubject<>::TObserver observer(Commands.OnChange, [&] { changes++; });
    Entities.Update();
    EXPECT_EQ(changes, 1);
    bar.Find(L"TB_LWQMoveDownAction")->Action->Execute();
    EXPECT_EQ(Host.Lines[1], L"  void Run() {");
}

TEST_F(EditorCommands, UndoOnce) {
    OpenCSharp();
    auto& undo = *Commands.FindAction(L"LWQUndoLastAction");
    EXPECT_FALSE(undo.Enabled);
    Writer->HasUndo = true;
    Commands.Update();
    EXPECT_TRUE(undo.Enabled);
    int uses = Uses(undo.Name, lanCSharp);
    Commands.ExecuteCommand(6);
    EXPECT_FALSE(undo.Enabled);
    Commands.ExecuteCommand(6);
    EXPECT_EQ(Uses(undo.Name, lanCSharp), uses + 1);
}

// Whatever windows are still missing: the user gets a message, or nothing happens.
TEST_F(EditorCommands, CanBeCalledAnywhere) {
    Desktop->User = [](TForm& form) { form.ModalResult = mrCancel; };
    auto callAll = [&](const std::function<void()>& open, int line) {
        for (auto& action : Commands.LWQActions) {
            open();
            Buffer->Caret = TTextPos{line, 4};
            Entities.Update();
            try {
                action.Execute();
            } catch (const EError&) {}
            EXPECT_FALSE(Writer->IsUpdating()) << Utf8(action.Name);
        }
    };
    callAll([] {}, 0);
    for (int line : {0, 4, 10}) {
        callAll([&] { OpenPascal(); }, line);
        callAll([&] { OpenCSharp(); }, line);
    }
    Desktop->User = {};
}
