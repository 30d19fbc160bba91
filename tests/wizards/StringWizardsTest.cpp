/*
 * Runs the wizards that replace one literal or expression at the cursor by a new constant, in
 * Pascal modules and in C# classes. Converted opens a marked text, plays the user at the scope
 * dialog, returns the new text and then checks that one undo restores the old one. Error does the
 * same for conversions that must fail and leave the module alone. In the texts ¦ is the cursor and
 * « » enclose a selection. OnDialog stays set for later conversions of a test until it is
 * replaced.
 */
#include "refactoring/csharp/CSharpModuleEditor.h"
#include "refactoring/pascal/OrvelEditor.h"
#include "rtl/text/Format.h"
#include "shared/EditorFactory.h"
#include "support/KeptOptions.h"
#include "support/ParsedModule.h"
#include "support/User.h"
#include "ui/FileDialogs.h"
#include "wizards/strings/ResStrScopeForm.h"
#include "wizards/strings/ResStrWizards.h"
#include <gtest/gtest.h>

class StringWizards : public testing::Test {
protected:
    // The C# test registers an editor that refers to its local variables, while the factory lives
    // on. Without this the factory would keep calling into a test that has ended.
    ~StringWizards() override { EditorFactory().UnregisterEditor(ekField); }

    template <class TWizard = TConvertConstWizard> std::wstring Converted(const std::wstring& text) {
        M.Open(text);
        Desktop->User = [this](TForm& form) {
            auto& dialog = dynamic_cast<TLWResStrScopeForm&>(form);
            // Proposed and Offered are read before OnDialog can change the dialog, so they show
            // what the wizard itself suggests. Offered lists the indexes of the enabled scopes,
            // and "13" means that buttons 0 and 2 are disabled.
            Proposed = dialog.IdentifierEdit.Text;
            Offered.clear();
            for (size_t i = 0; i < 4; i++)
                if (dialog.ScopeGroup.Buttons[i]->Enabled) Offered += std::to_wstring(i);
            if (OnDialog) OnDialog(dialog);
            if (!dialog.ModalResult) User.Click(dialog.Ok);
            if (!dialog.ModalResult) dialog.ModalResult = mrCancel;
        };
        TWizard(M.Editor).Execute();
        auto result = M.Host.Text();
        if (M.Host.CanUndo()) {
            M.Host.UndoLast();
            EXPECT_EQ(M.Host.MarkedText(), text);
        }
        return result;
    }
    // Returns an empty text if nothing is thrown, so a comparison with a message fails then, too.
    // Errors that the dialog shows itself do not arrive here but in User.Errors.
    std::wstring Error(const std::wstring& text) {
        try {
            Converted(text);
        } catch (const EError& error) {
            EXPECT_EQ(M.Host.MarkedText(), text);
            return error.Message();
        }
        return {};
    }
    // Works because the buttons stand in the order of TIdentifierScope, so the value of a scope is
    // the index of its button.
    void In(TIdentifierScope scope) {
        OnDialog = [this, scope](auto& dialog) { User.Click(*dialog.ScopeGroup.Buttons[size_t(scope)]); };
    }

    TUser User;
    std::wstring Proposed, Offered;
    std::function<void(TLWResStrScopeForm&)> OnDialog;
    TParsedModule<TOrvelEditor> M{lanPascal, L""};
};

// The first text goes between implementation and the procedure, where declarations can stand, and
// the second becomes the body of P.
static std::wstring Unit(const wchar_t* before, const wchar_t* body) {
    return Format(
        L"unit U;\r\ninterface\r\nprocedure P;\r\nimplementation\r\n%sprocedure P;\r\nbegin\r\n%send;\r\nend.\r\n",
        before, body);
}

