/*
 * Runs the spell checker on small dictionaries that the fixture writes to a folder of its own. The
 * checker finds them beside the path that ThisModule returns. Most tests load or choose a
 * dictionary first and then compare the words that Wrong collects from FindMistakes. Words that
 * the user adds go to a file that several checkers share, while ignored words stay with one
 * checker.
 */
#include "shared/files/Paths.h"
#include "shared/spelling/SpellCheckers.h"
#include "support/OwnFolders.h"
#include <gtest/gtest.h>
#include <thread>

namespace {
// On Windows, the folder has a name that the user's code page lacks.
struct TForeignFolder : TOwnFolders {
#ifdef _WIN32
    const TPath Folder = Root / L"\x441\x43B\x43E\x432\x430";
#else
    const TPath Folder = Root / "words";
#endif
    // The file itself need not exist, since its folder is what leads the checker to the
    // dictionaries.
    std::wstring ThisModule() override { return (Folder / "LWQVSHost.dll").wstring(); }
};

class Spelling : public testing::Test {
protected:
    Spelling() {
        std::filesystem::create_directories(Folders.Folder);
        SaveBytes(Folders.Folder / "en_US.aff", "SET UTF-8\nTRY esianrtolcdugmphbyfvkwz\n");
        // The first line is the word count that the format asks for. The entry approx. has its
        // dot, and xlist is there for the DualCaps case below.
        SaveBytes(Folders.Folder / "en_US.dic",
                  "16\nlike\nthe\nthis\nthat\nwords\nOrder\nlist\nreader\nX\nM\nL\ndon't\napprox.\n2\nxlist\n");
    }
    void Save(const std::wstring& name, const std::string& rules, const std::string& words) {
        SaveBytes(Folders.Folder / (name + L".aff"), rules);
        SaveBytes(Folders.Folder / (name + L".dic"), words);
    }
    // What is wrong there, repeated words in brackets
    std::wstring Wrong(const std::wstring& text) {
        std::wstring wrong;
        for (auto& mistake : Checker.FindMistakes(text, 0, text.size())) {
            const auto word = text.substr(mistake.Start, mistake.End - mistake.Start);
            wrong += (wrong.empty() ? L"" : L" ") + (mistake.IsRepeated ? L"(" + word + L")" : word);
        }
        return wrong;
    }
    // Folders is declared before Checker, so it is made first and destroyed last and its paths
    // hold for the checker's whole life.
    TForeignFolder Folders;
    TLWQSpellChecker Checker;
};
}

TEST_F(Spelling, FindsWhatIsWrongInProse) {
    ASSERT_TRUE(Checker.Load());
    // Pairs of a text and the words reported in it. Quotes around a word fall off, so thiss' comes
    // back as thiss, but the apostrophe in don't belongs to the word. A repeat counts across a
    // line break and in another case, but not across a comma. A name passes if its parts are
    // words: WordsLikeThis does, WordsLikeTihs is reported whole. Tags, closed code blocks, web
    // and mail addresses and file paths are skipped, while an unclosed code tag hides nothing
    // after it.
    const std::pair<const wchar_t*, const wchar_t*> cases[] = {
        {L"This list, THE LIST and lsit", L"and lsit"},
        {L"don't 'like' thiss' list", L"thiss"},
        {L"like_this approx. approx", L"approx"},
        {L"the the\r\nthe, The", L"(the) (the)"},
        // Names in code
        {L"WordsLikeThis OrderList2 XMLReader OrderList's", L""},
        {L"WordsLikeTihs orderlist Xlm THis", L"WordsLikeTihs orderlist Xlm THis"},
        // What isn't written in words
        {L"<param name=\"xyz\">this</param> &lt;list&gt; 2<lits", L"lits"},
        {L"like <c>int x</c> this <code>\r\nfoo(bar);\r\n</code> foo <code>bar", L"foo bar"},
        {L"http://abc.example me@home.example C:\\Tmp\\xyz abc", L"abc"},
        {L"\x441\x43F\x438\x441\x43E\x43A", L""},
    };
    for (auto& [text, wrong] : cases)
        EXPECT_EQ(Wrong(text), wrong) << Utf8(text);

    const std::wstring text = L"abc like def";
    EXPECT_EQ(Checker.FindMistakes(text, 4, 8).size(), 0);   // only what is seen there
    // The range ends at 10, inside def, yet the mistake covers the whole word from 9 to 12.
    EXPECT_EQ(Checker.FindMistakes(text, 4, 10), (std::vector<TLWQSpellChecker::TMistake>{{9, 12, false}}));
}

