#include "indexer/DelimitedListForm.h"
#include "support/User.h"
#include "ui/FileDialogs.h"
#include <gtest/gtest.h>

TEST(DelimitedList, IsEditedRowByRow) {
    struct : TFileDialogs {
        std::wstring Began;
        std::optional<std::wstring> Folder(const std::wstring&, const std::wstring& now) override {
            Began = now;
            return L"D:\\Chosen";
        }
    } folders;
    TUser user;
    const std::wstring folder = std::filesystem::temp_directory_path().wstring();
    TLWCommaTextForm form(L"Caption", L"&Directories", L"C:\\A; " + folder + L";;none", true);
    user.Uses(form, [&] {
        EXPECT_FALSE(form.Delete.Enabled || form.MoveUp.Enabled || form.Add.Enabled);
        user.Click(form.Browse);
        EXPECT_EQ(folders.Began, folder);
        user.Click(form.Add);
        EXPECT_FALSE(*form.Add.Enabled);   // it is there now
        EXPECT_EQ(form.Focused, &form.Entry);
        user.Key(form, kCtrl | kUp);
        user.Select(form.List, 0);
        EXPECT_EQ(*form.Entry.Text, L"C:\\A");
        user.Type(form.Entry, L"C:\\B");
        user.Click(form.Replace);
        user.Select(form.List, 3);
        user.Click(form.Delete);
        form.Close(mrOk);
    });
    EXPECT_EQ(form.Entries(), L"C:\\B;" + folder + L";D:\\Chosen");
}
