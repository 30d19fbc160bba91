#pragma once
#include "rtl/settings/Enums.h"
#include "shared/text/TextStreams.h"

// Where the lines of a report go.
enum TTextDestination : uint8_t { tdPrinter, tdFile, tdClipboard, tdWindow };
using TTextDestinations = TSet<TTextDestination>;

struct TPrintSettings {
    std::wstring FontName = L"Tahoma";
    int FontSize = 10;
    std::wstring Header;
    int Margin = 0;   // in blanks
    bool PageNumbers = true, PrintHeaders = true;
};

// Asks for the destination, then makes the stream that the report is written to. It arrives when the stream ends.
struct TTextOutDialog : TPrintSettings {
    TTextDestination Destination = tdWindow;
    TTextDestinations EnabledDestinations{tdPrinter, tdFile, tdClipboard, tdWindow};
    bool EditPrintOptions = true;
    std::wstring FileName, PrinterTitle, Title;
    bool Utf8Encoding = false;

    bool Execute();   // false: cancelled
    std::unique_ptr<TTextStream> CreateStream() const;
};
std::unique_ptr<TTextStream> ExecuteTextOutDialog(const std::wstring& header,
                                                  const std::wstring& printerTitle);   // null: cancelled
