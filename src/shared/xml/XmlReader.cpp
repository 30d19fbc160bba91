#include "rtl/text/Format.h"
#include "rtl/text/Strings.h"
#include "rtl/text/TextFile.h"
#include "shared/xml/XmlEntities.h"
#include "shared/xml/XmlFiles.h"
#include <algorithm>

namespace {

enum TXMLToken {
    xtEnd,
    xtStartTag,
    xtEmptyTag,
    xtEndTag,
    xtComment,
    xtInstruction,
    xtText,
    xtCData,
    xtReference,
    xtDocType
};

constexpr int MaxDepth = 1000;   // deeper than any file of ours; a damaged one must not exhaust the stack

class TXMLParser {
public:
    explicit TXMLParser(std::wstring_view data) : Data(data) {}

    TXMLToken Next();
    std::wstring_view Token() const { return Found; }              // without its markup
    std::wstring ParseAttributes(TDictionary& attributes) const;   // returns the tag's name
    [[noreturn]] void Error(std::wstring_view text) const;

private:
    TXMLToken Take(TXMLToken, size_t opening, std::wstring_view end, std::wstring_view error = L"Unterminated element");
    TXMLToken TakeTag();
    TXMLToken TakeDocType();
    TXMLToken TakeText(size_t begin);

    std::wstring_view Data, Found;
    size_t Position = 0;
};

void TXMLParser::Error(std::wstring_view text) const {
    auto before = SplitLines(std::wstring(Data.substr(0, Position)) + L'|');   // the mark makes the last line exist
    throw EError(Format(L"Error %s in line %d col %d", std::wstring(text), before.size(), before.back().size()));
}

TXMLToken TXMLParser::Next() {
    size_t begin = Position;
    while (Position < Data.size() && Data[Position] <= ' ')
        Position++;
    auto rest = Data.substr(Position);
    if (rest.empty()) return xtEnd;
    if (size_t size = UnknownReference(rest)) {
        Position += size;
        return xtReference;
    }
    if (rest[0] != '<') return TakeText(begin);
    if (rest.starts_with(L"<!--")) return Take(xtComment, 4, L"-->");
    if (StartsText(L"<![CDATA[", rest)) return Take(xtCData, 9, L"]]>");
    if (StartsText(L"<!DOCTYPE", rest)) return TakeDocType();
    if (rest.starts_with(L"<!")) Error(L"Unexpected entity");
    if (rest.starts_with(L"<?")) return Take(xtInstruction, 2, L"?>");
    return TakeTag();
}

TXMLToken TXMLParser::Take(TXMLToken kind, size_t opening, std::wstring_view end, std::wstring_view error) {
    size_t begin = Position + opening, found = Data.find(end, begin);
    if (found == Data.npos) Error(error);
    Found = Data.substr(begin, found - begin);
    Position = found + end.size();
    return kind;
}

TXMLToken TXMLParser::TakeText(size_t begin) {
    Position = std::min(Data.size(), Data.find(L'<', Position));
    Found = Data.substr(begin, Position - begin);
    return xtText;
}

TXMLToken TXMLParser::TakeTag() {
    Take(xtStartTag, 1, L">");
    if (Found.starts_with(L'/')) {
        Found.remove_prefix(1);
        return xtEndTag;
    }
    if (!Found.ends_with(L'/')) return xtStartTag;
    Found.remove_suffix(1);
    return xtEmptyTag;
}

TXMLToken TXMLParser::TakeDocType() {
    size_t end = Data.find_first_of(L">[", Position);
    if (end == Data.npos) Error(L"Unterminated DTD");
    if (Data[end] == '>') return Take(xtDocType, 9, L">");
    return Take(xtDocType, 9, L"]>", L"Unterminated internal DTD");
}

std::wstring TXMLParser::ParseAttributes(TDictionary& attributes) const {
    std::wstring tag;
    std::wstring_view pending, rest = Found;   // pending: the attribute that waits for its value
    while (!rest.empty()) {
        wchar_t c = rest[0];
        size_t size = 1;
        if (c == '"' || c == '\'') {
            if (pending.empty()) Error(L"Illegal attribute value definition");
            size_t end = rest.find(c, 1);
            if (end == rest.npos) Error(L"Unterminated value string");
            attributes.SetValue(pending, XmlDecodeEntities(rest.substr(1, end - 1)));
            pending = {};
            size = end + 1;
        } else if (c == '=') {
            if (pending.empty()) Error(L"Illegal attribute value definition");
        } else if (c > ' ') {
            while (size < rest.size() && rest[size] > ' ' && rest[size] != '=')
                size++;
            auto word = rest.substr(0, size);
            if (tag.empty()) {
                tag = word;
            } else {
                attributes.SetValue(word, L"");
                pending = word;
            }
        }
        rest.remove_prefix(size);
    }
    return tag;
}

bool IsBreak(wchar_t c) { return c == L'\r' || c == L'\n'; }

// The blanks up to the first line break and that break; 0 when something else comes first.
template <class I> size_t LayoutSize(I begin, I end) {
    I first = std::find_if(begin, end, [](wchar_t c) { return c > L' ' || IsBreak(c); });
    if (first == end || !IsBreak(*first)) return 0;
    I next = first + 1;
    bool isPair = next != end && IsBreak(*next) && *next != *first;
    return size_t(next - begin) + (isPair ? 1 : 0);
}

// The line breaks next to the tags belong to the layout of the file, and so do the blanks between them and the tags.
std::wstring_view WithoutLayout(std::wstring_view text) {
    text.remove_prefix(LayoutSize(text.begin(), text.end()));
    text.remove_suffix(LayoutSize(text.rbegin(), text.rend()));
    return text;
}

class TXMLReader {
public:
    TXMLReader(std::wstring_view text, TXMLDocument& document) : Parser(text), Document(document), Current(&document) {}
    void Read();

private:
    void OpenElement(bool empty);
    void CloseElement();
    void AddText(std::wstring_view text);
    void ReadInstruction();
    void ReadDocType();

