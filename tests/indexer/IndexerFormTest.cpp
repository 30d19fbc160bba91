#include "indexer/IndexerForm.h"
#include "indexer/IndexerServices.h"
#include "indexer/ScanOptionsForm.h"
#include "indexer/SourceFolder.h"
#include "rtl/settings/Registry.h"
#include "session/TopModuleTracker.h"
#include "shared/files/FileUtil.h"
#include "sourcemodel/cache/ModuleTexts.h"
#include "support/User.h"
#include <gtest/gtest.h>

// A host that notes what it is told to open.
struct TNotingEditor : TEditorInterface {
    std::wstring Place, Word = L"Order";
    bool OpenModule(const std::wstring& name) override {
        if (!FileExists(name)) return false;
        Place = ExtractFileName(name);
        return true;
    }
    void SetScrollPos(int, TTextPos caret) override {
        Place += L" " + std::to_wstring(caret.Line) + L":" + std::to_wstring(caret.Column);
    }
    std::wstring GetSelText() override { return Word; }
};

struct TNotingHost : ISourceIndexerServices {
    bool CanOpenFiles() const override { return true; }
    std::wstring GetRegistryKey() const override { return L"Software\\IndexerTest"; }
    bool IsDebuggerRunning() const override { return Debugged; }
    std::wstring GetTopModule() override { return Front; }
    bool Debugged = false;
    std::wstring Front;
};

struct TTestClock : TClock {
    std::chrono::milliseconds Now{};
    std::chrono::milliseconds Ticks() override { return Now; }
    void Pass(int milliseconds) {
        Now += std::chrono::milliseconds(milliseconds);
        TimerPool().Tick();
    }
};

class IndexerForm : public testing::Test, protected TSourceFolder {
protected:
    TNotingHost Host;
    TMainThread Queue;
    TTestClock Clock;
    TUser User;
    TNotingEditor* Editor = new TNotingEditor;
    TLines NoLines;
    TTopModuleTracker FrontModule{std::make_unique<TLWQModuleLink>(std::unique_ptr<TEditorInterface>(Editor),
                                                                   std::make_unique<TStringsSynchronizer>(NoLines))};
    TSourceIndexerForm Form;

    IndexerForm() {
        Write("2/Order.cs", "class Order\n{\n    OrderList a; // order, order\n}\n");
        Write("1/List.cs", "class OrderList {}\nclass NewOrder {}\n");
        Write("3/Other.cs", "class Other {}\n");
        Form.Index.Options.SearchPath.clear();
        for (auto* folder : {"1;", "2;", "3"})   // so that their order is known
            Form.Index.Options.SearchPath += (Folder / folder).wstring();
        Form.Index.Options.FileType = L"*.cs";
        TRegistryStore(Host.GetRegistryKey()).EraseSection({});
    }
    void Build() {
        Form.Actions[RefreshAction].Execute();
        ASSERT_TRUE(Serve(Queue, [this] { return !Form.Index.IsScanning(); }));
    }
    void Uses(const std::function<void()>& script) {
        User.Uses(Form, [&] {
            script();
            Form.Close(mrCancel);
        });
    }
    // With the files' names alone
    std::wstring Found() {
        std::wstring found;
        auto& view = Form.ActiveTab().View;
        for (int row = 0; row < view.RowCount(); row++) {
            auto text = Trim(view.ReadingOf(row));
            found += text.substr(0, text.find(L" in ")) + L"|";
        }
        return found;
    }
};

TEST_F(IndexerForm, SearchesWhatTheUserHasTyped) {
    Uses([&] {
        User.Type(Form.SearchText, L"other");   // before there is an index
        EXPECT_FALSE(Form.Actions[SearchAction].Enabled);
        Build();
        EXPECT_EQ(Found(), L"Other.cs|1     class Other {}|");
        User.Type(Form.SearchText, L"orde");
        EXPECT_EQ(*Form.SearchText.Text, L"order");
        EXPECT_EQ(Found(), L"Other.cs|1     class Other {}|");   // until he has finished
        User.Key(Form, kEnter);
        EXPECT_EQ(Found(), L"Order.cs|1     class Order|3     [2] OrderList a; // order, order|");

        User.Select(Form.MatchMode, iimStartsWidth);
        User.Type(Form.SearchText, L"orderl");
        EXPECT_EQ(*Form.SearchText.Text, L"orderl");   // the rest of a word would be searched, too
        User.Key(Form, kEnter);
        EXPECT_EQ(Found(), L"List.cs|1     class OrderList {}|Order.cs|3     OrderList a; // order, order|");
        User.Select(Form.MatchMode, iimContains);
        User.Type(Form.SearchText, L"ORDER");
        User.Key(Form, kEnter);
        EXPECT_EQ(Form.Focused, &Form.ActiveTab().View);
        EXPECT_EQ(Found(), L"List.cs|1     class OrderList {}|2     class NewOrder {}|Order.cs|1     class Order|"
                           L"3     [3] OrderList a; // order, order|");
        User.Select(Form.MatchMode, iimEndsWith);
        EXPECT_EQ(
            Found(),
            L"List.cs|2     class NewOrder {}|Order.cs|1     class Order|3     [2] OrderList a; // order, order|");

        User.TypeAhead(Form.ActiveTab().View, L"x");
        EXPECT_EQ(Form.Focused, &Form.SearchText);
        EXPECT_EQ(*Form.SearchText.Text, L"x");
        User.Type(Form.SearchText, L"nowhere");
        User.Key(Form, kEnter);
        EXPECT_EQ(Form.ActiveTab().View.EmptyText, L"nowhere not found");
        EXPECT_FALSE(Form.Actions[OpenAction].Enabled);
    });
}

