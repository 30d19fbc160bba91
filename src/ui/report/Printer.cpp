#include "ui/report/Printer.h"
#include "shared/Maker.h"

TLinePrinter::TLinePrinter() {
    if (Printer().IsPrinting()) throw EError(L"Printing in progress");
}
TLinePrinter::~TLinePrinter() {
    if (Page) Printer().EndJob();
}

void TLinePrinter::Print(const std::wstring& line) {
    Printer().Text({Margin * Printer().Measure(L" ").Width, Position}, line);
    Position += LineHeight();
}

void TLinePrinter::BeginPage() {
    if (Page++) Printer().NewPage();
    Position = 0;
    if (PageNumbers) {
        std::wstring number = std::to_wstring(Page);
        Printer().Text({Printer().PageSize().Width - Printer().Measure(number).Width, 0}, number);
    }
    if (Header.empty()) return;
    Print(Header);
    Print({});
}

void TLinePrinter::WriteLine(std::wstring_view line) {
    if (!Page) Printer().BeginJob(PrinterTitle.empty() ? ProductTitle() : PrinterTitle);
    Printer().SetFont(FontName, FontSize);
    if (!Page) BeginPage();
    Print(std::wstring(line));
    if (Printer().PageSize().Height < Position + 2 * LineHeight()) BeginPage();
}