    TXMLParser Parser;
    TXMLDocument& Document;
    TXMLElement* Current;
    int Depth = 0;
};

void TXMLReader::Read() {
    for (auto token = Parser.Next(); token != xtEnd; token = Parser.Next())
        switch (token) {
        case xtStartTag:
        case xtEmptyTag: OpenElement(token == xtEmptyTag); break;
        case xtEndTag: CloseElement(); break;
        case xtInstruction: ReadInstruction(); break;
        case xtDocType: ReadDocType(); break;
        case xtText: AddText(XmlDecodeEntities(WithoutLayout(Parser.Token()))); break;
        case xtCData: AddText(WithoutLayout(Parser.Token())); break;
        default: break;
        }
    if (Current != &Document) Parser.Error(L"Unexpected end of document");
}

void TXMLReader::OpenElement(bool empty) {
    auto& element = Current->AddChild(L"");
    element.Name = Parser.ParseAttributes(element.Attributes);
    if (element.Name.find_first_of(L"!?/") == 0 || element.Name.empty()) Parser.Error(L"Unexpected entity");
    if (empty) return;
    Depth++;
    if (Depth > MaxDepth) Parser.Error(L"Too many nested elements");
    Current = &element;
}

void TXMLReader::CloseElement() {
    if (Current == &Document) Parser.Error(L"Illegal element end");
    TDictionary none;
    auto name = Parser.ParseAttributes(none);
    if (!SameText(name, Current->Name))
        Parser.Error(Format(L"Element start %s does not match element end %s", Current->Name, name));
    Current = Current->Parent();
    Depth--;
}

// Text that a comment or a CDATA section parts is still one, or writing it would put a line break there.
void TXMLReader::AddText(std::wstring_view text) {
    auto& nodes = Current->Children();
    if (nodes.empty() || nodes.back()->IsElement())
        Current->AddText(text);
    else
        nodes.back()->Text += text;
}

void TXMLReader::ReadInstruction() {
    TDictionary attributes;
    auto text = Parser.Token();
    if (!StartsText(L"xml", text) || (text.size() > 3 && text[3] > ' ')) return;
    Parser.ParseAttributes(attributes);
    if (attributes.Contains(L"version")) Document.Version = attributes.Value(L"version");
    Document.Standalone = attributes.Value(L"standalone");
    Document.Encoding = attributes.Value(L"encoding");
}

void TXMLReader::ReadDocType() {
    std::wstring name = Trim(Parser.Token().substr(0, Parser.Token().find(L'[')));
    name.erase(std::find_if(name.begin(), name.end(), [](wchar_t c) { return c <= ' '; }), name.end());
    if (!name.empty()) Document.Name = name;
}

}   // namespace

void TXMLFiler::LoadFromText(std::wstring_view text, TXMLDocument& document) {
    document.Clear();
    try {
        TXMLReader(text, document).Read();
    } catch (...) {
        document.Clear();
        throw;
    }
}

void TXMLFiler::LoadFromFile(const TPath& path, TXMLDocument& document) {
    try {
        LoadFromText(TTextFile::Load(path).Text, document);
    } catch (const EInOutError&) {
        throw;   // it has the name
    } catch (EError& error) {
        error.SetMessage(Format(L"%s: %s", path.wstring(), error.Message()));
        throw;
    }
}
