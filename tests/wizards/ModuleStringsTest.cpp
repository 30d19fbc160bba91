/*
 * Runs the wizard that turns the literals of a whole Pascal module into constants, with a scripted
 * user at its dialog. Convert opens a text, in which ¦ is the cursor, and sets Desktop->User,
 * which notes the listed rows in Seen, lets OnDialog act and then clicks Ok. Converted adds the
 * check that one undo brings the text back. The options behind ResStrOptions() are shared with the
 * wizard, so they have to be set before the conversion starts.
 */
#include "refactoring/pascal/OrvelEditor.h"
#include "support/ParsedModule.h"
#include "support/User.h"
#include "wizards/strings/IdentEditForm.h"
#include "wizards/strings/ModuleResStrWizard.h"
#include <gtest/gtest.h>

// A user who looks at all literals of a module.
class ModuleStrings : public testing::Test {
protected:
    // ResStrOptions() outlives a test, so changed values are put back here. A MinStringLength of 5
    // left behind would drop 'Open' and 'open' from the lists that other tests in the same run
    // expect.
    ~ModuleStrings() override {
        auto& options = ResStrOptions();
        options.DefaultStringScope = risModuleImplementation;
        options.MarkSection = true;
        options.ScanFilter.MinStringLength = 2;
    }

    void Convert(const std::wstring& text) {
        M.Open(text);
        Desktop->User = [this](TForm& form) {
            auto& dialog = dynamic_cast<TLWIdentEditForm&>(form);
            Seen.clear();
            // Column 0 is the proposed name and column 2 the line in the module, counted from 1:
            // "SSOpen 13" is the literal 'SOpen' in the thirteenth line of Module.
            for (auto& row : *dialog.List.Rows)
                Seen += row[0] + L" " + row[2] + L"\n";
            if (OnDialog) OnDialog(dialog);
            // OnDialog may have closed the dialog itself, and then no second click is due. An Ok
            // that was refused leaves ModalResult at zero, and mrCancel then ends the dialog so
            // that Execute can return.
            if (!dialog.ModalResult) User.Click(dialog.Ok);
            if (!dialog.ModalResult) dialog.ModalResult = mrCancel;
        };
        TModuleResStrWizard(M.Editor).Execute();
    }
    std::wstring Converted(const std::wstring& text) {
        Convert(text);
        auto result = M.Host.Text();
        if (M.Host.CanUndo()) {
            M.Host.UndoLast();
            EXPECT_EQ(M.Host.MarkedText(), text);
        }
        return result;
    }

    struct : TUser {
        void ShowMessage(const std::wstring& text) override { Message = text; }
        std::wstring Message;
    } User;
    std::wstring Seen;
    std::function<void(TLWIdentEditForm&)> OnDialog;
    TParsedModule<TOrvelEditor> M{lanPascal, L""};
};

static const wchar_t Module[] = L"¦unit U;\r\n"
                                L"interface\r\n"
                                L"type\r\n"
                                L"  [Name('Interface part')]\r\n"
                                L"  TA = class end;\r\n"
                                L"implementation\r\n"
                                L"const\r\n"
                                L"  C = 'Constant';\r\n"
                                L"procedure P;\r\n"
                                L"begin\r\n"
                                L"  if S ='Open'then A('open', 'Open');\r\n"
                                L"  Assert(S <> 'Not wanted');\r\n"
                                L"  B('x', 'SOpen', SOpen_2);\r\n"
                                L"end;\r\n"
                                L"end.\r\n";

