#include "support/OwnFolders.h"
#include "support/User.h"
#include "ui/FileDialogs.h"
#include "wizards/assembly/AssemblyImportForm.h"
#include <gtest/gtest.h>

class AssemblyImport : public testing::Test {
protected:
    AssemblyImport() {
        for (auto folder : {"v1.0.3705", "v1.1.4322", "v2.0.50727", "v2.0", "V2.0.1", "other"})
            MakeFolders(Folders.Root / folder);
        SaveBytes(Assembly, "");
    }
    std::wstring Root() const { return Folders.Root.wstring() + L"/"; }

    TOwnFolders Folders;
    const TPath Assembly = Folders.Root / "v2.0.50727" / "System.dll";
    struct TImporter : TPrograms {
        std::optional<int> Result = 0;
        std::wstring Program, Parameters;
        std::optional<int> RunAndWait(const TPath& program, const std::wstring& parameters,
                                      std::chrono::milliseconds) override {
            Program = program.filename().wstring();
            Parameters = parameters;
            return Result;
        }
    } Importer;
    struct TStoppedClock : TClock {
        std::chrono::milliseconds Now{}, Step{};
        std::chrono::milliseconds Ticks() override { return Now += Step; }
    } Clock;
};

TEST_F(AssemblyImport, AsksForBothFiles) {
    struct : TFileDialogs {
        std::wstring File;
        TFileQuestion Asked;
        std::optional<std::wstring> Open(const TFileQuestion& question) override {
            Asked = question;
            return File;
        }
        std::optional<std::wstring> Save(const TFileQuestion& question) override { return Open(question); }
    } files;
    TUser user;
    TAssemblyImportOptions options;
    TAssemblyImportForm form(options, TDotNetFrameworkVersions(Root()));
    EXPECT_EQ(user.Uses(form,
                        [&] {
                            user.Click(form.Ok);
                            EXPECT_EQ(user.Errors.back(), L"No assembly file selected");
                            files.File = Root() + L"v2.0.50727\\System.dll";
                            user.Click(form.AssemblyButton);
                            EXPECT_EQ(files.Asked.Folder, Root() + L"v1.1.4322\\");
                            EXPECT_EQ(form.FrameworkCombo.ItemIndex, 1);
                            user.Click(form.Ok);
                            EXPECT_EQ(user.Errors.back(), L"No target source file selected");
                            files.File = L"C:\\Import.cs";
                            user.Click(form.SourceButton);
                            EXPECT_EQ(form.LanguageCombo.ItemIndex, 1);
                            user.Click(form.Ok);
                        }),
              mrOk);
    EXPECT_EQ(options.FrameworkVersion, 2);
    EXPECT_EQ(options.Language, lanCSharp);
}

TEST_F(AssemblyImport, TellsHowTheImporterEnded) {
    TAssemblyImportOptions options{L"C:\\A b.dll", L"C:\\A.pas", 2};
    auto error = [&] {
        try {
            RunAssemblyImporter(options);
            return std::wstring();
        } catch (const EError& error) {
            return error.Message().substr(0, error.Message().find_first_of(L":\r("));
        }
    };
    EXPECT_EQ(error(), L"Unable to locate .NET Assembly importer");
    SaveBytes(Folders.Root / "LWAssemblyImporter2.exe", "");
    EXPECT_EQ(error(), L"");
    EXPECT_EQ(Importer.Program, L"LWAssemblyImporter2.exe");
    EXPECT_EQ(Importer.Parameters, L"\"C:\\A b.dll\" \"C:\\A.pas\"  -publicclasses -pascal");

    Importer.Result = 3;
    EXPECT_EQ(error(), L"Importer utility process returned error exit code ");
    Importer.Result = {};
    EXPECT_EQ(error(), L"Error running importer utility");
    Clock.Step = std::chrono::minutes(1);
    EXPECT_EQ(error(), L"Error waiting for importer utility to terminate");
    options.FrameworkVersion = 3;
    EXPECT_EQ(error(), L".NET Assembly importer");
}
