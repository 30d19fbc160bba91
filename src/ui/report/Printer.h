#pragma once
#include "rtl/system/Geometry.h"
#include "rtl/system/Services.h"
#include "shared/text/TextStreams.h"

// The user's printer. Sizes are in its dots.
struct TPrinter : TService<TPrinter> {
    virtual ~TPrinter() = default;
    virtual bool IsPrinting() const { return false; }
    virtual void BeginJob(const std::wstring& /*title*/) {}
    virtual void EndJob() {}
    virtual void NewPage() {}
    virtual void SetFont(const std::wstring& /*name*/, int /*points*/) {}
    virtual TSize PageSize() const { return {}; }
    virtual TSize Measure(const std::wstring&) const { return {}; }
    virtual void Text(TPoint, const std::wstring&) {}
    virtual void SetUp() {}   // the system's dialog
    virtual TLines Fonts() const { return {}; }
};
inline TPrinter& Printer() { return TPrinter::Get(); }

// Prints lines below each other, with a header and the page's number on each page.
class TLinePrinter : public TTextStream {
public:
    TLinePrinter();
    ~TLinePrinter() override;

    std::wstring FontName = L"Courier New", Header, PrinterTitle;
    int FontSize = 8, Margin = 10;
    bool PageNumbers = true;

    bool Eof() const override { return true; }
    std::wstring ReadLine() override { throw EError(L"How do you expect me to read a piece of paper"); }
    void Reset() override { throw EError(L"How should I reset a line printer?"); }
    void WriteLine(std::wstring_view) override;

private:
    void BeginPage();
    void Print(const std::wstring&);
    int LineHeight() const { return Printer().Measure(L"X").Height; }
    int Position = 0, Page = 0;   // 0: nothing was printed yet
};
