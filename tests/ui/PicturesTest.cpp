/*
 * Checks that picture numbers, tips and commands lead to the right pictures. Commands and the
 * model have separate numberings, and numbers without a picture give None.
 */
#include "shared/settings/Tips.h"
#include "ui/pictures/ImageLists.h"
#include <gtest/gtest.h>

TEST(Pictures, AreFoundByNumber) {
    EXPECT_EQ(CommandPicture(2), TPicture::AddClass);
    EXPECT_EQ(ModelPicture(7), TPicture::Class);
    EXPECT_EQ(ModelPicture(70), ModelPicture(19));
    for (int none : {-2, 24, 5000})
        EXPECT_EQ(CommandPicture(none), TPicture::None);
}

TEST(Pictures, StandBesideEveryTip) {
    // Each tip tells by ModelImage which of the two numberings its index belongs to; looked up in
    // the wrong one it could give another picture or none.
    const TTipsStore store;
    for (auto& tip : store.Tips())
        EXPECT_NE(tip.ModelImage ? ModelPicture(tip.ImageIndex) : CommandPicture(tip.ImageIndex), TPicture::None)
            << Utf8(tip.Name);
}

TEST(Pictures, ComeWithTheTextsOfTheirCommand) {
    TAction action(L"Mine", {});
    InitAction(action, 21);
    EXPECT_EQ(action.Text, L"Mine");
    InitAction(action, 53);
    EXPECT_EQ(action.Picture, TPicture::MoveUp);
    EXPECT_EQ(action.Text, L"Move Entity Up");
    EXPECT_EQ(
        action.Hint,
        L"@Move Entity Up|Moves the selected member in source.\r\nComments and attributes are moved with the entity.");
}

TEST(Pictures, HaveTwoStyles) {
    EXPECT_EQ(Styled(TPicture::Class), TPicture::Class);
    // The style holds for the whole program, so it is set back below for the tests that follow.
    // Only some pictures have a second version: Class changes, Refresh does not.
    UseVSPictures(false);
    EXPECT_EQ(Styled(TPicture::Class), TPicture::OwnClass);
    EXPECT_EQ(Styled(TPicture::Refresh), TPicture::Refresh);
    UseVSPictures(true);
    EXPECT_EQ(Styled(TPicture::Class), TPicture::Class);
}
