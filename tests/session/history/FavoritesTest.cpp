/*
 * Tests that marks on members survive edits, restarts, long use and a second host. Store keeps the
 * marks by module and writes them to a file, and Day gives the date by which old entries are
 * dropped. A test changes the text or the clock and then reads back through Marked, which lists
 * name and line of the marked items, or through the store itself.
 */
#include "session/favorites/Favorites.h"
#include "engine/editor/EntityCommands.h"
#include "HistoryHost.h"
#include "rtl/text/Format.h"
#include "session/favorites/FavoriteMarks.h"
#include "support/KeptOptions.h"
#include "support/OwnFolders.h"

class Favorites : public HistoryHost {
protected:
    Favorites() {
        Write(L"A.pas", L"unit A;\ninterface\ntype\n  TA = class\n    procedure Run(X: Integer); overload;\n"
                        L"    procedure Run; overload;\n    procedure Stop;\n  end;\nprocedure Loose;\nimplementation\n"
                        L"procedure TA.Run(X: Integer);\nbegin\nend;\nprocedure TA.Run;\nbegin\nend;\n"
                        L"procedure TA.Stop;\nbegin\nend;\nprocedure Loose;\nbegin\nend;\nend.");
        Write(L"B.cs", L"class B\n{\n  int x;\n}\n");
    }
    struct TErrors : TPrompts {
        TLines Shown;
        void ShowError(const std::wstring& text) override { Shown.push_back(text); }
    } Errors;
    struct TDay : TClock {
        TTime Today = std::chrono::sys_days(std::chrono::year(2009) / 12 / 31) + std::chrono::hours(12);
        TTime Now() override { return Today; }
    } Day;

    void Toggle(int line) {
        Buffer->Caret = {line, 15};
        ToggleFavoriteAtCursor(Link.GetModuleEditor());
    }
    // Replaces the first occurrence and then goes to the module again with the new text. The old
    // text must occur, or replace throws.
    void Change(const wchar_t* from, const wchar_t* to) {
        auto text = Host.Modules[L"A.pas"];
        Write(L"A.pas", text.replace(text.find(from), wcslen(from), to));
        Go(L"A.pas");
    }
    std::wstring Marked() {
        std::wstring names;
        ForEntities(Link.GetModuleItem(), [&](auto& item) {
            if (item.IsFavorite) names += item.Name + Format(L" %d ", item.LineNr);
        });
        return names;
    }
    std::wstring File() const { return Wide(LoadBytes(Store.GetFileName())); }

    TKeptOptions Kept{HistoryOptions()};
    TOwnFolders Folders;
    TLWQFavoritesStore Store;
    TFavoriteMarks Marks;
};

TEST_F(Favorites, StayMarkedWhileTheTextChanges) {
    Go(L"A.pas");
    Toggle(5);
    Toggle(20);   // the implementation: its declaration is marked
    EXPECT_EQ(Marked(), L"Run 5 Loose 8 ");
    Change(L"interface", L"interface\n");
    EXPECT_EQ(Marked(), L"Run 6 Loose 9 ");
    Change(L"procedure Run; overload;", L"procedure Start; overload;");
    EXPECT_EQ(Marked(), L"Start 6 Loose 9 ");

    // What an error hides comes back, also when another one was marked meanwhile.
    Change(L"    procedure Start; overload;\n", L"    procedure (\n");
    EXPECT_EQ(Marked(), L"Loose 9 ");
    Toggle(5);
    Change(L"    procedure (\n", L"    procedure Start; overload;\n");
    EXPECT_EQ(Marked(), L"Run 5 Start 6 Loose 9 ");

    Change(L"    procedure Start; overload;\n", L"");   // not the next one in its place
    EXPECT_EQ(Marked(), L"Run 5 Loose 8 ");
    Change(L"    procedure Run(X", L"    procedure Start; overload;\n    procedure Run(X");   // undone, or pasted
    EXPECT_EQ(Marked(), L"Start 5 Run 6 Loose 9 ");
    Change(
        L"    procedure Start; overload;\n    procedure Run(X: Integer); overload;\n",
        L"    procedure Run(X: Integer); overload;\n    procedure Halt;\n");   // nor when there is a new one elsewhere
    EXPECT_EQ(Marked(), L"Run 5 Loose 9 ");
    EraseModuleFavorites();
    EXPECT_EQ(Marked(), L"");
    // A mark in a second module shows that the erasure from A.pas reaches beyond the module in
    // front.
    Go(L"B.cs");
    Toggle(2);
    Go(L"A.pas");
    EraseAllFavorites();
    Go(L"B.cs");
    EXPECT_EQ(Marked(), L"");
}