TEST_F(StringWizards, DeclareConstantsWhereTheyCanBeUsed) {
    const wchar_t *call = L"  Show(¦'Hello');\r\n", *done = L"  Show(SHello);\r\n";
    EXPECT_EQ(Converted(Unit(L"", call)), Unit(L"\r\nconst\r\n  SHello = 'Hello';\r\n", done));
    EXPECT_EQ(Offered, L"0123");
    // An existing section takes the constant at its top, so it also precedes constants declared
    // there that could use it.
    EXPECT_EQ(Converted(Unit(L"const\r\n  A = 1;\r\n", call)),
              Unit(L"const\r\n  SHello = 'Hello';\r\n  A = 1;\r\n", done));
    // Behind all of a conditional, and in a section that code shares a line with
    EXPECT_EQ(
        Converted(Unit(L"{$IFDEF X}\r\nuses A;\r\n{$ELSE}\r\nuses B;\r\n{$ENDIF}\r\n", call)),
        Unit(L"{$IFDEF X}\r\nuses A;\r\n{$ELSE}\r\nuses B;\r\n{$ENDIF}\r\n\r\nconst\r\n  SHello = 'Hello';\r\n", done));
    // The conditional splits the uses clause itself, which ends in either branch, so the place is
    // behind {$ENDIF} and not behind the first semicolon.
    EXPECT_EQ(Converted(Unit(L"uses A,\r\n{$IFDEF X}\r\n  B;\r\n{$ELSE}\r\n  C.D, E;\r\n{$ENDIF}\r\n", call)),
              Unit(L"uses A,\r\n{$IFDEF X}\r\n  B;\r\n{$ELSE}\r\n  C.D, E;\r\n{$ENDIF}\r\n\r\n"
                   L"const\r\n  SHello = 'Hello';\r\n",
                   done));
    EXPECT_EQ(Converted(Unit(L"uses A;\r\n\r\n{$R *.dfm}\r\n", call)),
              Unit(L"uses A;\r\n\r\n{$R *.dfm}\r\n\r\nconst\r\n  SHello = 'Hello';\r\n", done));
    // The constant goes directly behind the word const, which pushes A = 1 to a line of its own.
    EXPECT_EQ(Converted(Unit(L"const A = 1;\r\n", call)), Unit(L"const\r\n  SHello = 'Hello';\r\nA = 1;\r\n", done));
    // One in a branch, or below the first use, is no place for it
    EXPECT_EQ(Converted(Unit(L"{$IFDEF X}\r\nconst A = 1;\r\n{$ENDIF}\r\n", call)),
              Unit(L"\r\nconst\r\n  SHello = 'Hello';\r\n{$IFDEF X}\r\nconst A = 1;\r\n{$ENDIF}\r\n", done));
    EXPECT_EQ(Converted(Unit(L"var S: string = 'a¦b';\r\nconst A = 1;\r\n", L"")),
              Unit(L"\r\nconst\r\n  SAb = 'ab';\r\nvar S: string = SAb;\r\nconst A = 1;\r\n", L""));

    // The local section comes between the heading of P and its begin. In holds for the following
    // conversions until the next call replaces it.
    In(risLocal);
    EXPECT_EQ(
        Converted(Unit(L"", call)),
        L"unit U;\r\ninterface\r\nprocedure P;\r\nimplementation\r\nprocedure P;\r\nconst\r\n  SHello = 'Hello';\r\n"
        L"begin\r\n  Show(SHello);\r\nend;\r\nend.\r\n");
    In(risModuleInterface);
    // The other wizard differs in the kind of section: it writes resourcestring instead of const.
    EXPECT_EQ(Converted<TCurTokenResStrWizard>(Unit(L"", call)),
              L"unit U;\r\ninterface\r\n\r\nresourcestring\r\n  SHello = 'Hello';\r\nprocedure P;\r\nimplementation\r\n"
              L"procedure P;\r\nbegin\r\n  Show(SHello);\r\nend;\r\nend.\r\n");
}

