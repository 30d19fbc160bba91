#pragma once
#include "ui/Actions.h"

// Tables, texts and other parts of the product know pictures by the number of a command, or by one of the code model.
TPicture CommandPicture(int number);   // None: it has none
TPicture ModelPicture(int number);
void InitAction(TAction&, int command);   // gives its picture, and its texts where commands of that number share them

// Of a bitmap file that the user has put there. Its lower left corner has the colour that is not drawn.
TPicture FilePicture(const std::wstring& fileName);
const std::wstring* FileOfPicture(TPicture);   // nullptr: it is one of the product's own

// Entities look as in Visual Studio, or in a style of our own. Whoever names a picture need not know.
void UseVSPictures(bool use);
TPicture Styled(TPicture);   // what is to be drawn for it