TEST_F(ModuleStrings, BecomeConstants) {
    const auto text = Converted(Module);
    // 'Open' and 'open' differ as values but not as Pascal names, so the second gets _1. Three
    // rows stand for four strings, as 'Open' occurs twice and shares its constant. 'Interface
    // part' is missing because a constant of the implementation would come after its use.
    EXPECT_EQ(Seen, L"SOpen 11\nSOpen_1 11\nSSOpen 13\n");
    EXPECT_EQ(User.Message, L"4 strings were converted\r\n0 lines were marked (custom or not localized)");
    // The new constants join the section that is there, ahead of C. Where a name would run into
    // the next word a blank is added, so 'Open'then becomes SOpen then.
    EXPECT_EQ(text, L"unit U;\r\n"
                    L"interface\r\n"
                    L"type\r\n"
                    L"  [Name('Interface part')]\r\n"
                    L"  TA = class end;\r\n"
                    L"implementation\r\n"
                    L"const\r\n"
                    L"\r\n"
                    L"// START resource string wizard section\r\n"
                    L"  SOpen = 'Open';\r\n"
                    L"  SOpen_1 = 'open';\r\n"
                    L"  SSOpen = 'SOpen';\r\n"
                    L"\r\n"
                    L"// END resource string wizard section\r\n"
                    L"\r\n"
                    L"  C = 'Constant';\r\n"
                    L"procedure P;\r\n"
                    L"begin\r\n"
                    L"  if S =SOpen then A(SOpen_1, SOpen);\r\n"
                    L"  Assert(S <> 'Not wanted');\r\n"
                    L"  B('x', SSOpen, SOpen_2);\r\n"
                    L"end;\r\n"
                    L"end.\r\n");

    ResStrOptions().DefaultStringScope = risModuleInterface;
    ResStrOptions().MarkSection = false;
    const auto inInterface = Converted(Module);
    EXPECT_NE(inInterface.find(L"interface\r\n\r\nconst\r\n  SInterfacePart = 'Interface part';\r\n"),
              inInterface.npos);
    EXPECT_NE(inInterface.find(L"[Name(SInterfacePart)]"), inInterface.npos);
    EXPECT_THROW(Converted(L"¦program P;\r\nbegin\r\n  A('Text');\r\nend.\r\n"), EZERavuvException);
}

TEST_F(ModuleStrings, AreWhatTheUserMakesOfThem) {
    // Deleting row 1 moves SSOpen up, so the second click on row 1 hits another literal than the
    // first. U and M mark the line of a literal with a comment and leave the string as it is.
    OnDialog = [this](auto& dialog) {
        User.Click(dialog.List, 0);
        User.Key(dialog, 'U');
        User.Click(dialog.List, 1);
        User.Key(dialog, kDelete);
        EXPECT_EQ(dialog.List.RowCount(), 2);
        User.Click(dialog.List, 1);
        User.Key(dialog, 'M');
    };
    const auto text = Converted(Module);
    EXPECT_NE(text.find(L"A('open', 'Open'); // do not localize\r\n"), text.npos) << Utf8(text);
    EXPECT_NE(text.find(L"B('x', 'SOpen', SOpen_2); // TODO : check string\r\n"), text.npos) << Utf8(text);
    EXPECT_EQ(User.Message, L"0 strings were converted\r\n2 lines were marked (custom or not localized)");

    OnDialog = [this](auto& dialog) {
        auto rename = [&](const wchar_t* name) {
            User.Click(dialog.List, 1);
            dialog.List.OnRename(name);
            User.Click(dialog.Ok);
        };
        EXPECT_THROW(dialog.List.OnRename(L"1"), EZERavuvException);
        // "sopen" clashes with SOpen of row 0 and "ta" with the type TA, both regardless of case.
        // The refused Ok leaves the dialog open for the next name.
        for (auto taken : {L"sopen", L"ta"}) {
            rename(taken);
            EXPECT_EQ(User.Errors.back(), std::wstring(L"Duplicate Identifier \"") + taken + L"\"");
        }
        rename(L"SmallOpen");
    };
    EXPECT_NE(Converted(Module).find(L"A(SmallOpen, SOpen)"), std::wstring::npos);
}

TEST_F(ModuleStrings, AreReadAgainWithOtherOptions) {
    struct : TStringOptionsPage {
        bool Exists() override { return true; }
        void Show(const std::wstring& page) override {
            EXPECT_EQ(page, L"StringScanFilterOptions");
            ResStrOptions().ScanFilter.MinStringLength = 5;
        }
    } page;
    int times = 0;
    // The first showing raises the minimum to 5, and the dialog comes back with a list read anew.
    // 'Open' and 'open' have 4 letters, while 'SOpen' has just enough.
    OnDialog = [&](auto& dialog) {
        if (!times++) User.Click(dialog.OptionsButton);
    };
    struct : TPrompts {
        TAnswer Ask(const TQuestion&) override { return TAnswer::Ok; }
    } agrees;
    Converted(Module);
    EXPECT_EQ(times, 2);
    EXPECT_EQ(Seen, L"SSOpen 13\n");
}

