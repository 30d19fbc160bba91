#include "HistoryHost.h"
#include "rtl/text/Format.h"
#include "session/history/MethodSampler.h"
#include "session/history/NavigationLogger.h"
#include "support/KeptOptions.h"
#include "support/OwnFolders.h"
#include "ui/Actions.h"

class History : public HistoryHost {
protected:
    History() {
        Write(L"A.pas", L"unit A;\ninterface\ntype\n  TA = class\n    procedure Run(X: Integer);\n    procedure Stop;\n"
                        L"    property Items[Index: Integer]: Integer;\n  end;\nimplementation\n"
                        L"procedure TA.Run(X: Integer);\nbegin\n\n\nend;\nprocedure TA.Stop;\nbegin\nend;\nend.");
        Write(L"B.cs", L"namespace N.M {\n  class B {\n    void Run(int x) { }\n    void Run(string x) { }\n"
                       L"    ~B() { }\n    static int operator &(B a, B b) { return 1; }\n  }\n}\n");
    }
    static std::wstring Texts(const TMenu& menu) {
        std::wstring texts;
        for (auto& item : menu)
            texts += (item.Action ? item.Action->Text : L"-") + L"\n";
        return texts;
    }
    std::wstring Names() const {
        std::wstring names;
        for (auto& entry : Manager.Items())
            names += entry.GetDisplayText() + L" ";
        return names;
    }
    std::wstring Place() const {
        return Link.GetFileName() + Format(L" %d,%d", Buffer->Caret.Line, Buffer->Caret.Column);
    }

    TKeptOptions Kept{HistoryOptions()};
    TLWQHistoryManager Manager;
};

TEST_F(History, MenusNameThePlaces) {
    Go(L"B.cs");
    for (const wchar_t* name : {L"&", L"Run", L"B"})
        EXPECT_TRUE(Manager.AddCaptured(Item(name)));
    Go(L"A.pas");
    Manager.AddCaptured(Item(L"Items"));
    Go(L"A.pas", {12, 1});
    EXPECT_TRUE(Manager.CaptureCurrent());
    Manager.AddCaptured(Item(L"Stop"));
    EXPECT_EQ(Texts(Manager.HistoryMenu()), L"&0 TA::Stop( )\n&1 TA::Run(...) [+3]\n&2 TA::Items[Index]\n"
                                            L"&3 M::B  (B.cs)\n&4 M:B::Run(x)  (B.cs)\n"
                                            L"&5 M:B::&&(a, b)  (B.cs)\n-\nClear history\n");
    HistoryOptions().DropDownCount = 1;
    HistoryOptions().AutoValidate = false;
    EXPECT_EQ(Texts(Manager.HistoryMenu()), L"&0 TA::Stop( )\n-\nClear history\nValidate history\n");

    Go(L"B.cs");
    auto ofClass = Manager.ClassHistoryMenu(Item(L"B", ckClass));
    EXPECT_EQ(Texts(ofClass), L"&0 M:B::Run(x)\n-\nClear class history\nValidate history\n");
    ofClass[2].Action->Execute();
    EXPECT_EQ(Names(), L"M::B TA::Items[Index] TA::Run(...) TA::Stop( ) ");
    EXPECT_EQ(Texts(Manager.ClassHistoryMenu(nullptr)), L"no history available yet\n");
    EXPECT_EQ(Texts(Manager.ClassHistoryMenu(&Link.GetModuleItem())), L"no history available yet\n");
}

TEST_F(History, EntriesGoWhereTheySay) {
    Go(L"A.pas", {12, 1});
    Manager.CaptureCurrent();
    Go(L"B.cs", {2, 6});
    Manager.CaptureCurrent();
    auto menu = Manager.HistoryMenu();
    Manager.Clear();   // the sampler may change it as well
    Write(L"A.pas", L"// Above\n// it\n" + Host.Modules[L"A.pas"]);
    menu[1].Action->Execute();
    EXPECT_EQ(Place(), L"A.pas 14,1");
    EXPECT_EQ(Buffer->TopLine, 11);
    EXPECT_EQ(Names(), L"M:B::Run(x) ");   // where the caret was

    Host.Modules.erase(L"B.cs");
    EXPECT_THROW(menu[0].Action->Execute(), EZERavuvException);
    EXPECT_EQ(Place(), L"A.pas 14,1");
}

TEST_F(History, GoesBackAndForthBetweenTwoPlaces) {
    Go(L"A.pas", {12, 1});
    Manager.AddCaptured(Item(L"Items"));
    Manager.GoBack();
    EXPECT_EQ(Place(), L"A.pas 6,4");
    for (const wchar_t* place : {L"A.pas 12,1", L"A.pas 6,4", L"A.pas 12,1"}) {
        Manager.GoBack();
        EXPECT_EQ(Place(), place);
    }
    EXPECT_EQ(Names(), L"TA::Items[Index] TA::Run(...) ");
}

TEST_F(History, GoesToWhereTheUserTypedLast) {
    EXPECT_FALSE(Manager.HasLastEditPosition());
    Manager.GoToLastEditPosition();
    Manager.SetLastEditPosition(L"B.cs", 0, 60);
    Go(L"A.pas", {12, 1});
    Manager.GoToLastEditPosition();
    EXPECT_EQ(Place(), L"B.cs 60,0");
    EXPECT_EQ(Buffer->TopLine, 20);
    Manager.GoBack();
    EXPECT_EQ(Place(), L"A.pas 12,1");
}

