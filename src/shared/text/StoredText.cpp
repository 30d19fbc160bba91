#include "shared/text/StoredText.h"
#include "rtl/system/Services.h"
#include <exception>

void TStoredText::Start(std::wstring text) {
    if (Mode == omAppend) Former = text;
    Held.SetText(text);
}

std::wstring TStoredText::ReadLine() {
    if (Eof()) throw EInOutError(NoReading);
    return Held.ReadLine();
}

void TStoredText::Reset() {
    if (Mode == omRead)
        Held.Reset();
    else
        Held.SetText(Former);
}

TTextString& TStoredText::Writing() {
    if (Mode == omRead) throw EInOutError(NoWriting);
    return Held;
}

void TStoredText::Close() {
    if (Mode != omRead && !std::exchange(Closed, true)) Store(Held.Text());
}

void TStoredText::Finish() noexcept {
    if (std::uncaught_exceptions()) return;
    try {
        Close();
    } catch (const EError& e) {
        Prompts().ShowError(e.Message());
    }
}

constexpr auto IllegalOperation = L"Illegal buffered text file operation";

TBufTextFile::TBufTextFile(TPath fileName, TOpenMode mode, TTextEncoding encoding)
    : TStoredText(mode, IllegalOperation, IllegalOperation), FileName(std::move(fileName)) {
    if (mode == omCreate) {
        File.Encoding = encoding;
        File.Mark = encoding != teAnsi;
    } else {
        File = TTextFile::Load(FileName);
    }
    Start(File.Text);
}

void TBufTextFile::Store(const std::wstring& text) {
    File.Text = text;
    File.Save(FileName);
}

TClipbrdTextStream::TClipbrdTextStream(TOpenMode mode)
    : TStoredText(mode, L"Can not read from write only stream", L"Can not write to read only stream") {
    if (mode == omCreate) return;
    auto text = Clipboard().Text().value_or(L"");
    bool open = mode == omAppend && !text.empty() && !text.ends_with('\n');
    Start(open ? text + L"\r\n" : text);
}

void TClipbrdTextStream::Store(const std::wstring& text) {
    if (!text.empty()) Clipboard().SetText(text.ends_with('\n') ? text : text + L"\r\n");
}

void AppendToLogFile(const TPath& fileName, std::wstring_view text) {
    TFile(fileName, TFileMode::Append).Write(Utf8(text));
}
