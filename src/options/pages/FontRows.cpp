#include "options/pages/FontRows.h"
#include "rtl/text/Format.h"
#include "ui/report/Printer.h"

void OfferFonts(const TOptionsForm& page) { page.Of<TComboBox>(L"FontName").Items = Printer().Fonts(); }

void EnableFonts(const TOptionsForm& page) {
    for (auto option : {L"FontName", L"FontSize"})
        page.Enable(option, page.IsChecked(L"DefaultFont"));
}

static TEditCombo& FontSizeOf(const TOptionsForm& page) { return page.Of<TEditCombo>(L"FontSize"); }
static bool IsFontSize(const std::wstring& size) { return IntegerDef(size, 0) > 0; }

void MendFontSize(const TOptionsForm& page) {
    auto& size = FontSizeOf(page);
    if (!IsFontSize(size.Text)) size.Text = L"10";
}

void CheckFontSize(const TOptionsForm& page) {
    auto& size = FontSizeOf(page);
    if (!IsFontSize(size.Text)) size.Refuse(Format(L"\"%s\" is not a valid font size", *size.Text));
}