TEST_F(ModuleStrings, GoWhereTheDialogSays) {
    struct : TStringOptionsPage {
        bool Exists() override { return true; }
        void Show(const std::wstring&) override { ResStrOptions().DefaultStringScope = Chosen; }
        TIdentifierScope Chosen = risModuleInterface;
    } page;
    ResStrOptions().MarkSection = false;
    // A new scope alone does not bring the dialog back, or this click, made at every showing,
    // would go on without end.
    OnDialog = [&](auto& dialog) { User.Click(dialog.OptionsButton); };
    const auto text = Converted(Module);
    EXPECT_NE(text.find(L"interface\r\n\r\nconst\r\n  SOpen = 'Open';\r\n"), text.npos) << Utf8(text);

    page.Chosen = risModuleImplementation;   // where the strings of the interface part can't stand
    int times = 0;
    // This run starts with the interface scope left by the first one, so 'Interface part' is row
    // 0. Without it the others can go to the implementation.
    OnDialog = [&](auto& dialog) {
        if (!times++) return User.Click(dialog.OptionsButton);
        User.Click(dialog.List, 0);
        User.Key(dialog, kDelete);
    };
    const auto other = Converted(Module);
    EXPECT_EQ(User.Errors.size(), 1u);
    EXPECT_NE(other.find(L"[Name('Interface part')]"), other.npos);
    EXPECT_NE(other.find(L"implementation\r\nconst\r\n  SOpen = 'Open';\r\n"), other.npos) << Utf8(other);
}

TEST_F(ModuleStrings, StayInTheListUntilTheyCanBeWritten) {
    const auto file = std::filesystem::temp_directory_path() / "LwqTexts.pas";
    const std::string source = "unit LwqTexts;\ninterface\nimplementation\nend.\n";
    SaveBytes(file, source);
    ResStrOptions().DefaultStringScope = risFile;
    ResStrOptions().DefaultStringFile = file.wstring();
    ResStrOptions().MarkSection = false;
    int times = 0;
    // The first failure keeps the user's work: SSOpen stays deleted, and the renamed row now sorts
    // behind SOpen_1. Once the module itself has changed, the list is read anew, so the three
    // names are back and their lines are one higher.
    OnDialog = [&](auto& dialog) {
        const std::wstring rows[] = {L"SOpen 11\nSOpen_1 11\nSSOpen 13\n", L"SOpen_1 11\nSTheirs 11\n",
                                     L"SOpen 12\nSOpen_1 12\nSSOpen 14\n"};
        EXPECT_EQ(Seen, rows[times]);
        if (times == 0) {
            User.Click(dialog.List, 2);
            User.Key(dialog, kDelete);
            User.Click(dialog.List, 0);
            dialog.List.OnRename(L"STheirs");
            // The unit gets its STheirs after the rename, so the clash comes up when the constants
            // are to be written.
            SaveBytes(file, "unit LwqTexts;\ninterface\nvar STheirs: string;\nimplementation\nend.\n");
        }
        if (times == 1) M.Host.UserSets(L"// new\r\n" + M.Host.MarkedText());
        times++;
    };
    // Converted would not fit here, as an undo leads back to the text with the added first line
    // and not to Module.
    Convert(Module);
    EXPECT_EQ(times, 3);
    EXPECT_EQ(User.Errors.size(), 2u);
    EXPECT_EQ(LoadBytes(file),
              "unit LwqTexts;\ninterface\n\nconst\n  SOpen = 'Open';\n  SOpen_1 = 'open';\n  SSOpen = 'SOpen';\n"
              "var STheirs: string;\nimplementation\nend.\n");
    std::filesystem::remove(file);
}
