#include "shared/text/TextStreams.h"

std::wstring TTextStream::Text() {
    std::wstring text;
    Reset();
    while (!Eof())
        text += ReadLine() + L"\r\n";
    return text;
}

void TTextStream::SetText(std::wstring_view text) {
    Reset();
    while (!text.empty()) {
        size_t end = std::min(text.size(), text.find(L"\r\n"));
        WriteLine(text.substr(0, end));
        text.remove_prefix(std::min(text.size(), end + 2));
    }
}

void TTextStream::Write(std::wstring_view) { throw EError(L"Write not supported on this device"); }

void TTextStream::WriteStrings(const TLines& lines) {
    for (auto& line : lines)
        WriteLine(line);
}

void TTextStream::WriteTextLines(std::wstring_view text) {
    WriteStrings(SplitLines(text));
    if (text.empty() || text.ends_with(L'\r') || text.ends_with(L'\n')) WriteEmptyLine();
}

TLines& TStringsText::LinesToWrite() {
    if (!Writable) throw EError(L"Cannot write to read only strings");
    if (Next == Writable->size()) Writable->emplace_back();
    return *Writable;
}

void TStringsText::Write(std::wstring_view text) { LinesToWrite()[Next] += text; }

void TStringsText::WriteLine(std::wstring_view line) { LinesToWrite()[Next++] = line; }

std::wstring TTextString::ReadLine() {
    if (Eof()) throw EError(L"Read beyond end of text");
    size_t begin = Position, end = std::min(Held.size(), Held.find_first_of(L"\r\n", begin));
    Position = std::min(Held.size(), end + (Held.compare(end, 2, L"\r\n") == 0 ? 2 : 1));
    Line++;
    return Held.substr(begin, end - begin);
}

void TTextString::Reset() {
    Position = 0;
    Line = 0;
}

void TTextString::SetText(std::wstring_view text) {
    Held = text;
    Reset();
}

void TTextString::Write(std::wstring_view text) {
    Held += text;
    Position = Held.size();
}

void TTextString::WriteLine(std::wstring_view text) {
    Write(text);
    Write(L"\r\n");
    Line++;
}

TWrapFilter::TWrapFilter(TTextStream& stream, int indent, int width)
    : TTextFilter(stream), Width(size_t(std::max(20, width))), Indent(size_t(std::clamp(indent, 0, int(Width / 2)))) {}

void TWrapFilter::WriteLine(std::wstring_view line) {
    if (!WordWrap || line.size() <= Width) return TTextFilter::WriteLine(line);

    auto prefix = std::wstring(line.substr(0, line.find_first_not_of(L" \t"))) + std::wstring(Indent, L' ');
    std::wstring rest(TrimRight(line));
    while (rest.size() > Width) {
        size_t end = BreakPosition(rest, prefix.size());
        TTextFilter::WriteLine(TrimRightView(std::wstring_view(rest).substr(0, end)));
        size_t next = std::min(rest.size(), rest.find_first_not_of(L' ', end));
        if (next == rest.size()) return;
        rest.replace(0, next, prefix);
    }
    TTextFilter::WriteLine(rest);
}

// Where the last piece that fits ends; the line's end when it has no such place after "from".
size_t TWrapFilter::BreakPosition(std::wstring_view line, size_t from) const {
    size_t found = line.size();
    wchar_t quote = 0;
    for (size_t i = from; i < Width; i++) {
        wchar_t c = line[i];
        if (quote) {
            if (c == quote)
                quote = 0;
            else if (c == '\\' && quote == '"') {
                i++;   // in C# only: a quote in Pascal is doubled
            }
            continue;
        }
        if (!PlainText && line.substr(i).starts_with(L"//")) break;
        if (!PlainText && (c == '\'' || c == '"'))
            quote = c;
        else if (BreakChars.find(c) != BreakChars.npos)
            found = i + 1;
    }
    return found;
}
