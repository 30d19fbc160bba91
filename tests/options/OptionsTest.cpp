#include "engine/EditorOptions.h"
#include "engine/Engine.h"
#include "explorer/ExplorerForm.h"
#include "options/DelayBar.h"
#include "options/KeyBindingsFrame.h"
#include "options/SnippetForms.h"
#include "options/TreeOptionsForm.h"
#include "refactoring/templates/CodeSnippets.h"
#include "refactoring/templates/TypeNames.h"
#include "session/DocumentationOptions.h"
#include "session/history/HistoryOptions.h"
#include "session/MetricsOptions.h"
#include "session/SearchOptions.h"
#include "session/TopModuleTracker.h"
#include "shared/EditorFactory.h"
#include "shared/settings/Tips.h"
#include "sourcemodel/cache/ModuleCache.h"
#include "sourcemodel/parsers/ExplorerOptions.h"
#include "sourcemodel/services/Preferences.h"
#include "support/KeptOptions.h"
#include "support/OwnFolders.h"
#include "support/User.h"
#include "wizards/strings/ResStrOptions.h"
#include <gtest/gtest.h>

// What pages edit
static std::vector<TPersistent*> OptionObjects() {
    std::vector<TPersistent*> objects{&MainOptions(),    &DocumentationOptions(), &IdentifierSearchOptions(),
                                      &HistoryOptions(), &SearchBarOptions(),     &TipsStore(),
                                      &ResStrOptions(),  &LiveMetricsOptions()};
    for (auto language : {lanPascal, lanCSharp})
        for (TPersistent* object : std::initializer_list<TPersistent*>{
                 &DocumentationOptions().GetProfile(language), &ExplorerOptions(language), &PreferencesOf(language),
                 &SortingOptionsOf(language), &TModuleEditorOptions::ForLanguage(language),
                 &TModuleEditorOptions::ForLanguage(language).GetRippleRenameOptions()})
            objects.push_back(object);
    return objects;
}

static TLines AllOptions() {
    TLines all;
    for (auto* object : OptionObjects())
        for (auto& property : object->Published())
            all.push_back(property.Name + L"=" + property.Get());
    return all;
}

// What the user can do with a control that has another value then. False: there is none.
static bool Change(TControl& control) {
    if (auto* radio = dynamic_cast<TRadioGroup*>(&control))
        radio->Select(radio->ItemIndex ? 0 : 1);
    else if (auto* box = dynamic_cast<TCheckBox*>(&control))
        box->Click();
    else if (auto* number = dynamic_cast<TSpinEdit*>(&control))
        number->Step(number->Value() == number->Max ? -1 : 1);
    else if (auto* bar = dynamic_cast<TDelayBar*>(&control))
        bar->Key(bar->Delay() == bar->Max ? kLeft : kRight);
    else if (auto* list = dynamic_cast<TComboBox*>(&control); list && !list->Types()) {
        if (list->Items->size() < 2) return false;
        list->Select(list->ItemIndex + 1 < int(list->Items->size()) ? list->ItemIndex + 1 : 0);
    } else if (auto* text = dynamic_cast<TTextControl*>(&control))
        text->Type(IntegerDef(text->Text, 0) ? L"11" : *text->Text == L"static" ? L"public" : L"static");
    else
        return false;
    return true;
}

class OptionsTest : public testing::Test {
protected:
    static void SetUpTestSuite() { RegisterEngine(); }
    OptionsTest() {
        for (auto* object : OptionObjects())
            Kept.emplace_back(*object);
        Form.LoadOptions();
    }
    TOptionsForm& PageOf(std::wstring_view name) {
        return **std::ranges::find_if(Form.OptionPages, [&](auto& page) { return SameText(page->About.Name, name); });
    }

    void ChangeAll(TOptionsForm& page) {
        for (auto& [option, control] : page.Options()) {
            if (!control->Enabled || !control->Visible) continue;
            const auto before = AllOptions();
            if (!Change(*control)) continue;
            page.ApplyChanges();
            EXPECT_TRUE(AllOptions() != before) << Utf8(page.About.Name + (L": " + option));
        }
    }

    std::deque<TKeptOptions> Kept;
    TModuleCache Cache;
    TCodeSnippetStores Snippets;
    TTypePresetStore TypePresets;
    TUser User;
    TLines Lost;
    TTreeOptionsForm Form{[this] { return Lost; }};
};

TEST_F(OptionsTest, UntouchedPagesChangeNothing) {
    const auto before = AllOptions();
    Form.UpdateAll();
    Form.Accept();
    Form.ApplyAll();
    EXPECT_EQ(AllOptions(), before);
    EXPECT_TRUE(User.Errors.empty());
}

TEST_F(OptionsTest, EachControlChangesAnOption) {
    for (auto& page : Form.OptionPages) {
        Form.ShowPage(page->About.Name);
        Form.UpdateAll();
        for (auto* inner : page->All())
            if (auto* table = dynamic_cast<TOptionsForm*>(inner)) ChangeAll(*table);
    }
}

