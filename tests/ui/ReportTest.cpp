/*
 * Checks printing by lines, the dialog that asks where a report goes, and a message box with a
 * check box. Printer and file dialogs are replaced by derived classes that note calls or give a
 * prepared answer, so no paper or file dialog is needed. The tests never hand these objects to the
 * code they check, which finds them by itself, so they must be alive before it runs.
 */
#include "support/User.h"
#include "ui/FileDialogs.h"
#include "ui/MessageDialog.h"
#include "ui/report/Printer.h"
#include "ui/report/ReportForms.h"
#include <gtest/gtest.h>

// Notes what is printed; a page holds five lines of ten dots, and keeps one free.
struct TPaper : TPrinter {
    std::wstring Printed;
    bool Busy = false;
    bool IsPrinting() const override { return Busy; }
    void BeginJob(const std::wstring& title) override { Printed += L"<" + title + L">"; }
    void EndJob() override { Printed += L"<end>"; }
    void NewPage() override { Printed += L"<page>"; }
    // Six lines of ten fit into 69, and one is kept free, so five are used. Measure gives each
    // character one dot, which puts a page number of one digit at 99.
    TSize PageSize() const override { return {100, 69}; }
    TSize Measure(const std::wstring& text) const override { return {int(text.size()), 10}; }
    void Text(TPoint at, const std::wstring& text) override {
        Printed += std::to_wstring(at.X) + L"," + std::to_wstring(at.Y) + L":" + text + L" ";
    }
};

TEST(LinePrinter, BeginsEachPageWithItsHeader) {
    TPaper paper;
    {
        // The block matters: the job ends when the printer is destroyed, and "<end>" must be noted
        // before the comparison.
        TLinePrinter printer;
        printer.PrinterTitle = L"job";
        printer.Header = L"H";
        printer.Margin = 2;
        for (auto* line : {L"a", L"b", L"c"})
            printer.WriteLine(line);
    }
    // Page number, header and an empty line leave room for three lines, at 20, 30 and 40. The
    // third fills the page, so the next one is begun at once with its own header.
    EXPECT_EQ(paper.Printed, L"<job>99,0:1 2,0:H 2,10: 2,20:a 2,30:b 2,40:c <page>99,0:2 2,0:H 2,10: <end>");
    paper.Printed.clear();
    { TLinePrinter unused; }
    EXPECT_EQ(paper.Printed, L"");
    paper.Busy = true;
    EXPECT_THROW(TLinePrinter(), EError);
}

struct TChosenFile : TFileDialogs {
    // Without a value it stands for a user who cancels the file dialog.
    std::optional<std::wstring> Answer;
    std::optional<std::wstring> Save(const TFileQuestion&) override { return Answer; }
};

TEST(TextOutDialog, AsksWhereTheReportGoes) {
    TUser user;
    TChosenFile files;
    TTextOutDialog dialog;
    dialog.EnabledDestinations = {tdPrinter, tdFile};
    // The clipboard is not among the enabled destinations, so the form has to choose another one
    // when it is built.
    dialog.Destination = tdClipboard;
    TTextDestinationForm form(dialog);
    EXPECT_EQ(user.Uses(form,
                        [&] {
                            EXPECT_EQ(form.Destination.ItemIndex, tdFile);   // the last one that is possible
                            EXPECT_FALSE(form.Destination.Buttons[tdWindow]->Enabled);
                            user.Select(form.Encoding, 1);
                            user.Click(form.Ok);
                            EXPECT_EQ(form.ModalResult, mrNone);   // no file was chosen
                            files.Answer = L"report.txt";
                            user.Click(form.Ok);
                        }),
              mrOk);
    EXPECT_EQ(dialog.FileName, L"report.txt");
    EXPECT_TRUE(dialog.Utf8Encoding);
    dialog.EnabledDestinations = {};
    EXPECT_THROW(dialog.Execute(), EError);
}

TEST(MessageDialog, HandsBackItsCheckBox) {
    TUser user;
    bool checked = false;
    // The message box creates its form itself, so the test cannot pass it to Uses and acts from
    // the desktop's handler. It finds the check box by its type among all controls.
    Desktop->User = [&](TForm& form) {
        for (auto& fault : Faults(form))
            ADD_FAILURE() << Utf8(fault);
        for (auto* control : form.All())
            if (auto* box = dynamic_cast<TCheckBox*>(control)) user.Click(*box);
        user.Key(form, kEscape);
    };
    // Escape counts as No here, since the box has no Cancel. The tick must reach the variable even
    // though the answer is No.
    EXPECT_EQ(CondMessageDlg(L"Delete the file?", mtConfirmation, {mrYes, mrNo}, checked), mrNo);
    EXPECT_TRUE(checked);
}