TEST_F(Favorites, AreThereAgainInTheNextRun) {
    Go(L"A.pas");
    for (int line : {4, 8})
        Toggle(line);
    Store.SaveToFile();
    // Lines are stored counting from 0, and the date is that of Day. Two methods are called Run;
    // the parameters tell which one was marked.
    EXPECT_EQ(File(),
              L"<?xml version=\"1.0\"?>\r\n<!DOCTYPE lwq.favorties>\r\n<favorites>\r\n"
              L"\t<module name=\"A.pas\" date=\"31:12:2009\">\r\n"
              L"\t\t<favorite name=\"Run\" container=\"TA\" signature=\"+I\" params=\"(X)\" line=\"4\" "
              L"type=\"ckMethod\"/>\r\n"
              L"\t\t<favorite name=\"Loose\" signature=\"+\" params=\"( )\" line=\"8\" type=\"ckProcedure\"/>\r\n"
              L"\t</module>\r\n</favorites>\r\n");
    Store.Clear();
    Store.LoadFromFile();
    Link.AttachToFile(L"");
    // The text has moved by a line since it was saved: 4 and 8 are found again at 5 and 9.
    Change(L"interface", L"interface\n");
    EXPECT_EQ(Marked(), L"Run 5 Loose 9 ");

    // 31 days without use are too many: the module is dropped while loading, and saving the empty
    // store removes the file.
    Day.Today += std::chrono::days(31);
    Store.LoadFromFile();
    EXPECT_EQ(Store.Modules().size(), 0u);
    Store.SaveToFile();
    EXPECT_FALSE(FileExists(Store.GetFileName()));
    EXPECT_EQ(Errors.Shown, TLines());
}

TEST_F(Favorites, StayWhileTheirModulesAreUsed) {
    Go(L"A.pas");
    Toggle(4);
    Go(L"B.cs");
    Toggle(2);
    Store.SaveToFile();
    Store.LoadFromFile();   // the host stays open for weeks
    // A.pas is visited daily and stays, though it was marked 31 days ago; B.cs was not looked at
    // in that time and is gone.
    for (int i = 0; i < 31; i++) {
        Day.Today += std::chrono::days(1);
        Go(L"A.pas");
        Go(L"");
    }
    Store.SaveToFile();
    Store.LoadFromFile();
    ASSERT_EQ(Store.Modules().size(), 1u);
    EXPECT_EQ(Store.Modules().begin()->first, L"A.pas");
}

TEST_F(Favorites, StayWhenTheClockWasFarAhead) {
    Day.Today = std::chrono::system_clock::now();   // that of the file, too
    Go(L"A.pas");
    Toggle(4);
    Store.SaveToFile();
    // By this clock the entry of A.pas is ten years old. Neither the load nor the two saves may
    // lose it, as the count of 2 shows once the clock is back.
    Day.Today += std::chrono::years(10);
    Store.LoadFromFile();
    Go(L"B.cs");
    Toggle(2);
    for (int i = 0; i < 2; i++)
        Store.SaveToFile();
    Day.Today -= std::chrono::years(10);
    Store.LoadFromFile();
    EXPECT_EQ(Store.Modules().size(), 2u);
}

TEST_F(Favorites, AreFoundInTheNextRunAlsoWhenTheyWereRenamed) {
    Go(L"B.cs");
    Toggle(2);
    Store.SaveToFile();
    for (auto* text : {L"class B\n{\n  int size;\n}\n", L"\n\nclass B\n{\n  int size;\n}\n"}) {
        Write(L"B.cs", text);
        Go(L"B.cs");
    }
    Store.SaveToFile();
    Store.LoadFromFile();
    Go(L"A.pas");
    Go(L"B.cs");
    EXPECT_EQ(Marked(), L"size 4 ");
}

TEST_F(Favorites, NeverOverwriteWhatTheyCouldNotRead) {
    // Cut off in the middle, so reading fails with one message. The save that follows has to leave
    // the unread bytes under .bad.
    SaveBytes(Store.GetFileName(), "<favorites><module");
    Store.LoadFromFile();
    EXPECT_EQ(Errors.Shown.size(), 1u);
    Store.SaveToFile();
    EXPECT_EQ(LoadBytes(Store.GetFileName() + L".bad"), "<favorites><module");
}

TEST_F(Favorites, StayWhereAnotherHostHasMarkedThem) {
    Go(L"A.pas");
    Toggle(4);
    Store.SaveToFile();
    {
        TLWQFavoritesStore other;
        other.LoadFromFile();
        Go(L"B.cs");
        Toggle(2);
        other.SaveToFile();
    }
    // Saves last without having loaded what the other store wrote; B.cs must still be in the file.
    Store.SaveToFile();
    Store.LoadFromFile();
    EXPECT_EQ(Store.Modules().size(), 2u);
}