TEST_F(Spelling, DoesAsTheUserWants) {
    Checker.Load();
    // The options are set by name, as when they are loaded. For IgnoreQuoted, the > has to start
    // the line, so abe > abf is checked either way. XList is reported because xlist is a word,
    // while XLike is not.
    const struct {
        const wchar_t* Option;
        const wchar_t *Text, *WhenOff, *WhenOn;
    } cases[] = {
        {L"IgnoreUpcase", L"QQ Qq", L"QQ Qq", L"Qq"},
        {L"IgnoreNumbers", L"utf8 utf", L"utf8 utf", L"utf"},
        {L"IgnoreHTML", L"<xyz>", L"xyz", L""},
        {L"IgnoreQuoted", L"> abc\r\n> abd\r\nabe > abf", L"abc abd abe abf", L"abe abf"},
        {L"Abbreviations", L"approx. list", L"approx", L""},
        {L"RepeatedWords", L"this this", L"", L"(this)"},
        {L"DualCaps", L"XList XLike", L"", L"XList"},
        {L"ConcatenatedWords", L"OrderList", L"OrderList", L""},
    };
    for (auto& [option, text, off, on] : cases) {
        // The former value is put back after each case, so that the next one starts from the
        // defaults.
        std::wstring before;
        ASSERT_TRUE(GetPropertyText(Checker.Options, option, before)) << Utf8(option);
        SetPropertyText(Checker.Options, option, L"False");
        EXPECT_EQ(Wrong(text), off) << Utf8(option);
        SetPropertyText(Checker.Options, option, L"True");
        EXPECT_EQ(Wrong(text), on) << Utf8(option);
        SetPropertyText(Checker.Options, option, before);
    }
}

TEST_F(Spelling, LearnsFromTheUser) {
    Checker.Load();
    EXPECT_EQ(Checker.Suggestions(L"lits").at(0), L"list");
    EXPECT_EQ(Checker.Suggestions(L"THis").at(0), L"This");
    // A learned replacement moves ahead of list, which the dictionary alone suggests first.
    Checker.Learn(L"lits", L"like");
    EXPECT_EQ(Checker.Suggestions(L"lits").at(0), L"like");

    Checker.IgnoreAll(L"abc");
    Checker.Add(L"foo");
    // Added words count in other cases and as parts of names too, so FooList passes with foo and
    // List.
    EXPECT_EQ(Wrong(L"abc, foo; Foo, FooList"), L"");

    // Another host has its own checker, and the same files.
    TLWQSpellChecker other;
    // The word goes into the shared file without a loaded dictionary, and Checker lists it below
    // after its own foo.
    other.Add(L"bar");
    Checker.AutoCorrect(L"teh", L"the");
    EXPECT_EQ(Checker.Correction(L"teh"), L"the");
    EXPECT_EQ(Checker.OwnWords(), (TLines{L"foo", L"bar", L"teh=the"}));
    EXPECT_EQ(other.Suggestions(L"lits"), TLines());   // not loaded yet
    other.Load();
    EXPECT_TRUE(other.IsRight(L"foo"));
    // Ignoring abc concerned the first checker alone, and teh is stored with its correction, which
    // does not make it right.
    EXPECT_FALSE(other.IsRight(L"abc"));
    EXPECT_FALSE(other.IsRight(L"teh"));

    // The new list replaces the old one as a whole, so foo is wrong again.
    Checker.SetOwnWords({L"bar"});
    Checker.Load();
    EXPECT_EQ(Wrong(L"foo bar"), L"foo");
}

// Each has letters of its own, written in its own way.
TEST_F(Spelling, ChecksWithAnyDictionaryOfTheUser) {
    // The SET line names the encoding of both files. Rule A strips nothing and adds ie, so the one
    // stored word is also right with that ending.
    Save(L"pl_PL", "SET ISO8859-2\nTRY \xBF\xF3\xB3wi\nSFX A Y 1\nSFX A 0 ie .\n", "2\n\xBF\xF3\xB3w/A\nlist\n");
    Save(L"ru_RU", "SET KOI8-R\nTRY \xD3\xD0\xC9\xCF\xCB\n", "1\n\xD3\xD0\xC9\xD3\xCF\xCB\n");
    SaveBytes(Folders.Folder / "hyph_pl.dic", "no rules beside it");
    // A name is listed if both of its files are there, which leaves out hyph_pl.
    EXPECT_EQ(Checker.Dictionaries(), (TLines{L"en_US", L"pl_PL", L"ru_RU"}));

    ASSERT_TRUE(Checker.Choose(L"pl_PL"));
    EXPECT_EQ(Wrong(L"\x17C\xF3\x142w, \x17B\xD3\x141W \x17C\xF3\x142wie z\xF3\x142w like"), L"z\xF3\x142w like");
    EXPECT_EQ(Checker.Suggestions(L"z\xF3\x142w"), TLines{L"\x17C\xF3\x142w"});
    Checker.Add(L"na\xEFve");   // has a letter that those files lack
    EXPECT_EQ(Wrong(L"na\xEFve no\xEBl"), L"no\xEBl");

    ASSERT_TRUE(Checker.Choose(L"ru_RU"));
    // TStockList is in none of the files, but it has no letters of this dictionary and so is not
    // judged by it.
    EXPECT_EQ(Wrong(L"\x441\x43F\x438\x441\x43E\x43A, \x441\x43F\x438\x43E\x43A, TStockList"),
              L"\x441\x43F\x438\x43E\x43A");
}

