#include "ui/report/Report.h"
#include "shared/text/StoredText.h"
#include "ui/report/Printer.h"
#include "ui/report/ReportForms.h"

std::unique_ptr<TTextStream> TTextOutDialog::CreateStream() const {
    switch (Destination) {
    case tdFile: return std::make_unique<TBufTextFile>(FileName, omCreate, Utf8Encoding ? teUtf8 : teAnsi);
    case tdClipboard: return std::make_unique<TClipbrdTextStream>(omCreate);
    case tdWindow: return OpenPreview(Header, PrinterTitle);
    case tdPrinter: break;
    }
    auto printer = std::make_unique<TLinePrinter>();
    printer->PrinterTitle = PrinterTitle;
    printer->FontName = FontName;
    printer->FontSize = FontSize;
    printer->Header = PrintHeaders ? Header : std::wstring();
    printer->PageNumbers = PageNumbers;
    printer->Margin = Margin;
    return printer;
}

std::unique_ptr<TTextStream> ExecuteTextOutDialog(const std::wstring& header, const std::wstring& printerTitle) {
    TTextOutDialog dialog;
    dialog.Header = header;
    dialog.PrinterTitle = printerTitle;
    return dialog.Execute() ? dialog.CreateStream() : nullptr;
}
