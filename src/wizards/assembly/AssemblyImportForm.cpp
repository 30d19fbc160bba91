/*
 * Lets the user choose an assembly, a target source file and the import options. The constructor
 * copies the caller's options into the controls, the two browse buttons change the controls, and
 * Accept copies them back. The path fields are read-only, so a new path comes from a file dialog,
 * and each chosen file also adjusts a combo box: the assembly sets the framework, the source file
 * sets the language.
 */
#include "wizards/assembly/AssemblyImportForm.h"
#include "shared/files/FileUtil.h"
#include "ui/FileDialogs.h"

TAssemblyImportForm::TAssemblyImportForm(TAssemblyImportOptions& options, TDotNetFrameworkVersions frameworks)
    : TDialog(L"Extract Class definitions from Assembly"), Options(options), Frameworks(std::move(frameworks)) {
    Name = L"TAssemblyImportForm";
    AssemblyEdit.Chars = SourceEdit.Chars = 50;
    AssemblyEdit.ReadOnly = SourceEdit.ReadOnly = true;
    AssemblyEdit.Text = options.AssemblyName;
    SourceEdit.Text = options.SourceFile;
    // The comparison serves as the index: version 2 gives item 1, anything else item 0. Accept
    // reverses this by adding 1.
    FrameworkCombo.ItemIndex = options.FrameworkVersion == 2;
    LanguageCombo.ItemIndex = options.Language == lanCSharp;
    PublicClassesBox.Checked = options.PublicClassesOnly;
    AssemblyButton.OnClick = [this] { ChooseAssembly(); };
    SourceButton.OnClick = [this] { ChooseSource(); };
    OptionsGroup.Layout = Column(FrameworkCombo, LanguageCombo, PublicClassesBox);
    Layout = Column(Row(AssemblyEdit, AssemblyButton), Row(SourceEdit, SourceButton), OptionsGroup);
}

void TAssemblyImportForm::ChooseAssembly() {
    auto folder = ExtractFilePath(AssemblyEdit.Text);
    // Item 0 stands for major version 1, hence the + 1. The folder stays empty if no such
    // framework is installed.
    if (!FolderExists(folder)) folder = Frameworks.GetFolder(FrameworkCombo.ItemIndex + 1);
    const auto file = FileDialogs().Open(
        {.Title = L"Assembly File to Import",
         .FileName = AssemblyEdit.Text,
         .Filter = {L"Assemblies (*.dll;*.exe)", L"*.dll;*.exe", L"All Files (*.*)", L"*.*"},
         .Folder = folder});
    if (!file) return;
    AssemblyEdit.Text = *file;
    // A folder that belongs to no installed framework gives 0 and leaves the user's choice alone.
    // Major 1 selects item 0, a higher one item 1.
    if (const int major = Frameworks.MajorOfFolder(ExtractFilePath(*file))) FrameworkCombo.ItemIndex = major > 1;
}

void TAssemblyImportForm::ChooseSource() {
    TFileQuestion question{.Title = L"Select Source File Name",
                           .FileName = SourceEdit.Text,
                           .Extension = L"pas",
                           .Filter = {L"Pascal Source Files (*.pas)", L"*.pas", L"C# Source Files (*.cs)", L"*.cs",
                                      L"All Files (*.*)", L"*.*"},
                           .Folder = ExtractFilePath(SourceEdit.Text)};
    if (LanguageCombo.ItemIndex == 1) {
        question.Extension = L"cs";
        // Labels and patterns alternate, so one filter takes two elements. Rotating the first four
        // by two puts the C# pair before the Pascal pair and leaves "All Files" last.
        std::rotate(question.Filter.begin(), question.Filter.begin() + 2, question.Filter.begin() + 4);
    }
    const auto file = FileDialogs().Save(question);
    if (!file) return;
    SourceEdit.Text = *file;
    // Any extension other than .cs selects Pascal, even if C# was chosen before.
    LanguageCombo.ItemIndex = SameText(ExtractFileExt(*file), L".cs");
}

void TAssemblyImportForm::Accept() {
    if (!FileExists(*AssemblyEdit.Text)) AssemblyButton.Refuse(L"No assembly file selected");
    if (SourceEdit.Text->empty()) SourceButton.Refuse(L"No target source file selected");
    Options.AssemblyName = AssemblyEdit.Text;
    Options.SourceFile = SourceEdit.Text;
    Options.FrameworkVersion = FrameworkCombo.ItemIndex + 1;
    Options.Language = LanguageCombo.ItemIndex == 1 ? lanCSharp : lanPascal;
    Options.PublicClassesOnly = PublicClassesBox.Checked;
}

// The default argument looks up the installed frameworks anew for each dialog.
bool EditAssemblyImport(TAssemblyImportOptions& options) { return TAssemblyImportForm(options).ShowModal() == mrOk; }
