#pragma once
#include "options/OptionsForm.h"

// The rows DefaultFont, FontName and FontSize of a page.
inline constexpr TChoice FontSizes[] = {{L"7", L"7"},   {L"8", L"8"},   {L"9", L"9"},   {L"10", L"10"},
                                        {L"11", L"11"}, {L"12", L"12"}, {L"13", L"13"}, {L"14", L"14"}};
void OfferFonts(const TOptionsForm&);     // that the system has
void MendFontSize(const TOptionsForm&);   // one that is none was not typed here, and must not keep the dialog open
void EnableFonts(const TOptionsForm&);    // while the user wants one of his own
void CheckFontSize(const TOptionsForm&);
