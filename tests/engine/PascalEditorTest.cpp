#include "PascalFixture.h"

class PascalEditor : public TPascalFixture {};

TEST_F(PascalEditor, AnswersForPascalOnly) {
    TModuleEditor other(nullptr, nullptr, lanCSharp);
    EXPECT_EQ(&PascalEditorOf(&Editor), &Editor);
    EXPECT_FALSE(PascalEditorOf(&Editor).IsNull());
    EXPECT_TRUE(PascalEditorOf(&other).IsNull());
    EXPECT_THROW(PascalEditorOf(nullptr).AddProcedure(nullptr), EZERavuvException);
}
