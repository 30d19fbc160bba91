#include "EditorClient.h"
#include "host/HostPrompts.h"
#include "host/VSClient.h"
#include "host/VSModuleLink.h"
#include "host/VSServices.h"
#include "session/TopModuleTracker.h"
#include "support/User.h"
#include "ui/MessageDialog.h"
#include <commctrl.h>
#include <gtest/gtest.h>

// A connected host with one open file, without its controls.
class HostServices : public testing::Test, public THostServices {
protected:
    HostServices() {
        InitCommonControls();
        Editors.OnSwitch = [] {};
        SaveBytes(File, "class Order {\r\n  int number;\r\n}\r\n");
        Editors.Open(File);
        Tracker.SetTopModule(File.wstring());
        Tracker.Attach();
    }
    ~HostServices() override { RemoveFile(File); }

    void Say(const std::wstring& line) override { Said.push_back(line); }
    void FocusEditor() override {
        Said.push_back(L"focus");
        SetFocus(Frame);
    }
    void DeliverNews() override {}
    void ShowTool(int) override {}
    HWND MainWindow() override { return nullptr; }

    const TPath File = std::filesystem::temp_directory_path() / "HostServices.cs";
    HWND Frame = CreateWindowW(L"STATIC", L"", WS_OVERLAPPEDWINDOW, 0, 0, 400, 300, nullptr, nullptr, nullptr, nullptr);
    TEditors Editors{CreateWindowW(WC_TABCONTROLW, L"", WS_CHILD, 0, 0, 400, 300, Frame, nullptr, nullptr, nullptr)};
    TComPtr<TEditorClient> Client = Make<TEditorClient>(Editors, *this);
    TVSConnection Connection{Client};
    TVSModuleTexts Texts;
    TModuleCache Cache;
    TTopModuleTracker Tracker{std::make_unique<TVSModuleLink>()};
    TLWQModuleLink& Link = Tracker.Link();
    TLines Said;
};

TEST_F(HostServices, HostsRunTheirOwnToolsOnTheNameOfAnEntity) {
    ASSERT_TRUE(Link.EnsureModuleCurrent());
    auto* number = Link.GetModuleItem().FindItemByName(L"Order", ckClass)->GetFirstChild();
    TVSIDEServices services(hkVS2008);
    services.Run(isRename, number, Link.EditorInterface());
    EXPECT_EQ(Said, (TLines{L"focus", L"asked to rename"}));
    EXPECT_EQ(Link.EditorInterface().GetCursorPos(), (TTextPos{1, 6}));
    EXPECT_THROW(TVSIDEServices(hkVS2003).Run(isRename, number, Link.EditorInterface()), EZERavuvException);
}

TEST_F(HostServices, TheEditorCanComeToTheFrontWithoutTheFocus) {
    ShowWindow(Frame, SW_SHOW);
    HWND control = CreateWindowW(L"BUTTON", L"", WS_CHILD | WS_VISIBLE, 0, 0, 9, 9, Frame, nullptr, nullptr, nullptr);
    SetFocus(control);
    Link.EditorInterface().FocusEditorKeepControl();
    EXPECT_EQ(GetFocus(), control);
    Link.EditorInterface().FocusEditor();
    EXPECT_EQ(GetFocus(), Frame);
}

TEST_F(HostServices, MenusCanOpenBelowTheCaret) {
    auto& editor = Link.EditorInterface();
    EXPECT_FALSE(editor.GetCaretScreenPos());   // it is elsewhere
    ShowWindow(Frame, SW_SHOW);
    Editors.Arrange({0, 0, 400, 300});
    SetFocus(Editors.Front()->Window);
    editor.SetCursorPos({1, 5});
    auto middle = editor.GetCaretScreenPos();
    editor.SetCursorPos({2, 0});
    auto below = editor.GetCaretScreenPos();
    ASSERT_TRUE(middle && below);
    EXPECT_GT(below->Y, middle->Y);
    EXPECT_LT(below->X, middle->X);
}

