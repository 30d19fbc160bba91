#include "shared/EditorFactory.h"
#include "rtl/system/Services.h"
#include <gtest/gtest.h>

struct TNote : TEditable {
    std::wstring Text;
    TEditorKind EditorKind() const override { return ekRenameScope; }
    std::vector<TPublished> Published() override { return {}; }
};

TEST(EditorFactory, OpensTheDialogOfTheKind) {
    struct : TPrompts {
        std::wstring Shown;
        void ShowMessage(const std::wstring& text) override { Shown = text; }
    } prompts;
    auto writes = [](const wchar_t* text, bool result) {
        return [=](TEditable& note) {
            static_cast<TNote&>(note).Text = text;
            return result;
        };
    };
    TNote note;
    EXPECT_TRUE(note.Edit());
    EXPECT_EQ(prompts.Shown, L"No editor found for this entity. Default properties will be used.");

    EditorFactory().RegisterEditor(note.EditorKind(), writes(L"first", false));
    EditorFactory().RegisterEditor(note.EditorKind(), writes(L"second", true));
    EXPECT_FALSE(note.Edit());
    EXPECT_EQ(note.Text, L"first");

    EditorFactory().UnregisterEditor(note.EditorKind());
    EditorFactory().RegisterEditor(note.EditorKind(), writes(L"second", true));
    EXPECT_TRUE(note.Edit());
    EXPECT_EQ(note.Text, L"second");
    EditorFactory().UnregisterEditor(note.EditorKind());
}
