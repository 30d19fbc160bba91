#include "commands/ToolServices.h"
#include "indexer/occurrences/FindIdentifierForm.h"
#include "indexer/occurrences/IdentifierSearcher.h"
#include "session/SearchOptions.h"
#include "session/TopModuleTracker.h"
#include "support/TestEditor.h"
#include "support/User.h"
#include <gtest/gtest.h>

// "¦" is the caret, "«…»" the selection.
class IdentifierSearch : public testing::Test {
protected:
    ~IdentifierSearch() {
        IdentifierSearchOptions().CaseSensitive = false;
        IdentifierSearchOptions().PlainText = true;
    }
    struct : TSounds {
        int Heard = 0;
        void Signal() override { Heard++; }
    } Sounds;
    TIdentifierSearcher Searcher;
    TTestEditor Editor;

    std::string Step(TSearchDirection direction, TSourceLanguageKind language = lanPascal) {
        Sounds.Heard = 0;
        try {
            Searcher.Search(Editor, language, direction, false);
        } catch (const EZERavuvException& e) {
            return Utf8(e.Message());
        }
        return Utf8(Editor.MarkedText()) + (Sounds.Heard ? " !" : "");
    }
};

TEST_F(IdentifierSearch, GoesRoundTheEndsInTwoSteps) {
    Editor.UserSets(L"foo\nx F¦oo foo\nFood {foo}");
    EXPECT_EQ(Step(sdNext), "foo\nx Foo «foo»\nFood {foo}");
    EXPECT_EQ(Step(sdNext), "foo\nx Foo foo\nFood {«foo»}");
    EXPECT_EQ(Step(sdNext), "foo\nx Foo foo\nFood {«foo»} !");
    EXPECT_EQ(Step(sdNext), "«foo»\nx Foo foo\nFood {foo}");
    EXPECT_EQ(Step(sdPrevious), "«foo»\nx Foo foo\nFood {foo} !");
    EXPECT_EQ(Step(sdPrevious), "foo\nx Foo foo\nFood {«foo»}");
    EXPECT_EQ(Editor.Bookmarks.size(), 1u);
}

TEST_F(IdentifierSearch, TakesTheIdentifierThatTheCaretTouches) {
    Editor.UserSets(L"Foo  ¦ Bar Foo");
    EXPECT_EQ(Step(sdNext), "No identifier found at cursor position.");
    Editor.UserSets(L"Foo¦ Bar Foo");
    EXPECT_EQ(Step(sdNext), "Foo Bar «Foo»");
    Editor.UserSets(L"Foo  ¦ Bar Foo");   // the one before is searched again from here
    EXPECT_EQ(Step(sdPrevious), "«Foo»   Bar Foo");
    Editor.UserSets(L"Foo, Größ¦e1, größe1");
    EXPECT_EQ(Step(sdNext), "Foo, Größe1, «größe1»");
}

TEST_F(IdentifierSearch, SkipsCommentsWhenAsked) {
    IdentifierSearchOptions().PlainText = false;
    IdentifierSearchOptions().CaseSensitive = true;
    Editor.UserSets(L"a¦ {a} A\n&a");
    EXPECT_EQ(Step(sdNext), "a {a} A\n&«a»");
    Editor.UserSets(L"a {¦a} A\na");   // itself no match
    EXPECT_EQ(Step(sdNext), "a {a} A\n«a»");
    Editor.UserSets(L"a\n{¦a}");
    EXPECT_EQ(Step(sdNext), "Error: Parser could not locate identifier \"a\" at cursor position 2:2");
}

