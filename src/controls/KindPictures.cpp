#include "controls/KindPictures.h"
#include "ui/pictures/ImageLists.h"

TPicture KindPicture(TCodeItemKind kind) {
    static constexpr int numbers[] = {0,  3,  53, 1, 53, 62, 52, 75, 75, 53, 53, 61, 63, 57, 53, 53,
                                      53, 28, 7,  8, 9,  10, 11, 12, 13, 22, 23, 25, 26, 27, 55, 23};
    static_assert(std::size(numbers) == ckMethodImpl + 1);
    return ModelPicture(numbers[kind]);
}

TPicture VisibilityPicture(TVisibility visibility) { return ModelPicture(14 + visibility); }