TEST_F(IndexerForm, GoesToMatchesInTheEditor) {
    Uses([&] {
        Build();
        Form.SearchWordAtCursor();
        auto& view = Form.ActiveTab().View;
        EXPECT_EQ(view.RowCount(), 3);
        EXPECT_EQ(view.HintAt(MiddleOf(view.LabelRect(0))).Text, L"Order.cs in\r\n" + view.NodeAt(0).Key);
        Form.StepMatch(sdNext);
        EXPECT_EQ(Editor->Place, L"Order.cs 0:6");
        Form.StepMatch(sdNext);
        Form.StepMatch(sdNext);   // there is no further one
        EXPECT_EQ(Editor->Place, L"Order.cs 2:20");
        Form.StepMatch(sdPrevious);
        EXPECT_EQ(Editor->Place, L"Order.cs 0:6");
        User.Click(view, 2);
        EXPECT_EQ(Editor->Place, L"Order.cs 2:20");
        User.Key(Form, kHome);
        User.Key(Form, kEnter);
        EXPECT_EQ(Editor->Place, L"Order.cs");
        EXPECT_TRUE(Form.Actions[OpenAction].Enabled);

        // From file to file, whether they are open or not
        User.Select(Form.MatchMode, iimContains);
        view.CloseAllFiles();
        User.Click(view, 0);
        for (auto* place : {L"List.cs 0:6", L"List.cs 1:9", L"Order.cs 0:6"}) {
            Form.StepMatch(sdNext);
            EXPECT_EQ(Editor->Place, place);
        }
        Form.StepMatch(sdPrevious);
        EXPECT_EQ(Editor->Place, L"List.cs 1:9");

        RemoveFile(view.NodeAt(0).Key);
        User.Key(Form, kEnter);
        EXPECT_EQ(User.Errors, TLines{view.NodeAt(0).Key + L" could not be opened"});
    });
}

TEST_F(IndexerForm, TheSelectedFileCanBeReadInHighContrast) {
    struct : TDesktop {
        TColor Color(TShade shade) const override {
            return shade == TShade::Text || shade == TShade::Highlight ? 0x000000 : 0xFFFFFF;
        }
        bool HighContrast() const override { return true; }
    } contrast;
    struct : TCanvas {
        void Fill(TRect, TColor) override {}
        void Behind(TRect) override {}
        void Picture(TPoint, TPicture, bool) override {}
        void Wrapped(TRect, std::wstring_view, const TFont&, TColor) override {}
        void Text(TRect, std::wstring_view text, const TFont&, TColor color) override { Of.emplace(text, color); }
        std::map<std::wstring, TColor, std::less<>> Of;
    } letters;
    Uses([&] {
        Build();
        Form.SearchWordAtCursor();
        auto* usual = std::exchange(Desktop, &contrast);
        Form.ActiveTab().View.Paint(letters);
        Desktop = usual;
        EXPECT_EQ(letters.Of[L"Order.cs"], 0xFFFFFF);
    });
}

