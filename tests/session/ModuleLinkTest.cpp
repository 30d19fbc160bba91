/*
 * Tests how the link between editor and source model follows the front module, holds still during
 * an edit and places the caret. The clock stands still unless Wait moves it and ticks the timers,
 * so delays are tested without real waiting. Tracker owns the link and with it the fake editor and
 * the writer; the raw pointers Buffer and Writer let the tests steer both. Events of the link are
 * gathered in Heard, and Show brings a module to rest and empties that list.
 */
#include "session/EntityTracker.h"
#include "sourcemodel/cache/ModuleTexts.h"
#include "support/TestEditor.h"
#include <gtest/gtest.h>

// A host with two open modules, of which the front one has a caret.
class ModuleLink : public testing::Test {
protected:
    struct THost : TModuleTexts {
        std::map<std::wstring, std::wstring, TNoCase> Modules = {
            {L"A.pas",
             L"unit A;\ninterface\ntype\n  TA = class\n    procedure Run(X: Integer);\n  end;\nimplementation\n"
             L"procedure TA.Run(X: Integer);\nbegin\nend;\nend."},
            {L"B.cs", L"class B {\n  int x;\n}"}};
        bool IsOpenInHost(const std::wstring& name) override { return Modules.count(name); }
        std::optional<std::wstring> ReadTextFromHost(const std::wstring& name) override {
            auto module = Modules.find(name);
            return module == Modules.end() ? std::nullopt : std::optional(module->second);
        }
    } Host;
    struct : TClock {
        std::chrono::milliseconds Time{1000};
        std::chrono::milliseconds Ticks() override { return Time; }
    } Time;
    struct TBuffer : TEditorInterface {
        std::optional<TTextPos> Caret;
        int TopLine = 0;
        std::optional<TTextPos> GetCursorPos() override { return Caret; }
        std::wstring Line = L"  int x;";
        std::optional<TTextRange> Selection;
        std::wstring GetCodeLines(int, int) override { return Line + L"\r\n"; }
        bool SetSelRect(TTextRange range) override {
            Selection = range;
            return true;
        }
        void SetScrollPos(int topLine, TTextPos caret) override {
            TopLine = topLine;
            Caret = caret;
        }
    };
    TModuleCache Cache;
    TLines Text;
    TBuffer* Buffer = new TBuffer;
    TStringsSynchronizer* Writer = new TStringsSynchronizer(Text);
    TTopModuleTracker Tracker{std::make_unique<TLWQModuleLink>(std::unique_ptr<TEditorInterface>(Buffer),
                                                               std::unique_ptr<TEditSynchronizer>(Writer))};
    TLWQModuleLink& Link = Tracker.Link();
    std::vector<TModuleEvent> Heard;
    TLWQModuleLink::TObserver Observer{Link, [this](TModuleEvent event) { Heard.push_back(event); }};

    void Wait(int milliseconds) {
        Time.Time += std::chrono::milliseconds(milliseconds);
        TimerPool().Tick();
    }
    void Show(const wchar_t* file) {
        Tracker.SetTopModule(file);
        // 210 ms are enough for the tracker to follow; the test below shows that 150 are not.
        Wait(210);
        Link.EnsureModuleCurrent();
        MainThread().Run();
        Heard.clear();
    }
};

TEST_F(ModuleLink, FollowsTheFileWithWhichTheUserStays) {
    Tracker.SetTopModule(L"A.pas");
    Wait(100);
    Tracker.SetTopModule(L"B.cs");
    // 250 ms have passed since A.pas came to the front but only 150 since B.cs did. The switch
    // starts the wait anew, so the link is still empty, and 60 more bring it to B.cs.
    Wait(150);
    EXPECT_EQ(Link.GetFileName(), L"");
    Wait(60);
    EXPECT_EQ(Link.GetFileName(), L"B.cs");
    EXPECT_EQ(Heard, (std::vector{meDetaching, meRefreshed, meLanguageChange, meStateChange, meAttached}));
    Heard.clear();
    EXPECT_TRUE(Link.EnsureModuleCurrent());
    MainThread().Run();
    EXPECT_EQ(Heard, (std::vector{meRefreshed, meStateChange}));
    EXPECT_EQ(&Link.GetLanguage(), &CSharp());
    EXPECT_TRUE(Link.GetModuleItem().FindItemByName(L"B", ckClass));

    Tracker.SetTopModule(L"");
    EXPECT_EQ(Link.GetFileName(), L"");
    EXPECT_EQ(&Link.GetLanguage(), &CSharp());   // its editor goes on answering
    Tracker.SetTopModule(L"none.cs");
    Wait(210);
    EXPECT_EQ(Link.GetFileName(), L"");
    Link.ModuleOpened(L"A.pas");   // at once
    EXPECT_EQ(Link.GetFileName(), L"A.pas");
}