TEST_F(HostServices, TheEditorTellsItsIdentifierAndItsIndentation) {
    auto& editor = Link.EditorInterface();
    const struct {
        TTextPos Caret;
        const wchar_t* Word;
    } cases[] = {{{1, 12}, L"number"}, {{0, 3}, L"class"}, {{2, 1}, L""}, {{3, 0}, L""}};
    for (auto& c : cases) {
        editor.SetCursorPos(c.Caret);
        EXPECT_EQ(editor.GetSelText(), c.Word);
    }
    TEditorInterfaceOptions options{8, 80, true};
    EXPECT_FALSE(editor.GetEditorOptions(lanCSharp, options));
    Client->Data[cdCSharpEditor] = L"IndentSize=3\r\nInsertTabs=perhaps\r\n";
    EXPECT_TRUE(editor.GetEditorOptions(lanCSharp, options));
    EXPECT_EQ(options.IndentSize, 3);
    EXPECT_TRUE(options.InsertTabs);
    for (auto nonsense : {L"99999999", L"-7", L"0", L"wide"}) {
        Client->Data[cdCSharpEditor] = std::wstring(L"IndentSize=") + nonsense;
        EXPECT_TRUE(editor.GetEditorOptions(lanCSharp, options));
        EXPECT_EQ(options.IndentSize, 3);
    }
}

TEST_F(HostServices, SessionsNestAndWriteWhatTheHostTakes) {
    ASSERT_TRUE(Link.EnsureModuleCurrent());
    auto& writer = Link.Synchronizer();
    auto text = [&] { return Editors.Front()->Text(); };
    writer.BeginUpdate(emChange);
    EXPECT_EQ(writer.BeginUpdate(emChange).size(), 3u);
    writer.DeleteLines(1, 5);
    writer.InsertLines(1, {L"  int x;", L"}"});
    Client->Troubles["InsertText"].Fails = true;
    EXPECT_THROW(writer.InsertText(0, 0, L"no"), EError);
    EXPECT_EQ(writer.GetLines(), SplitLines(text()));
    writer.EndUpdate();
    EXPECT_TRUE(writer.IsUpdating());
    writer.EndUpdate();
    EXPECT_EQ(text(), L"class Order {\r\n  int x;\r\n}\r\n");
    EXPECT_EQ(std::ranges::count(Client->Calls, "BeginEdit"), 1);

    EXPECT_TRUE(writer.CanUndo());
    ModuleWasModified(File.wstring());
    EXPECT_FALSE(writer.CanUndo());
    EXPECT_THROW(writer.UndoLast(), EAbort);

    ASSERT_TRUE(Link.EnsureModuleCurrent());
    writer.BeginUpdate(emChange);
    writer.EndUpdate();
    EXPECT_FALSE(writer.CanUndo());   // nothing has changed
}

TEST_F(HostServices, AnotherModuleIsWrittenWhereItIsOpen) {
    const TPath other = std::filesystem::temp_directory_path() / "Other.cs";
    SaveBytes(other, "class Other { }\r\n");
    Editors.Open(other);
    Editors.Open(File);
    ASSERT_TRUE(Link.EnsureModuleCurrent());
    auto& writer = Link.Synchronizer();
    writer.BeginUpdate(emChange);
    auto write = [&](const wchar_t* text) { Texts.ChangeModuleText(other.wstring(), [=](auto&) { return text; }); };
    write(L"class Changed { }\r\n");
    writer.InsertLines(3, {L"// end"});   // still goes to the module of the session
    write(L"class ChangedAgain { }\r\n");
    writer.EndUpdate();
    EXPECT_EQ(Editors.Front()->Text(), L"class Order {\r\n  int number;\r\n}\r\n// end\r\n");
    EXPECT_EQ(Editors.Find(other.wstring())->Text(), L"class ChangedAgain { }\r\n");
    EXPECT_EQ(LoadBytes(other), "class Other { }\r\n");

    writer.UndoLast();
    EXPECT_EQ(Editors.Front()->Text(), L"class Order {\r\n  int number;\r\n}\r\n");
    EXPECT_EQ(Editors.Find(other.wstring())->Text(), L"class ChangedAgain { }\r\n");

    Client->Meanwhile["BeginEdit"] = [&] { Editors.Find(other.wstring())->Replace({}, L"// newer\r\n"); };
    Texts.ChangeModuleText(other.wstring(), [](auto& text) { return text + L"// ours\r\n"; });
    EXPECT_EQ(Editors.Find(other.wstring())->Text(), L"// newer\r\nclass ChangedAgain { }\r\n// ours\r\n");
    RemoveFile(other);
}

TEST(HostPrompts, AskWithABoxThatEndsTheAsking) {
    TUser user;
    THostPrompts prompts(user);
    bool remember = false;
    Desktop->User = [&](TForm& form) {
        user.Click(dynamic_cast<TMessageDialog&>(form).Check);
        user.Key(form, kEscape);
    };
    TQuestion question{L"Rename Parameters:", {TAnswer::Yes, TAnswer::No}};
    question.DontAskAgain = &remember;
    EXPECT_EQ(prompts.Ask(question), TAnswer::No);
    EXPECT_TRUE(remember);
}