TEST_F(StringWizards, TakeExactlyWhatWasMeant) {
    // Returns the lines between begin and end; with the proposed name behind them, so one
    // comparison covers both. The 7 skips the five letters of begin and its line break.
    auto body = [&](const wchar_t* line) {
        auto text = Converted(Unit(L"", line));
        const size_t begin = text.find(L"begin\r\n") + 7;
        return text.substr(begin, text.find(L"end;\r\n") - begin) + Proposed;
    };
    // The blank at the end of the selection is no part of the expression and stays in front of
    // then. With just a cursor, a literal that ends at it is taken first, then the next one to its
    // right in the line: behind 'one' gives SOne, behind the comma STwo.
    EXPECT_EQ(body(L"if A = «Width * 2 »then;\r\n"), L"if A = SWidth2 then;\r\nSWidth2");
    EXPECT_EQ(body(L"A('one'¦, 'two');\r\n"), L"A(SOne, 'two');\r\nSOne");
    EXPECT_EQ(body(L"A('one',¦ 'two');\r\n"), L"A('one', STwo);\r\nSTwo");
    EXPECT_EQ(body(L"¦A(42, P);\r\n"), L"A(S42, P);\r\nS42");
    // SHello is in use in the module, even without a declaration, so the proposal gets a number.
    EXPECT_EQ(body(L"SHello := ¦'Hello';\r\n"), L"SHello := SHello_1;\r\nSHello_1");

    // In turn: a literal that is on the next line, a selection within a literal, one with an
    // unclosed parenthesis, and one that is a statement instead of an expression.
    for (auto line : {L"A(¦);\r\n'x'", L"A('«ab»c');\r\n", L"A(«(b»));\r\n", L"«A(1);»\r\n"})
        EXPECT_EQ(Error(Unit(L"", line)), L"No string or number found at cursor position");
    // The file name in a uses clause has to be a literal, so no constant can replace it.
    EXPECT_EQ(Error(L"program P;\r\nuses A in ¦'A.pas';\r\nbegin\r\nend.\r\n"),
              L"No string or number found at cursor position");
    EXPECT_EQ(
        Converted(L"program P;\r\nuses A in 'A.pas';\r\nbegin\r\n  B(¦'Text');\r\nend.\r\n"),
        L"program P;\r\nuses A in 'A.pas';\r\n\r\nconst\r\n  SText = 'Text';\r\nbegin\r\n  B(SText);\r\nend.\r\n");
    EXPECT_EQ(Offered, L"13");
    EXPECT_EQ(Converted(L"begin\r\n  B(¦'Text');\r\nend.\r\n"),
              L"\r\nconst\r\n  SText = 'Text';\r\nbegin\r\n  B(SText);\r\nend.\r\n");
    // The string belongs to a type in the interface part, so a constant further down would come
    // too late for it.
    Converted(
        L"unit U;\r\ninterface\r\ntype\r\n  I = interface\r\n    ['{¦0}']\r\n  end;\r\nimplementation\r\nend.\r\n");
    EXPECT_EQ(Offered, L"0");
}

TEST_F(StringWizards, BreakLongLiterals) {
    ResStrOptions().WrapWidth = 24;
    // The first piece has 24 characters with its quotes, 'The first part, it''s ', and the break
    // comes behind a blank without tearing the doubled quote apart.
    const auto text = Converted(Unit(L"", L"  A(¦'The first part, it''s long, and more');\r\n"));
    // The options are shared, so the width is put back before the check.
    ResStrOptions().WrapWidth = 256;
    EXPECT_NE(text.find(L" = 'The first part, it''s ' +\r\n      'long, and more';\r\n"), text.npos) << Utf8(text);
}

