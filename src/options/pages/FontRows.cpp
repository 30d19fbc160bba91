#include "options/pages/FontRows.h"
#include "rtl/text/Format.h"
#include "ui/report/Printer.h"

void OfferFonts(const TOptionsForm& page) { page.Of<TComboBox>(L"FontName").Items = Printer().Fonts(); }

void EnableFonts(const TOptionsForm& page) {
    for (auto option : {L"FontName", L"FontSize"})
        page.Enable(option, page.IsChecked(L"DefaultFont"));
}

void CheckFontSize(const TOptionsForm& page) {
    auto& size = page.Of<TEditCombo>(L"FontSize");
    if (IntegerDef(size.Text, 0) < 1) size.Refuse(Format(L"\"%s\" is not a valid font size", *size.Text));
}