// From the tree and back to it.
TEST_F(OptionsTest, TabReachesEachControlAndLeavesIt) {
    for (auto& page : Form.OptionPages) {
        Form.ShowPage(page->About.Name);
        Form.UpdateAll();
        Form.Tree.SetFocus();
        std::set<TControl*> reached;
        do
            Form.Key(kTab);
        while (reached.insert(Form.KeyControl()).second && Form.KeyControl() != &Form.Tree);
        EXPECT_EQ(Form.KeyControl(), &Form.Tree) << Utf8(page->About.Name);
        for (auto* control : page->All())
            EXPECT_TRUE(!control->TabStop() || !control->Usable() || reached.contains(control))
                << Utf8(page->About.Name + (L": " + *control->Text));
    }
}

TEST_F(OptionsTest, RefusedInputIsSeen) {
    const std::tuple<const wchar_t*, const wchar_t*, const wchar_t*, const wchar_t*> cases[] = {
        {L"Display", L"FontSize", L"0", L"\"0\" is not a valid font size"},
        {L"PascalPreferences", L"ReadMethodPrefix", L"", L"Empty identifier prefix not allowed"},
        {L"PascalPreferences", L"ReadMethodPrefix", L"set",
         L"Property Access member prefixes must have unique values (set)"},
        {L"PascalPreferences", L"PropWriteParam", L"begin", L"\"begin\" is not a valid Property write parameter"},
        {L"ResourceStringWizard", L"IdentPrefix", L"1", L"1 is not a valid identifier prefix"},
        {L"StringScanFilterOptions", L"UnlocalizedComment", L"x", L"Invalid unlocalized comment tag"},
    };
    for (auto& [page, option, text, refusal] : cases) {
        Form.LoadOptions();
        Form.ShowPage(L"About");
        auto& edit = PageOf(page).Of<TTextControl>(option);
        edit.Type(text);
        Guard([this] { Form.Accept(); });
        EXPECT_EQ(User.Errors.back(), refusal);
        EXPECT_EQ(Form.Page(), &PageOf(page));
        const bool isThere = edit.IsFocused() || *text == L's';   // the second one of two that are equal is told
        EXPECT_TRUE(isThere) << Utf8(option);
    }
}

TEST_F(OptionsTest, PascalPreferencesHaveTheWordsInWhichTheyAreKept) {
    SetPascalAtHand(Delphi());
    TTreeOptionsForm form{[] { return TLines(); }};
    SetPascalAtHand(Chrome());
    for (auto& page : form.OptionPages)
        if (SameText(page->About.Name, L"PascalPreferences")) {
            EXPECT_EQ(page->Of<TComboBox>(L"StateFieldVisibility").Items->at(2), L"assembly");
        }
}

TEST_F(OptionsTest, AFontSizeThatIsNoneKeepsNothingFromBeingApplied) {
    MainOptions().FontSize = 0;
    Form.LoadOptions();
    Form.Accept();
    Form.ApplyAll();
    EXPECT_EQ(MainOptions().FontSize, 10);
}

TEST_F(OptionsTest, WhatIsLostIsToldOnceAndCostsNothingElse) {
    struct TBadPage : TOptionsForm {
        explicit TBadPage(TPageControl& owner) : TOptionsForm(owner, {L"Bad", L"Bad"}) {}
        void ApplyChanges() override { throw EError(L"disk full"); }
    };
    Form.OptionPages.insert(Form.OptionPages.begin(), std::make_unique<TBadPage>(Form.Pages));
    Lost = {L"Tips: no access"};
    const bool scrolls = MainOptions().ScrollToDoc;
    PageOf(L"General").Of<TCheckBox>(L"ScrollToDoc").Click();
    Form.ApplyAll();
    EXPECT_EQ(MainOptions().ScrollToDoc, !scrolls);
    MainOptions().ScrollToDoc = scrolls;
    ASSERT_EQ(User.Errors.size(), 1u);
    EXPECT_EQ(User.Errors[0], L"Some settings could not be kept.\r\n\r\nBad: disk full\r\nTips: no access");
}

TEST_F(OptionsTest, TheFrontFileIsReadAsSoonAsItsExtensionIsKnown) {
    TOwnFolders folders;
    TTopModuleTracker tracker;
    MakeFolders(folders.Root);
    const auto file = folders.Root / "Front.foo";
    SaveBytes(file, "unit Front;");
    tracker.SetTopModule(file.wstring());
    tracker.Attach();
    EXPECT_EQ(FrontModule().GetFileName(), L"");
    PageOf(L"PascalLanguage").Of<TTextControl>(L"FileExtensions").Type(L"pas;foo");
    Form.ApplyAll();
    EXPECT_EQ(FrontModule().GetFileName(), file.wstring());
    for (auto* control : PageOf(L"ExcludedModules").All())
        if (auto* excluded = dynamic_cast<TMemo*>(control))
            for (auto* names : {L"front", L""}) {
                excluded->Type(names);
                Form.ApplyAll();
                EXPECT_EQ(FrontModule().GetFileName().empty(), *names != 0);
            }
}

