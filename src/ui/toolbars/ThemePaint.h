#pragma once
#include "ui/views/Painted.h"

// What toolbars and panels look like in the theme that the user has chosen.
enum class TSurface { Dock, Bar, Plain };
enum TButtonLook { blHot = 1, blDown = 2, blChecked = 4 };
void PaintSurface(TCanvas&, TRect, TSurface, bool vertical = false);
void PaintToolButton(TCanvas&, TRect, int look);
void PaintToolLine(TCanvas&, TRect, bool vertical = false);   // between two groups
void PaintGrip(TCanvas&, TRect, bool vertical = false);
