#pragma once
#include "rtl/text/TextFile.h"
#include "shared/text/TextStreams.h"

enum TOpenMode : uint8_t { omRead, omCreate, omAppend };

// A text that lives elsewhere: read as a whole when the stream is made, written as a whole by Close. A stream that ends
// without it, but not through an error, closes itself and shows what then goes wrong.
class TStoredText : public TTextStream {
public:
    void Close();

    bool Eof() const override { return Mode != omRead || Held.Eof(); }
    std::wstring ReadLine() override;
    void Reset() override;   // what was written is forgotten
    int LineNr() const override { return Held.LineNr(); }
    void Write(std::wstring_view text) override { Writing().Write(text); }
    void WriteLine(std::wstring_view text) override { Writing().WriteLine(text); }

protected:
    TStoredText(TOpenMode mode, const wchar_t* noReading, const wchar_t* noWriting)
        : Mode(mode), NoReading(noReading), NoWriting(noWriting) {}
    void Start(std::wstring text);
    void Finish() noexcept;   // for the destructors of those below
    virtual void Store(const std::wstring& text) = 0;

private:
    TTextString& Writing();

    const TOpenMode Mode;
    const wchar_t *NoReading, *NoWriting;
    std::wstring Former;   // what is added to
    TTextString Held;
    bool Closed = false;
};

class TBufTextFile : public TStoredText {
public:
    // A new file is ANSI unless it is to be UTF-8 or needs to; one that is added to stays what it is.
    TBufTextFile(TPath fileName, TOpenMode, TTextEncoding = teAnsi);
    ~TBufTextFile() override { Finish(); }

private:
    void Store(const std::wstring& text) override;

    TPath FileName;
    TTextFile File;
};

// The clipboard stays as it is when nothing was written.
class TClipbrdTextStream : public TStoredText {
public:
    explicit TClipbrdTextStream(TOpenMode);
    ~TClipbrdTextStream() override { Finish(); }

private:
    void Store(const std::wstring& text) override;
};

// Several processes may write to one log. The text brings its own line ends.
void AppendToLogFile(const TPath& fileName, std::wstring_view text);
