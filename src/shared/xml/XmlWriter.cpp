#include "rtl/text/TextFile.h"
#include "shared/xml/XmlEntities.h"
#include "shared/xml/XmlFiles.h"
#include <algorithm>

namespace {

class TXMLWriter {
public:
    explicit TXMLWriter(const TXMLDocument& document) : TXMLWriter(document, document.Encoding) {}
    TXMLWriter(const TXMLDocument& document, std::wstring encoding)
        : Document(document), Encoding(std::move(encoding)) {}
    std::wstring Write();

private:
    void WriteNode(const TXMLElement&);
    void WriteText(const std::wstring& text);
    void WriteTag(std::wstring_view tag);
    void WriteLine(std::wstring_view line);
    std::wstring NameOf(const TXMLElement&) const;

    const TXMLDocument& Document;
    const std::wstring Encoding;   // that it declares; empty: none
    std::wstring Out;
    size_t Depth = 0;
};

void AddAttribute(std::wstring& tag, std::wstring_view name, std::wstring_view value) {
    tag += L' ';
    tag += name;
    tag += L"=\"" + XmlEscape(value, true) + L'"';
}

void TXMLWriter::WriteLine(std::wstring_view line) {
    Out += line;
    Out += L"\r\n";
}

std::wstring TXMLWriter::Write() {
    std::wstring declaration = L"<?xml";
    AddAttribute(declaration, L"version", Document.Version);
    if (!Encoding.empty()) AddAttribute(declaration, L"encoding", Encoding);
    if (!Document.Standalone.empty()) AddAttribute(declaration, L"standalone", Document.Standalone);
    WriteLine(declaration + L"?>");
    if (!Document.Name.empty()) WriteLine(L"<!DOCTYPE " + Document.Name + L">");
    for (auto& node : Document.Children())
        WriteNode(*node);
    return std::move(Out);
}

void TXMLWriter::WriteNode(const TXMLElement& node) {
    if (!node.IsElement()) return WriteText(node.Text);

    std::wstring name = NameOf(node), tag = name;
    for (auto& attribute : node.Attributes)
        AddAttribute(tag, attribute.Name, attribute.Value);
    if (node.Children().empty()) return WriteTag(tag + L'/');

    WriteTag(tag);
    Depth++;
    for (auto& child : node.Children())
        WriteNode(*child);
    Depth--;
    WriteTag(L'/' + name);
}

void TXMLWriter::WriteText(const std::wstring& text) {
    if (!IsBlank(text)) return WriteLine(XmlEscape(text, false));   // without tabs: they would belong to it
    // Blanks alone would be taken for layout
    for (wchar_t c : text)
        Out += CharReference(c);
    if (!text.empty()) Out += L"\r\n";
}

void TXMLWriter::WriteTag(std::wstring_view tag) {
    if (Document.Indent) Out.append(Depth, L'\t');
    Out += L'<';
    Out += tag;
    Out += L">\r\n";
}

std::wstring TXMLWriter::NameOf(const TXMLElement& node) const {
    std::wstring name = node.Name;
    if (!Document.PreserveNameCase)
        for (wchar_t& c : name)
            if (c >= 'A' && c <= 'Z') c += 32;
    return name;
}

// The file that is about to be overwritten. What cannot be read, or is a document of another type, is kept beside it:
// the new document was then made without knowing what stood there.
TTextFile FileToReplace(const TPath& path, const TXMLDocument& document) {
    TTextFile ansi{L"", teAnsi, false};
    if (!FileExists(path)) return ansi;
    try {
        auto file = TTextFile::Load(path);
        TXMLDocument there;
        TXMLFiler::LoadFromText(file.Text, there);
        if (SameText(there.Name, document.Name)) return file;
    } catch (const EInOutError&) {
        throw;   // it may be a good file that somebody else is writing
    } catch (const EError&) {}
    SetAside(path);
    return ansi;
}

}   // namespace

std::wstring TXMLFiler::SaveToText(const TXMLDocument& document) { return TXMLWriter(document).Write(); }

// Letters beyond ASCII are others in each country's code page.
void TXMLFiler::SaveToFile(const TPath& path, const TXMLDocument& document) {
    auto file = FileToReplace(path, document);
    file.Text = SaveToText(document);
    if (!std::ranges::all_of(file.Text, [](wchar_t c) { return c < 0x80; })) {
        file.Text = TXMLWriter(document, document.Encoding.empty() ? L"" : L"utf-8").Write();
        file.Encoding = teUtf8;
        file.Mark = true;
    }
    file.Save(path);
}