TEST_F(IdentifierSearch, TellsWhichMatchThisIs) {
    auto told = [&](TSearchDirection direction) {
        Step(direction);
        auto* window = Searcher.MatchWindow();
        auto lines = SplitLines(window->Reading());
        auto& row = window->Context.Rows->at(size_t(*window->Context.ItemIndex));
        return lines.at(2) + L" | " + JoinStrings(row, L" ") + L" of " + std::to_wstring(window->Context.RowCount());
    };
    Editor.UserSets(L"a¦\n a\na\na\n  a;\na");
    EXPECT_EQ(told(sdNext), L"Match 2 of 6 | 2 2 a of 5");
    EXPECT_EQ(told(sdPrevious), L"Match 1 of 6 | 1 1 a of 5");
    EXPECT_EQ(told(sdPrevious), L"Match First match - no further matches found | 1 1 a of 5");
    EXPECT_EQ(told(sdPrevious), L"Match 6 of 6 | 6 6 a of 5");
    EXPECT_EQ(told(sdPrevious), L"Match 5 of 6 | 5 5 a; of 5");

    struct TFrontEditor : TEditorInterface {
        std::optional<TTextRange> Selected;
        bool SetSelRect(TTextRange range) override {
            Selected = range;
            return true;
        }
    };
    TLines none;
    auto front = std::make_unique<TFrontEditor>();
    auto& editor = *front;
    TTopModuleTracker tracker(
        std::make_unique<TLWQModuleLink>(std::move(front), std::make_unique<TStringsSynchronizer>(none)));
    TUser().Click(Searcher.MatchWindow()->Context, 0);
    EXPECT_EQ(editor.Selected, (TTextRange{{1, 1}, {1, 2}}));
    EXPECT_FALSE(Searcher.MatchWindow()->IsOpen());

    IdentifierSearchOptions().ContextSize = 0;
    Step(sdNext);
    EXPECT_FALSE(Searcher.MatchWindow()->Context.Visible);
    EXPECT_EQ(Searcher.MatchWindow()->Bounds->Height, Searcher.MatchWindow()->Need().Height);
    IdentifierSearchOptions().ContextSize = 2;

    IdentifierSearchOptions().FeedbackStyle = sfsHint;
    Step(sdNext);
    EXPECT_EQ(Searcher.MatchWindow()->Reading(),
              L"Find identifier\r\nSearch a\r\nOccurrence 6 of 6\r\nLast match - no further matches found\r\n");
    IdentifierSearchOptions().FeedbackStyle = sfsContext;

    struct : TCommandDialogs {
        std::wstring Shown;
        void ShowOptions(const std::wstring& page) override { Shown = page; }
    } dialogs;
    Step(sdNext);
    auto& context = Searcher.MatchWindow()->Context;
    context.OnMenu();
    auto isOptions = [](const TItem& item) { return item.Action && item.Action->Text == L"Advanced Options..."; };
    std::ranges::find_if(context.Menu, isOptions)->Action->Execute();
    EXPECT_EQ(dialogs.Shown, L"Searching");
    EXPECT_FALSE(Searcher.MatchWindow()->IsOpen());
}

TEST_F(IdentifierSearch, AsksWhichIdentifier) {
    Editor.UserSets(L"¦unit A; {no} Foo, Bar, foo $FF 1e5 'no'");
    TUser user;
    TLines offered;
    Desktop->User = [&](TForm& shown) {
        auto& form = dynamic_cast<TFindIdentifierForm&>(shown);
        for (int row = 0; row < form.List.RowCount(); row++)
            offered.push_back(form.List.LabelOf(row));
        user.Type(form.Identifier, L"1x");
        user.Key(form, kEnter);
        EXPECT_EQ(user.Errors, TLines{L"Search text \"1x\" is not a valid identifier"});
        user.Type(form.Identifier, L"f");
        EXPECT_EQ(*form.Identifier.Text, L"foo");
        EXPECT_EQ(form.List.RowCount(), 1);
        user.Type(form.Identifier, L"a");
        EXPECT_EQ(form.List.RowCount(), 2);   // A and Bar
        user.Key(form, kDown);
        EXPECT_EQ(*form.Identifier.Text, L"Bar");
        user.Key(form, kEnter);
    };
    EXPECT_EQ(Step(sdNext), "unit A; {no} Foo, «Bar», foo $FF 1e5 'no'");
    EXPECT_EQ(offered, (TLines{L"A", L"Bar", L"Foo", L"unit"}));

    Desktop->User = [](TForm& form) { form.Close(mrCancel); };
    EXPECT_THROW(Searcher.Search(Editor, lanPascal, sdNext, true), EAbort);
    Desktop->User = {};
}
