#pragma once
#include "rtl/text/Format.h"
#include "rtl/text/Indents.h"
#include <algorithm>
#include <memory>

// Lines that come from somewhere or go somewhere: a text, a file, the clipboard, a printer, another stream.
class TTextStream {
public:
    virtual ~TTextStream() = default;

    virtual bool Eof() const = 0;
    virtual std::wstring ReadLine() = 0;   // without its line break
    virtual void Reset() = 0;              // back to the first line
    virtual int LineNr() const { return 0; }
    virtual std::wstring Text();   // all of it, each line with CR LF
    virtual void SetText(std::wstring_view);

    virtual void Write(std::wstring_view);   // a part of a line; many streams refuse it
    virtual void WriteLine(std::wstring_view) = 0;
    void WriteEmptyLine() { WriteLine({}); }
    void WriteStrings(const TLines& lines);
    void WriteTextLines(std::wstring_view text);   // a break at the end gives an empty line
    template <class... A> void WriteLineFmt(std::wstring_view format, const A&... args) {
        WriteLine(Format(format, args...));
    }
};

// Reads and overwrites lines that somebody else owns.
class TStringsText : public TTextStream {
public:
    explicit TStringsText(TLines& lines) : Lines(lines), Writable(&lines) {}
    explicit TStringsText(const TLines& lines) : Lines(lines) {}

    bool Eof() const override { return Next >= Lines.size(); }
    std::wstring ReadLine() override { return Lines.at(Next++); }
    void Reset() override { Next = 0; }
    int LineNr() const override { return int(Next); }
    void SetLineNr(int line) { Next = size_t(std::clamp(line, 0, int(Lines.size()))); }
    void Write(std::wstring_view) override;       // adds to the line at LineNr
    void WriteLine(std::wstring_view) override;   // replaces the line at LineNr, adds one at the end

private:
    TLines& LinesToWrite();

    const TLines& Lines;
    TLines* Writable = nullptr;
    size_t Next = 0;
};

// Reads a text line by line, or makes one.
class TTextString : public TTextStream {
public:
    explicit TTextString(std::wstring text = {}) : Held(std::move(text)) {}

    bool Eof() const override { return Position >= Held.size(); }
    std::wstring ReadLine() override;
    void Reset() override;
    int LineNr() const override { return Line; }
    std::wstring Text() override { return Held; }
    void SetText(std::wstring_view) override;
    void Write(std::wstring_view) override;
    void WriteLine(std::wstring_view) override;

private:
    std::wstring Held;
    size_t Position = 0;
    int Line = 0;
};

// Changes the lines on their way to another stream, or from it.
class TTextFilter : public TTextStream {
public:
    explicit TTextFilter(TTextStream& stream) : Stream(stream) {}
    explicit TTextFilter(std::unique_ptr<TTextStream> stream) : Owned(std::move(stream)), Stream(*Owned) {}

    bool Eof() const override { return Stream.Eof(); }
    std::wstring ReadLine() override { return Stream.ReadLine(); }
    void Reset() override { Stream.Reset(); }
    int LineNr() const override { return Stream.LineNr(); }
    void WriteLine(std::wstring_view line) override { Stream.WriteLine(line); }

private:
    std::unique_ptr<TTextStream> Owned;

protected:
    TTextStream& Stream;
};

// Gives lines the indentation of blanks, or of tabs and blanks, whatever they had.
class TOptimalFillFilter : public TTextFilter {
public:
    TOptimalFillFilter(TTextStream& stream, int tabWidth, bool optimalFill)
        : TTextFilter(stream), TabWidth(tabWidth), OptimalFill(optimalFill) {}

    std::wstring ReadLine() override { return ConvertIndent(Stream.ReadLine(), TabWidth, OptimalFill); }
    void WriteLine(std::wstring_view line) override { Stream.WriteLine(ConvertIndent(line, TabWidth, OptimalFill)); }

private:
    int TabWidth;
    bool OptimalFill;   // with tabs
};

// Breaks long lines of source or plain text; source keeps its string literals and line comments whole.
class TWrapFilter : public TTextFilter {
public:
    TWrapFilter(TTextStream&, int indent, int width);

    std::wstring BreakChars = L" (,;";   // a line may end after these
    bool PlainText = false;
    bool WordWrap = true;

    void WriteLine(std::wstring_view) override;

private:
    size_t BreakPosition(std::wstring_view line, size_t from) const;

    size_t Width, Indent;   // Indent is added to what a broken line goes on with
};