TEST_F(StringWizards, DeclareInOtherUnits) {
    const auto file = std::filesystem::temp_directory_path() / "LwqStrings.pas";
    // The line endings are mixed on purpose of the comparison below: the bytes around the inserted
    // lines have to stay as they are, including the single \r\n.
    const std::string source =
        "unit LwqStrings;\ninterface\nuses\n  A;\nvar\n  SOther: string;\nimplementation\r\nend.";
    SaveBytes(file, source);
    struct : TFileDialogs {
        std::optional<std::wstring> Open(const TFileQuestion&) override { return File; }
        std::optional<std::wstring> File;
    } chosen;
    // Choosing a file also switches the scope to risFile, while a cancelled choice leaves it
    // alone. A refused Ok keeps the dialog open, and sOther clashes with SOther of the chosen unit
    // although the case differs.
    OnDialog = [&](auto& dialog) {
        User.Click(dialog.BrowseButton);   // and the user cancels
        EXPECT_NE(dialog.ScopeGroup.ItemIndex, risFile);
        chosen.File = file.wstring();
        User.Click(dialog.BrowseButton);
        EXPECT_EQ(dialog.ScopeGroup.ItemIndex, risFile);
        EXPECT_EQ(*dialog.FileCombo.Text, file.wstring());
        User.Type(dialog.FileCombo, L"none.pas");
        User.Click(dialog.Ok);
        EXPECT_EQ(User.Errors.back(), L"File \"none.pas\" not found");
        User.Type(dialog.FileCombo, file.wstring());
        User.Type(dialog.IdentifierEdit, L"sOther");
        User.Click(dialog.Ok);
        EXPECT_EQ(User.Errors.back(), L"Duplicate Identifier \"sOther\"");
        User.Type(dialog.IdentifierEdit, L"SHi");
    };
    EXPECT_EQ(Converted(Unit(L"", L"  A(¦'Hi');\r\n")), Unit(L"\r\nuses LwqStrings;\r\n\r\n", L"  A(SHi);\r\n"));
    // Converted has undone the change in the module by now, but the unit keeps its constant: the
    // undo covers the module alone.
    EXPECT_EQ(LoadBytes(file), "unit LwqStrings;\ninterface\nuses\n  A;\n\nconst\n  SHi = 'Hi';\nvar\n  SOther: "
                               "string;\nimplementation\r\nend.");

    OnDialog = [&](auto& dialog) {
        User.Click(*dialog.ScopeGroup.Buttons[risFile]);
        User.Type(dialog.FileCombo, file.wstring());
    };
    SaveBytes(file, "program LwqStrings;\nbegin\nend.");
    EXPECT_EQ(Error(Unit(L"", L"  A(¦'Hi');\r\n")), L"There is no place for declarations in the interface part.");
    EXPECT_EQ(LoadBytes(file), "program LwqStrings;\nbegin\nend.");

    SaveBytes(file, source);
    bool isWritten = false;
    M.Host.OnCall = [&](const char* call) {   // the module fails after the unit was written
        isWritten |= LoadBytes(file) != source;
        if (call == std::string("InsertLines")) throw EError(L"locked");
    };
    EXPECT_EQ(Error(Unit(L"", L"  A(¦'Hi');\r\n")), L"locked");
    // Without this check the next one would also pass if the unit had not been written at all.
    // Together they show that it was written and then restored.
    EXPECT_TRUE(isWritten);
    EXPECT_EQ(LoadBytes(file), source);
    std::filesystem::remove(file);
}

TEST_F(StringWizards, UseWhatAUnitHasAlready) {
    const auto file = std::filesystem::temp_directory_path() / "LwqTexts.pas";
    const std::string source = "unit LwqTexts;\ninterface\nconst\n  SHi = 'H' +\n    'i';\n  SBye = 'bye';\n"
                               "{$IFDEF X}\n  SOld = 'Old';\n{$ENDIF}\nimplementation\nconst\n  SOwn = 'Own';\nend.\n";
    SaveBytes(file, source);
    OnDialog = [&](auto& dialog) {
        User.Click(*dialog.ScopeGroup.Buttons[risFile]);
        // The detour through none and back names the same unit, and the uses clause must get the
        // plain LwqTexts. The folder is created below, before the path is used.
        User.Type(dialog.FileCombo, (file.parent_path() / "none" / ".." / "LwqTexts.pas").wstring());
    };
    MakeFolders(file.parent_path() / "none");
    // SHi is put together from 'H' and 'i' but has the value 'Hi', so it is used as it stands and
    // the file is not touched.
    EXPECT_EQ(Converted(Unit(L"", L"  A(¦'Hi');\r\n")), Unit(L"\r\nuses LwqTexts;\r\n\r\n", L"  A(SHi);\r\n"));
    EXPECT_EQ(User.Errors, TLines());
    EXPECT_EQ(LoadBytes(file), source);
    for (auto text : {L"Bye", L"Old", L"Own"}) {   // another value; not always there; not for others
        Converted(Unit(L"", Format(L"  A(¦'%s');\r\n", std::wstring(text)).c_str()));
        EXPECT_EQ(User.Errors.back(), std::wstring(L"Duplicate Identifier \"S") + text + L"\"");
    }
    std::filesystem::remove(file);
}

TEST_F(StringWizards, RefuseAModuleThatHasChangedMeanwhile) {
    // The text changes while the dialog is open, after the wizard has found its literal. Writing
    // at the old positions would damage the new text, so the wizard must throw and leave it.
    OnDialog = [&](auto&) { M.Host.UserSets(L"unit Other;\r\n"); };
    EXPECT_THROW(Converted(Unit(L"", L"  A(¦'Hi');\r\n")), EZERavuvException);
    EXPECT_EQ(M.Host.Text(), L"unit Other;\r\n");
}