TEST_F(History, ForgetsOnlyWhatIsGone) {
    Go(L"A.pas");
    for (const wchar_t* name : {L"Items", L"Run", L"Stop"})
        Manager.AddCaptured(Item(name, {ckMethod, ckProperty}));
    auto change = [&](const wchar_t* from, const wchar_t* to) {
        auto text = Host.Modules[L"A.pas"];
        Write(L"A.pas", text.replace(text.find(from), wcslen(from), to));
        Link.EnsureModuleCurrent();
        Manager.Validate();
        return Names();
    };
    // Not yet typed to its end, renamed, gone
    EXPECT_EQ(change(L"    procedure Stop;\n", L"    procedure (;\n"), L"TA::Items[Index] TA::Run(...) TA::Stop( ) ");
    EXPECT_EQ(change(L"    procedure (;\n", L"    procedure Halt;\n"), L"TA::Items[Index] TA::Run(...) TA::Halt( ) ");
    EXPECT_EQ(change(L"    procedure Run(X: Integer);\n", L""), L"TA::Items[Index] TA::Halt( ) ");
    EXPECT_EQ(change(L"TA = class", L"TB = class"), L"TB::Items[Index] TB::Halt( ) ");
}

TEST_F(History, TheCaretReturnsToItsEntityAfterACommand) {
    Go(L"A.pas", {12, 1});
    Link.GetModuleEditor().EditResult.RestorePoint = RestorePoints().Create(*Item(L"Run", ckMethodImpl));
    Write(L"A.pas", L"\n\n" + Host.Modules[L"A.pas"]);
    Link.GoToEditedPlace();
    EXPECT_EQ(Place(), L"A.pas 14,1");
}

TEST_F(History, TellsOverloadsApart) {
    Go(L"B.cs");
    std::vector<TCodeItem*> runs;
    Link.GetModuleItem().CollectItemsNamed(L"Run", runs, ckMethod, true);
    for (auto* run : runs)
        Manager.AddCaptured(run);
    EXPECT_EQ(Manager.Items().size(), 2u);
    Manager.AddCaptured(runs[1]);
    EXPECT_EQ(Manager.Items().size(), 2u);
    Write(L"B.cs", L"\n" + Host.Modules[L"B.cs"]);
    Manager.NavigateTo(Manager.Items()[1]);
    EXPECT_EQ(Place(), L"B.cs 4,4");
}

TEST_F(History, SamplesTheMethodInWhichTheUserStays) {
    struct : TClock {
        std::chrono::milliseconds Time{1000};
        std::chrono::milliseconds Ticks() override { return Time; }
    } time;
    TMethodSampler sampler;
    auto stay = [&](TTextPos caret, int seconds) {
        Buffer->Caret = caret;
        Entities.Update();
        time.Time += std::chrono::seconds(seconds);
        Entities.Update();
        return Names();
    };
    Go(L"A.pas");
    EXPECT_EQ(stay({12, 1}, 4), L"");
    EXPECT_EQ(stay({15, 1}, 4), L"");
    EXPECT_EQ(stay({12, 1}, 5), L"TA::Run(...) ");
    Manager.Clear();
    EXPECT_EQ(stay({11, 0}, 9), L"");   // once for each stay
    EXPECT_EQ(stay({6, 8}, 9), L"");    // a property
    EXPECT_EQ(stay({5, 8}, 9), L"TA::Stop( ) ");
    EXPECT_EQ(Manager.Items().back().Kind, ckMethodImpl);
}

TEST_F(History, KeepsWhatTheUserWants) {
    Go(L"A.pas");
    Manager.AddCodeItem(Item(L"Stop"));
    EXPECT_EQ(Names(), L"");
    HistoryOptions().Filter = TCodeItems{ckMethodImpl};
    Manager.AddCodeItem(Item(L"Stop"));
    Manager.AddCodeItem(Item(L"Items"));
    EXPECT_EQ(Names(), L"TA::Stop( ) ");

    HistoryOptions().HistoryLimit = 1;   // 10 is the least
    std::wstring text = L"class C {\n";
    for (int i = 0; i < 12; i++)
        text += Format(L"int f%d;\n", i);
    Write(L"C.cs", text + L"}");
    Go(L"C.cs");
    for (auto& field : Item(L"C")->Children)
        Manager.AddCaptured(field.get());
    EXPECT_EQ(Manager.Items().size(), 10u);
    EXPECT_EQ(Manager.Items().back().Name, L"f11");
}

TEST(NavigationLog, CountsWhatComesSeveralTimes) {
    TOwnFolders folders;
    TKeptOptions kept(HistoryOptions());
    { TNavigationLogger silent; }
    EXPECT_FALSE(FileExists(TNavigationLogger::GetFileName()));
    HistoryOptions().LogNavigation = true;
    {
        TNavigationLogger logger;
        for (int i = 0; i < 5; i++)
            logger.Log(L"There");
    }
    auto lines = SplitLines(Wide(LoadBytes(TNavigationLogger::GetFileName())));
    ASSERT_EQ(lines.size(), 4u);
    EXPECT_EQ(lines[1].substr(9), L"There");
    EXPECT_EQ(lines[2], L"repeated 4 x");
}