TEST_F(ModuleLink, StaysWhileACommandEdits) {
    Show(L"B.cs");
    Writer->BeginUpdate(emChange);
    Link.EditBegun();
    auto* model = &Link.GetModuleItem();
    // Two things happen that would otherwise move the link: its text changes and another module
    // comes to the front. During the edit the model keeps its address and is not renewed.
    Host.Modules[L"B.cs"] = L"class C { }";
    Cache.MarkModuleModified(*Cache.FindByFileName(L"B.cs"));
    Tracker.SetTopModule(L"A.pas");
    Wait(210);
    EXPECT_EQ(&Link.GetModuleItem(), model);
    EXPECT_FALSE(Link.EnsureModuleCurrent());
    Writer->EndUpdate();
    Link.EditEnded();
    // No further wait: the switch to A.pas that came during the edit is made up for as soon as it
    // ends.
    EXPECT_EQ(Link.GetFileName(), L"A.pas");
    ASSERT_GE(Heard.size(), 2u);
    EXPECT_EQ(Heard[0], meEditBegun);
    EXPECT_EQ(Heard[1], meEditEnded);
    EXPECT_FALSE(Cache.FindByFileName(L"B.cs")->IsEditLocked());
}

TEST_F(ModuleLink, StaysWhenTheUserComesBackBeforeACommandHasEnded) {
    // With 0 the user is back before any delay has passed; with 210 it has run out during the
    // edit. B.cs must remain in both cases.
    for (int stay : {0, 210}) {   // until the tracker follows him
        Show(L"B.cs");
        Writer->BeginUpdate(emChange);
        Link.EditBegun();
        Tracker.SetTopModule(L"A.pas");
        Wait(stay);
        Tracker.SetTopModule(L"B.cs");
        Writer->EndUpdate();
        Link.EditEnded();
        Wait(210);
        EXPECT_EQ(Link.GetFileName(), L"B.cs");
    }
}

TEST_F(ModuleLink, TellsWhereTheCaretIs) {
    Show(L"A.pas");
    TCurrentEntityTracker entities;
    int changes = 0, looks = 0;
    TSubject<const TCurrentEntityInfo&>::TObserver changed{entities.OnEntityChanged, [&](auto&) { changes++; }};
    TSubject<const TCurrentEntityInfo&>::TObserver looked{entities.OnEntityEvaluated, [&](auto&) { looks++; }};
    const struct {
        TTextPos Caret;
        const wchar_t *Display, *Location;
        int Changes;
    } cases[] = {
        {{4, 6}, L"Run>>TA", L"TA.Run+I", 1},
        {{8, 0}, L"Run>>TA", L"TA.Run+I|", 2},
        {{7, 5}, L"Run>>TA", L"TA.Run+I|", 2},
        {{3, 3}, L"TA", L"TA", 3},
    };
    for (auto& c : cases) {
        Buffer->Caret = c.Caret;
        entities.Update();
        EXPECT_EQ(entities.Current().DisplayPath, c.Display);
        EXPECT_EQ(entities.Current().LocationPath, c.Location);
        EXPECT_EQ(changes, c.Changes);
    }
    EXPECT_EQ(looks, 4);
    Cache.MarkModuleModified(*Cache.FindByFileName(L"A.pas"));
    entities.Update();
    // The item belonged to a model that is no longer current, so the tracker lets go of it instead
    // of pointing into old data.
    EXPECT_EQ(entities.Current().State, esUnknown);
    EXPECT_EQ(entities.Current().Item, nullptr);
}

TEST_F(ModuleLink, BringsTheCaretToWhatACommandHasMade) {
    Host.Modules[L"B.cs"] = L"class B {\n  // Count\n  int x;\n}";
    Show(L"B.cs");
    Link.GoToEditedPlace();   // no command has said where
    EXPECT_FALSE(Buffer->Caret);
    Link.GetModuleEditor().EditResult.SetCursor(2, 2, -1);
    Link.GoToEditedPlace();
    EXPECT_EQ(Buffer->Caret, (TTextPos{2, 2}));
    EXPECT_EQ(Buffer->TopLine, 1);

    Buffer->Line = L"  // TODO: his own words";
    Link.GoToEditedPlace();
    EXPECT_FALSE(Buffer->Selection);
    Buffer->Line = L"  // TODO -cLW: B.Run default body inserted";
    Link.GoToEditedPlace();
    EXPECT_EQ(Buffer->Selection, (TTextRange{{2, 2}, {2, int(Buffer->Line.size())}}));
}
