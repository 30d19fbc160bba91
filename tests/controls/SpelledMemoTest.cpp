#include "controls/spelling/SpelledMemo.h"
#include "controls/spelling/SpellingForm.h"
#include "support/OwnFolders.h"
#include "support/User.h"
#include <gtest/gtest.h>

class SpelledMemo : public testing::Test {
protected:
    SpelledMemo() {
        std::filesystem::create_directories(Folders.Root);
        SaveBytes(Folders.Root / "en_US.aff", "SET UTF-8\nTRY esianrtolcdugmphbyfvkwz\n");
        SaveBytes(Folders.Root / "en_US.dic", "5\nlist\nof\nthe\norders\nteeth\n");
        Checker.Load();
    }
    void Uses(std::function<void()> script) {
        Form.Layout = Column(Memo, Other);
        User.Uses(Form, [&] {
            script();
            Form.Close(mrCancel);
        });
    }
    std::wstring Underlined() {
        TLines words;
        for (auto [start, end] : Memo.Mistakes(0, int(Memo.Text->size())))
            words.push_back(Memo.Text->substr(size_t(start), size_t(end - start)));
        return JoinStrings(words, L" ");
    }
    // In the menu of the right button, with the caret at this place
    void Choose(int caret, const std::wstring& entry, const std::wstring& inner = {}) {
        Memo.Selection = {caret, caret};
        Memo.OnMenu();
        const TMenu menu = Memo.Menu;
        for (auto& item : menu) {
            if (!item.Action || Plain(item.Action->Text) != entry) continue;
            for (auto& below : item.Menu)
                if (below.Action->Text == inner) return below.Action->Execute();
            return item.Action->Execute();
        }
        ADD_FAILURE() << Utf8(entry);
    }

    TOwnFolders Folders;
    TLWQSpellChecker Checker;
    TDialog Form{L"Form"};
    TSpelledMemo Memo{Form, {}};
    TEdit Other{Form, L"&Other:"};
    TUser User;
};

TEST_F(SpelledMemo, UnderlinesWordsOnceTheyAreWritten) {
    Uses([&] {
        User.Type(Memo, L"lits of ordres");
        EXPECT_EQ(Underlined(), L"lits");
        User.Key(Form, kHome);
        Memo.Selection = {0, 0};
        EXPECT_EQ(Underlined(), L"lits ordres");
        Memo.ReadOnly = true;
        EXPECT_EQ(Underlined(), L"");
    });
}

TEST_F(SpelledMemo, OffersCorrections) {
    Uses([&] {
        Memo.TextMenu = {{L"Copy", [] {}}};
        User.Type(Memo, L"lits of lits, the the ordres teh");
        Choose(5, L"Copy");
        Choose(1, L"Change All", L"list");
        EXPECT_EQ(*Memo.Text, L"list of list, the the ordres teh");
        EXPECT_TRUE(Memo.Modified);
        Choose(19, L"Delete Repeated Word");
        EXPECT_EQ(*Memo.Text, L"list of list, the ordres teh");
        Choose(20, L"orders");
        EXPECT_EQ(*Memo.Text, L"list of list, the orders teh");

        Choose(28, L"Auto-Correct", L"the");
        User.Type(Memo, L"teh abc abd ");
        EXPECT_EQ(*Memo.Text, L"the abc abd ");
        Choose(5, L"Ignore");
        EXPECT_EQ(Underlined(), L"abd");
        Choose(9, L"Add");
        EXPECT_EQ(Underlined(), L"");
        Memo.Text = L"abc abd";
        EXPECT_EQ(Underlined(), L"abc");   // it was ignored in the former text
    });
    EXPECT_EQ(User.Errors, TLines());
}

TEST_F(SpelledMemo, IsCheckedInADialog) {
    Uses([&] {
        Other.Type(L"ordres");
        Memo.Type(L"the list\r\nof of ordres, abc abc lits abd");
        Desktop->User = [&](TForm& shown) {
            auto& form = dynamic_cast<TLWQSpellingForm&>(shown);
            User.Click(form.ChangeAll);
            User.Click(form.Undo);
            EXPECT_EQ(*Other.Text, L"ordres");
            User.Click(form.ChangeAll);
            EXPECT_EQ(*Other.Text, L"orders");
            EXPECT_EQ(*form.Change.Text, L"&Delete");
            User.Click(form.Change);
            EXPECT_EQ(*form.Context.Text, L"of orders, abc abc lits abd");
            User.Click(form.Ignore);
            User.Click(form.Undo);
            User.Click(form.IgnoreAll);
            EXPECT_EQ(*form.ChangeTo.Text, L"list");
            User.Type(form.ChangeTo, L"teeth");
            User.Click(form.Change);
            User.Click(form.Undo);
            User.Click(form.Change);
            User.Click(form.Add);
            EXPECT_EQ(form.ModalResult, mrOk);
            form.Context.Show(L"one\r\nSystem.Collections.Generic.Dictionary.teh", {43, 46, false});
            EXPECT_EQ(*form.Context.Text, L"teh");
        };
        CheckSpelling({&Other, &Memo});
        EXPECT_EQ(*Memo.Text, L"the list\r\nof orders, abc abc teeth abd");
    });
    EXPECT_EQ(Checker.OwnWords(), TLines{L"abd"});
    EXPECT_EQ(User.Errors, TLines());
}
