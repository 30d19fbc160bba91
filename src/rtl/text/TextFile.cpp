#include "rtl/text/TextFile.h"
#include "rtl/text/Utf8Check.h"
#include <algorithm>

static const struct {
    std::string_view Mark;
    TTextEncoding Encoding;
} Marks[] = {
    // UCS-4 before the UTF-16 it begins like
    {{"\xEF\xBB\xBF", 3}, teUtf8}, {{"\xFF\xFE\0\0", 4}, teUcs4LE}, {{"\xFF\xFE", 2}, teUtf16LE},
    {{"\xFE\xFF", 2}, teUtf16BE},  {{"\0\0\xFE\xFF", 4}, teUcs4BE},
};

static std::string MarkOf(TTextEncoding encoding) {
    for (auto& known : Marks)
        if (known.Encoding == encoding) return std::string(known.Mark);
    return {};
}

static std::wstring DecodeAs(TTextEncoding encoding, std::string_view bytes) {
    if (encoding == teAnsi) return FromAnsi(bytes);
    if (encoding == teUtf8) return Wide(bytes);
    std::wstring text;
    for (size_t i = 0; i + 1 < bytes.size(); i += 2)
        text += wchar_t((unsigned char)bytes[i] | (unsigned char)bytes[i + 1] << 8);
    return text;
}

static std::string EncodeAs(TTextEncoding encoding, const std::wstring& text) {
    if (encoding == teAnsi) return ToAnsi(text);
    if (encoding == teUtf8) return Utf8(text);
    std::string bytes;
    for (wchar_t c : text) {
        bytes += char(c);
        bytes += char(c >> 8);
    }
    return bytes;
}

static bool IsAscii(std::string_view bytes) {
    unsigned char all = 0;
    for (char c : bytes)
        all |= c;
    return all < 0x80;
}

TTextFile TTextFile::New() { return {.Encoding = teAnsi, .Mark = false}; }

std::wstring LineEndOf(std::wstring_view text) {
    const size_t end = text.find_first_of(L"\r\n");
    if (end == text.npos) return L"\r\n";
    return std::wstring(text.substr(end, text.substr(end).starts_with(L"\r\n") ? 2 : 1));
}

TTextFile TTextFile::Decode(const std::string& bytes) {
    TTextFile file;
    std::string_view body = bytes;
    auto mark = std::find_if(std::begin(Marks), std::end(Marks), [&](auto& m) { return bytes.starts_with(m.Mark); });
    file.Mark = mark != std::end(Marks);
    if (file.Mark) {
        file.Encoding = mark->Encoding;
        body.remove_prefix(mark->Mark.size());
    }
    if (file.Encoding > teUtf16LE) throw EUnsupportedTextEncoding();

    // Only what comes back whole was understood. Else it is not what it seemed.
    const bool isUtf16 = file.Encoding == teUtf16LE;
    if (!isUtf16 && IsAscii(body)) {
        file.Text = {body.begin(), body.end()};
        if (!file.Mark) file.Encoding = teAnsi;   // others read it as that, so it stays that
    } else if (isUtf16 ? body.size() % 2 == 0 : IsUtf8(body)) {
        file.Text = DecodeAs(file.Encoding, body);
    } else {
        file.Encoding = teAnsi;
        file.Mark = false;
        file.Text = FromAnsi(bytes);
        if (ToAnsi(file.Text) != bytes) throw EUnsupportedTextEncoding();
    }
    file.LineEnd = LineEndOf(file.Text);
    return file;
}

std::string TTextFile::Encode() const {
    std::string bytes = EncodeAs(Encoding, Text);
    if (DecodeAs(Encoding, bytes) != Text) return MarkOf(teUtf8) + Utf8(Text);
    return Mark ? MarkOf(Encoding) + bytes : bytes;
}

TTextFile TTextFile::Load(const TPath& path) { return Decode(LoadBytes(path)); }
void TTextFile::Save(const TPath& path) const { SaveBytes(path, Encode()); }