TEST_F(Spelling, FallsBackToAmericanEnglish) {
    const std::string aff = "SET UTF-8\n";
    const std::pair<std::string, std::string> damaged[] = {
        {aff, ""},
        {aff, "list\nlike\n"},         // no number
        {aff, "2147483000\nlist\n"},   // a wrong one
        {aff, std::string("1").append(400'001, '\n')},
        {"SET EBCDIC-CP-US\n", "1\nlist\n"},
    };
    // Choose refuses each of these, and the checker goes on with en_US, which knows this and not
    // lsit.
    for (auto& [rules, words] : damaged) {
        Save(L"xx", rules, words);
        EXPECT_FALSE(Checker.Choose(L"xx")) << words.substr(0, 20);
        EXPECT_EQ(Wrong(L"this lsit"), L"lsit");
    }

    // One that takes seconds for a word
    struct TSlowClock : TClock {
        // Each look at the clock takes a second, so any time limit soon runs out.
        std::chrono::milliseconds Now{0};
        std::chrono::milliseconds Ticks() override { return Now += std::chrono::seconds(1); }
    };
    // This dictionary has the misspelt lsit and lacks this, so the answers tell which of the two
    // dictionaries is in use.
    Save(L"xx", aff, "2\nlsit\nlist\n");
    EXPECT_TRUE(Checker.Choose(L"xx"));
    EXPECT_EQ(Wrong(L"this lsit"), L"this");
    {
        // The slow clock counts until the end of the block. Meanwhile the checker gives up and
        // reports nothing, and after the next Load it answers from en_US again.
        TSlowClock clock;
        EXPECT_EQ(Wrong(L"this lsit and this"), L"");
    }
    Checker.Load();
    EXPECT_EQ(Wrong(L"this lsit"), L"lsit");

    std::filesystem::remove(Folders.Folder / "xx.dic");
    TLWQSpellChecker later;
    // With one of its files gone, xx cannot be loaded. Load still succeeds with en_US and leaves
    // the user's choice in the options.
    later.Options.Dictionary = L"xx";
    EXPECT_TRUE(later.Load());
    EXPECT_FALSE(later.IsRight(L"lsit"));
    EXPECT_EQ(later.Options.Dictionary, L"xx");   // for when it is back
}

TEST_F(Spelling, KeepsAFileOfAnotherKind) {
    const TPath file(ProductAppDataDir() + L"custom_sp.adu");
    // The length is given because the bytes contain a zero, which would otherwise end the string
    // after ADU.
    const std::string foreign("ADU\0\1\2", 6);
    SaveBytes(file, foreign);
    Checker.Add(L"foo");
    EXPECT_EQ(Checker.OwnWords(), TLines{L"foo"});
    // The unknown file is kept under a new name with its bytes unchanged, and the added word
    // starts a new one.
    EXPECT_EQ(LoadBytes(file.wstring() + L".bad"), foreign);
}

TEST_F(Spelling, ReadsTheDictionaryWhenItIsNeeded) {
    int changes = 0;
    TSubject<>::TObserver observer(Checker.OnChange, [&] { changes++; });
    // The first check finds no dictionary yet. It reports nothing and has the files read, and
    // OnChange tells when a second check is worthwhile.
    EXPECT_EQ(Wrong(L"abc"), L"");
    while (!changes) {
        std::this_thread::yield();
        // Runs what waits for the main thread, so that the news of the finished reading can arrive
        // during this loop.
        MainThread().Run();
    }
    EXPECT_EQ(Wrong(L"abc"), L"abc");

    std::filesystem::remove(Folders.Folder / "en_US.aff");
    TLWQSpellChecker without;
    EXPECT_FALSE(without.Load());
    // Without any dictionary, words count as right, so that a text is not marked from end to end.
    EXPECT_TRUE(without.IsRight(L"abc"));
}
