#include "rtl/settings/Values.h"
#include "rtl/text/Format.h"
#include "rtl/text/Indents.h"
#include "rtl/text/StrUtils.h"
#include "rtl/text/TextFile.h"
#include "rtl/text/Words.h"
#include "shared/text/WordScanner.h"

static void Check(bool kept) {
    if (!kept) __builtin_trap();
}

// Whatever a file or a setting holds comes back as it was, or is refused.
extern "C" int LLVMFuzzerTestOneInput(const char* data, size_t size) {
    std::string bytes(data, size);
    TTextFile file;
    try {
        file = TTextFile::Decode(bytes);
    } catch (const EUnsupportedTextEncoding&) {
        return 0;
    }
    Check(file.Encode() == bytes);
    auto& text = file.Text;

    auto lines = SplitLines(text);
    Check(SplitLines(JoinLines(lines)) == lines);
    Check(SplitDelimited(JoinDelimited(lines)) == lines);
    Check(DecodeLineBreaks(EncodeLineBreaks(text)) == text);

    TWordScanner scanner(L",;", '"', size % 2);
    scanner.Scan(text);
    std::wstring value;
    TryUnquotePascalString(text, value);
    size_t half = text.size() / 2;
    WordAt(text, half);
    if (auto number = TryIntegerOf(text)) Check(TryIntegerOf(std::to_wstring(*number)) == number);
    for (auto& line : lines)
        for (int width : {0, 1, 4})
            Check(IndentColumns(ConvertIndent(line, width, true), width) == IndentColumns(line, width));
    try {
        Format(text, L"text", 42, 0.5);
    } catch (const EError&) {}
    return 0;
}
