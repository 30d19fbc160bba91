#include "ui/pictures/ImageLists.h"
#include "rtl/text/Words.h"
#include "shared/settings/CommandTexts.h"
#include <algorithm>
#include <array>

#include "ui/PictureTables.inc"

static constexpr int MaxNumber = 200;
using TImageList = std::array<TPicture, MaxNumber>;

static TImageList ListOf(char name) {
    TImageList list{};
    for (auto& picture : Numbered)
        if (picture.List == name) list[size_t(picture.Number)] = picture.Picture;
    return list;
}

static TPicture Find(const TImageList& list, int number) {
    return number < 0 || number >= MaxNumber ? TPicture::None : list[size_t(number)];
}

TPicture CommandPicture(int number) {
    static const auto list = ListOf('C');
    return Find(list, number);
}

TPicture ModelPicture(int number) {
    static const auto list = ListOf('M');
    return Find(list, number);
}

static std::vector<std::wstring>& PictureFiles() {
    static std::vector<std::wstring> files;
    return files;
}

TPicture FilePicture(const std::wstring& fileName) {
    auto& files = PictureFiles();
    const auto known = std::ranges::find_if(files, [&](auto& file) { return SameText(file, fileName); });
    const auto number = int(known - files.begin());
    if (known == files.end()) files.push_back(fileName);
    return TPicture(int(TPicture::Count) + number);
}

const std::wstring* FileOfPicture(TPicture picture) {
    return picture < TPicture::Count ? nullptr : &PictureFiles()[size_t(picture) - size_t(TPicture::Count)];
}

void InitAction(TAction& action, int command) {
    action.Picture = CommandPicture(command);
    auto* text = FindCommandText(command);
    if (!text) return;
    action.Text = text->Caption;
    action.Hint = DecodeLineBreaks(text->Hint);
}

static bool VSPictures = true;

void UseVSPictures(bool use) {
    if (use == VSPictures) return;
    VSPictures = use;
    Desktop->Repaint();
}

TPicture Styled(TPicture picture) {
    if (VSPictures) return picture;
    for (auto& own : OwnStyle)
        if (own.Picture == picture) return own.Own;
    return picture;
}