TEST_F(OptionsTest, NumbersEndTheirSentences) {
    Form.ShowPage(L"LiveMetrics");
    Form.Bounds = {0, 0, Form.Need().Width, Form.Need().Height};
    auto& page = PageOf(L"LiveMetrics");
    auto& sentence = *page.Of(L"DisabledMetrics.mtLongLines").Bounds;
    auto& number = *page.Of(L"LongLine").Bounds;
    EXPECT_GE(number.Left, sentence.Left + sentence.Width);
    EXPECT_LT(number.Top, sentence.Top + sentence.Height);
}

TEST_F(OptionsTest, ButtonsAreSeenOnALowScreen) {
    struct TLowScreen : TDesktop {
        TLowScreen() { Desktop = this; }
        ~TLowScreen() override { Desktop = Former; }
        std::vector<TRect> WorkAreas() const override { return {{0, 0, 1024, 560}}; }
        TDesktop* const Former = Desktop;
    };
    EXPECT_GT(Form.Need().Height, 560);
    const TLowScreen screen;
    EXPECT_LE(TTreeOptionsForm([] { return TLines(); }).Need().Height, 560);
}

TEST_F(OptionsTest, PagesAreFoundByName) {
    Form.ShowPage(L" c# LANGUAGE\t");
    EXPECT_EQ(Form.Page(), &PageOf(L"C#Language"));
    Form.ShowPage(L"no such page");
    EXPECT_EQ(Form.Page(), &PageOf(L"C#Language"));
    const auto first = Form.Tree.Root.Nodes.begin();
    EXPECT_EQ(first->Text, L"General");
    EXPECT_EQ(first->Nodes.front().Text, L"Display");
}

TEST_F(OptionsTest, OnlyTheUsersOwnSnippetsChangeTheirNames) {
    auto& type = *CodeSnippets(lanPascal).FindSnippetType(GetterSnippets);
    TLWCodeSnippetTypeForm form(type);
    EditorFactory().RegisterEditor(ekCodeSnippet, [](TEditable& object) {
        TLWCodeSnippetForm snippet(static_cast<TCodeSnippet&>(object));
        snippet.Macros.DropDown[0].Action->Execute();
        EXPECT_TRUE(snippet.Code.IsFocused());   // the user types on
        static_cast<TCodeSnippet&>(object).Name = L"Mine";
        return true;
    });
    for (const bool isOwn : {false, true}) {
        form.Frame.Tree.Pick(isOwn ? 2 : 1);
        form.UpdateAll();
        EXPECT_EQ(form.Frame.Rename.Enabled, isOwn);
        EXPECT_EQ(form.Frame.Delete.Enabled, isOwn);
        form.Frame.Duplicate.Execute();
    }
    EditorFactory().UnregisterEditor(ekCodeSnippet);
}

TEST_F(OptionsTest, SnippetsAreShownInLines) {
    auto& type = *CodeSnippets(lanCSharp).FindSnippetType(SetterSnippets);
    EXPECT_EQ(*TLWCodeSnippetForm(*type.FindSnippet(L"Ext. Write Code")).Code.Text,
              L"if (<!FieldName!> != value) {\r\n\t<!FieldName!> = value;\r\n}");
}

TEST_F(OptionsTest, KeysThatTypeAreNoShortcuts) {
    TTopModuleTracker tracker;
    TCurrentEntityTracker entities;
    const TLWExplorerForm explorer;   // else there is nothing to edit
    Form.LoadOptions();
    auto& page = PageOf(L"ExplorerShortcuts");
    TLWKeyBindingsFrame* frame = nullptr;
    for (auto* control : page.All())
        if (auto* found = dynamic_cast<TLWKeyBindingsFrame*>(control)) frame = found;
    ASSERT_TRUE(frame);
    auto keyOf = [&](int row) { return frame->List.Rows->at(size_t(row))[1]; };
    const auto before = keyOf(0);
    for (TKey key : {TKey('A'), TKey('1'), kShift | 'A', TKey(kSpace), TKey(kTab)})
        EXPECT_FALSE(frame->List.Key(key)) << key;
    EXPECT_EQ(keyOf(0), before);

    EXPECT_TRUE(frame->List.Key(kCtrl | kF7));
    EXPECT_EQ(keyOf(0), L"Ctrl+F7");
    EXPECT_FALSE(frame->Duplicates.Enabled);
    frame->List.Select(1);
    EXPECT_TRUE(frame->List.Key(kCtrl | kF7));
    EXPECT_TRUE(frame->Duplicates.Enabled);
    EXPECT_TRUE(frame->List.Key(kDelete));   // some commands have it from the start
    EXPECT_EQ(keyOf(1), L"Del");
}
