#include "explorer/CommandPictures.h"

static constexpr struct {
    int Number;
    TPicture Picture;
} Pictures[] = {
    {0, TPicture::Explorer},   {1, TPicture::Locate},      {2, TPicture::Class},        {3, TPicture::Interface},
    {4, TPicture::Structure},  {5, TPicture::Descendant},  {6, TPicture::Add},          {7, TPicture::Field},
    {8, TPicture::Method},     {9, TPicture::Property},    {10, TPicture::Indexer},     {11, TPicture::Event},
    {12, TPicture::Operator},  {14, TPicture::Delegate},   {15, TPicture::Delegate},    {16, TPicture::Method},
    {18, TPicture::Variable},  {19, TPicture::Explain},    {20, TPicture::Parameter},   {21, TPicture::Edit},
    {22, TPicture::Remove},    {23, TPicture::Settings},   {25, TPicture::Rename},      {27, TPicture::Tools},
    {28, TPicture::Paste},     {29, TPicture::Cut},        {30, TPicture::Copy},        {31, TPicture::Paste},
    {32, TPicture::Template},  {33, TPicture::Compare},    {34, TPicture::Extract},     {35, TPicture::Extract},
    {36, TPicture::Parameter}, {37, TPicture::Library},    {38, TPicture::OpenFile},    {44, TPicture::Convert},
    {45, TPicture::Constant},  {46, TPicture::Convert},    {47, TPicture::Convert},     {48, TPicture::Convert},
    {49, TPicture::Template},  {50, TPicture::Previous},   {51, TPicture::Next},        {52, TPicture::Next},
    {53, TPicture::MoveUp},    {54, TPicture::MoveDown},   {55, TPicture::Previous},    {56, TPicture::Next},
    {57, TPicture::Search},    {58, TPicture::Search},     {59, TPicture::Search},      {60, TPicture::SearchFile},
    {61, TPicture::Event},     {62, TPicture::History},    {63, TPicture::Mark},        {64, TPicture::Back},
    {65, TPicture::Favorite},  {66, TPicture::Undo},       {67, TPicture::Back},        {68, TPicture::Surround},
    {69, TPicture::Surround},  {70, TPicture::Surround},   {71, TPicture::Sort},        {72, TPicture::Rearrange},
    {73, TPicture::Sort},      {74, TPicture::Wizard},     {75, TPicture::Attribute},   {76, TPicture::Comment},
    {77, TPicture::Comment},   {78, TPicture::Copy},       {79, TPicture::Convert},     {80, TPicture::Surround},
    {91, TPicture::Library},   {103, TPicture::Variable},  {104, TPicture::Variable},   {105, TPicture::Surround},
    {107, TPicture::Library},  {108, TPicture::Rearrange}, {109, TPicture::Descendant}, {110, TPicture::Rename},
};

TPicture CommandPicture(int number) {
    for (auto& command : Pictures)
        if (command.Number == number) return command.Picture;
    return TPicture::None;
}