TEST_F(IndexerForm, OpensNoMoreFilesThanMemoryHolds) {
    Uses([&] {
        std::string many;
        for (int line = 0; line < 60'000; line++)
            many += "Many\n";
        for (auto* folder : {"1", "2", "3"})
            Write(std::string(folder) + "/Many.cs", many);
        Build();
        Form.SearchFor(L"many");
        User.Key(Form, kShift | kRight);
        EXPECT_EQ(Form.ActiveTab().View.RowCount(), 3 + 2 * 60'000);
        EXPECT_EQ(User.Errors, TLines{L"120000 lines are open now. The other files stay closed"});
    });
}

TEST_F(IndexerForm, HasATabForEachSearch) {
    Uses([&] {
        struct : TModuleTexts {
            bool IsOpenInHost(const std::wstring& name) override { return name == L"New.cs"; }
            std::optional<std::wstring> ReadTextFromHost(const std::wstring& name) override {
                return IsOpenInHost(name) ? std::optional(L"never saved") : std::nullopt;
            }
        } editor;
        Form.SearchInFile(L"New.cs", L"saved");
        EXPECT_EQ(Found(), L"New.cs|1     never saved|");
        Form.Actions[CloseTabAction].Execute();

        Form.SearchInFile((Folder / "1/List.cs").wstring(), L" neworder ");   // without any index
        EXPECT_EQ(Found(), L"List.cs|2     class NewOrder {}|");
        EXPECT_EQ(*Form.ActiveTab().Text, L"neworder *");
        EXPECT_EQ(Faults(Form), std::vector<std::wstring>{});
        Build();
        Write("1/List.cs", "\n\nNewOrder");
        Form.Actions[RefreshViewsAction].Execute();
        EXPECT_EQ(Found(), L"List.cs|3     NewOrder|");

        Form.Actions[NewTabAction].Execute();
        Form.SearchFor(L"other");
        EXPECT_EQ(Found(), L"Other.cs|1     class Other {}|");
        EXPECT_EQ(Form.Pages.Pages.size(), 3u);
        Form.Actions[CloseOtherTabsAction].Execute();
        EXPECT_FALSE(Form.Pages.HasTabs);
        EXPECT_EQ(*Form.SearchText.Text, L"other");
        Form.Actions[CloseTabAction].Execute();
        EXPECT_EQ(Found() + Form.SearchText.Text + Form.ActiveTab().Text, L"<empty>");
    });
}

TEST_F(IndexerForm, BuildsTheIndexByItselfOrNot) {
    Uses([&] {
        Form.Index.Options.AutoScan = true;
        Form.Index.Options.ScanDelay = 3;
        Host.Debugged = true;
        Form.Connected();
        EXPECT_EQ(Form.Index.State(), ssNoIndex);
        Host.Debugged = false;
        Form.Connected();
        EXPECT_TRUE(Form.Status.Visible);
        Clock.Pass(1100);
        EXPECT_EQ(Form.Status.Panels->at(2).Text, L"Starting auto scan in 2 seconds");
        User.Click(Form.Status, {10, 5});
        EXPECT_EQ(Form.Index.State(), ssNoIndex);
        Clock.Pass(5000);
        EXPECT_FALSE(Form.Index.IsScanning());

        Form.Connected();
        for (int second = 0; second < 3; second++)
            Clock.Pass(1100);
        EXPECT_EQ(Form.Index.State(), ssScanning);
        EXPECT_EQ(Form.ActiveTab().View.CursorAt({}), TMouseCursor::Busy);
        Form.Actions[AbortAction].Execute();
        EXPECT_EQ(Form.Index.State(), ssAborting);
        ASSERT_TRUE(Serve(Queue, [this] { return !Form.Index.IsScanning(); }));
        EXPECT_EQ(Form.ActiveTab().View.EmptyText, L"Partial index available\r\nEnter search string...");
        EXPECT_EQ(Form.ActiveTab().View.CursorAt({}), TMouseCursor::Arrow);
    });
}

TEST_F(IndexerForm, AsksWhatIsIndexed) {
    Uses([&] {
        auto choose = [&](const std::wstring& path, const std::wstring& types) {
            Desktop->User = [&](TForm& shown) {
                auto& form = dynamic_cast<TSourceIndexerOptionsForm&>(shown);
                User.Type(form.SearchPath, path);
                User.Type(form.FileType, types);
                User.Key(form, kEnter);
            };
            Guard([&] { Form.Actions[OptionsAction].Execute(); });
        };
        choose(L"", L"*.cs");
        choose(Folder.wstring(), L"*.*");
        EXPECT_EQ(User.Errors,
                  (TLines{L"Empty index scan filter - No files defined", L"No (valid) file type mask defined"}));
        choose(Folder.wstring() + L";" + (Folder / "gone").wstring(), L"*.cs");
        ASSERT_TRUE(Serve(Queue, [this] { return !Form.Index.IsScanning(); }));
        EXPECT_EQ(Form.Index.State(), ssReady);
        EXPECT_EQ(Form.Index.Message().substr(0, 31), L"3 files, 6 words [Plain text]  ");
        EXPECT_TRUE(Form.Actions[ShowErrorsAction].Visible);

        Host.Front = (Folder / "2" / "Order.cs").wstring();
        TSourceIndexerForm untouched;
        Desktop->User = [&](TForm& shown) {
            auto& form = dynamic_cast<TSourceIndexerOptionsForm&>(shown);
            EXPECT_EQ(*form.SearchPath.Text, ExtractFilePath(Host.Front));
            EXPECT_EQ(*form.FileType.Text, L"*.cs");
            User.Key(form, kEscape);
        };
        untouched.Actions[OptionsAction].Execute();
        EXPECT_NE(untouched.Index.Options.SearchPath, ExtractFilePath(Host.Front));
    });
}

TEST_F(IndexerForm, KeepsItsSettings) {
    Uses([&] {
        Form.SaveSettings();   // nothing was loaded
        EXPECT_FALSE(TRegistryStore(Host.GetRegistryKey()).Exists());
        Form.Connected();
        User.Select(Form.MatchMode, iimContains);
        Form.Actions[OpenAction].ShortCut = kCtrl | 'O';
        Form.Settings.TabPosition = tpLeft;
        Form.SaveSettings();
    });
    TSourceIndexerForm next;
    next.Connected();
    EXPECT_EQ(next.MatchMode.ItemIndex, int(iimContains));
    EXPECT_EQ(next.Actions[OpenAction].ShortCut, kCtrl | 'O');
    EXPECT_EQ(next.Pages.TabSide(), TTabSide::Left);
    EXPECT_EQ(next.Index.Options.FileType, L"*.cs");
}