TEST_F(StringWizards, MakeConstantsOfCSharpClasses) {
    TParsedModule<TCSharpModuleEditor> csharp{lanCSharp, L""};
    TKeptOptions kept(csharp.Editor.Options);
    csharp.Editor.Options.UseTabs = false;
    std::wstring type, name;
    // Stands in for the dialog that edits a field: it notes the type that the wizard has worked
    // out, sets another name if the test has one, and returns true to accept.
    EditorFactory().RegisterEditor(ekField, [&](TEditable& item) {
        type = static_cast<TFieldItem&>(item).GetDataName();
        if (!name.empty()) static_cast<TFieldItem&>(item).Name = name;
        return true;
    });
    auto converted = [&](const wchar_t* text) {
        csharp.Open(text);
        TConvertConstWizard(csharp.Editor).Execute();
        auto result = csharp.Host.Text();
        csharp.Host.UndoLast();
        EXPECT_EQ(csharp.Host.MarkedText(), text);
        return result;
    };
    EXPECT_EQ(converted(L"class A\r\n{\r\n  void B()\r\n  {\r\n    C(¦\"Hello\");\r\n  }\r\n}\r\n"),
              L"class A\r\n{\r\n  public const string SHello = \"Hello\";\r\n  void B()\r\n  {\r\n    C(SHello);\r\n  "
              L"}\r\n}\r\n");
    EXPECT_EQ(converted(L"class A\r\n{\r\n  string b = ¦$\"{c}\" + \"x\";\r\n}\r\n"),   // the first has no fixed value
              L"class A\r\n{\r\n  public const string SX = \"x\";\r\n  string b = $\"{c}\" + SX;\r\n}\r\n");
    // The verbatim string keeps its line break in the constant. The brace that shared a line with
    // the field moves to its own line.
    EXPECT_EQ(converted(L"class A\r\n{\r\n  string b = ¦@\"x\r\n y\" + c; }\r\n"),
              L"class A\r\n{\r\n  public const string SXY = @\"x\r\n y\";\r\n  string b = SXY + c;\r\n}\r\n");
    EXPECT_EQ(converted(L"class A { string b = ¦\"x\"; }\r\n"),
              L"class A {\r\n  public const string SX = \"x\";\r\n  string b = SX;\r\n}\r\n");
    // asm and uses are keywords in Pascal but plain names in C#, so they must not disturb the
    // search for the place.
    EXPECT_EQ(converted(L"class A\r\n{\r\n  int asm, uses;\r\n  string b = ¦\"x\";\r\n}\r\n"),
              L"class A\r\n{\r\n  public const string SX = \"x\";\r\n  int asm, uses;\r\n  string b = SX;\r\n}\r\n");
    // The type follows from the form of the literal: single quotes give char, and the suffixes F
    // and UL give float and ulong.
    for (auto [token, expected] : {std::pair(L"'x'", L"char"), {L"3.5F", L"float"}, {L"100UL", L"ulong"}}) {
        converted(Format(L"class A\r\n{\r\n  object b = ¦%s;\r\n}\r\n", std::wstring(token)).c_str());
        EXPECT_EQ(type, expected);
    }
    // For an expression the operands count, so 2 * 3.5 is a double. Max is declared nowhere in the
    // text, and the type is int then.
    for (auto [value, expected] :
         {std::pair(L"\"a\" +\r\n  \"b\"", L"string"), {L"2 * 3.5", L"double"}, {L"Max", L"int"}}) {
        converted(Format(L"class A\r\n{\r\n  object b = «%s»;\r\n}\r\n", std::wstring(value)).c_str());
        EXPECT_EQ(type, expected);
    }
    // The parameter would hide the constant inside B, so the use there is written as A.size.
    name = L"size";   // which a parameter has, too
    EXPECT_EQ(converted(L"class A\r\n{\r\n  void B(int size)\r\n  {\r\n    C(size + ¦5);\r\n  }\r\n}\r\n"),
              L"class A\r\n{\r\n  public const int size = 5;\r\n  void B(int size)\r\n  {\r\n    C(size + A.size);\r\n"
              L"  }\r\n}\r\n");
}
