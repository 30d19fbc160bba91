#pragma once
#include "shared/EngineDefs.h"
#include "ui/Pictures.h"

TPicture KindPicture(TCodeItemKind);
TPicture VisibilityPicture(TVisibility);
