/*
 * Builds XML documents in memory, writes them as text or to a file, reads them back and compares
 * the two. The reader is lenient with attributes and entities but throws an EError with line and
 * column when the structure breaks. The file tests go through one fixture with two paths in the
 * temporary directory: the file itself and the ".bad" file that takes over content which a save
 * would otherwise destroy.
 */
#include "rtl/text/TextFile.h"
#include "shared/xml/XmlEntities.h"
#include "shared/xml/XmlFiles.h"
#include <fstream>
#include <gtest/gtest.h>

namespace fs = std::filesystem;

TEST(Xml, WritesSettingsInTheirUsualForm) {
    TXMLDocument document(L"lwq.favorties");
    // Element names are written in lower case, while attribute names such as fileName and the
    // document name keep theirs.
    auto& module = document.AddChild(L"Favorites").AddChild(L"Module");
    module.Attributes.Add(L"fileName", L"C:\\a & \"b\".cs");
    // Line breaks and control characters in a value become character references, so that the value
    // comes back unchanged.
    module.Attributes.Add(L"code", L"one\r\ntwo\x1");
    module.Parent()->AddChild(L"note").AddText(L"  a < b");
    EXPECT_EQ(TXMLFiler::SaveToText(document),
              L"<?xml version=\"1.0\"?>\r\n"
              L"<!DOCTYPE lwq.favorties>\r\n"
              L"<favorites>\r\n"
              L"\t<module fileName=\"C:\\a &amp; &quot;b&quot;.cs\" code=\"one&#xd;&#xa;two&#x1;\"/>\r\n"
              L"\t<note>\r\n"
              L"  a &lt; b\r\n"
              L"\t</note>\r\n"
              L"</favorites>\r\n");

    TXMLDocument again;
    TXMLFiler::LoadFromText(TXMLFiler::SaveToText(document), again);
    // Both the document name and the root name have to match, in either case; a mismatch in the
    // first gives null, as the "presets" lookup below shows.
    auto root = again.GetRootElement(L"LWQ.Favorties", L"FAVORITES");
    ASSERT_TRUE(root);
    EXPECT_EQ(root->FindChild(L"module")->Attributes, module.Attributes);
    // The line breaks that the writer puts around a text are not part of it, but its leading
    // blanks are.
    EXPECT_EQ(root->FindPath({L"note"})->InnerText(), L"  a < b");
    EXPECT_EQ(root->FindPath({L"note", L"other", L"more"}), nullptr);
    EXPECT_EQ(again.GetRootElement(L"presets", L"favorites"), nullptr);
}

TEST(Xml, ReadsWhatOthersWrite) {
    TXMLDocument document;
    TXMLFiler::LoadFromText(L"<?xml version='1.1' encoding=\"utf-8\"?>\n<!-- <no> -->\n"
                            L"<!DOCTYPE presets [ <!ENTITY x 'y'> ]>\n"
                            L"<presets a=1 b b='2' C = \"&#1046;&#x1F600;&LT;\">&unknown;\n"
                            L" fish &amp; chips & &amp\n <![CDATA[\r\n\t<b> &amp;\r\n]]><empty/></Presets>",
                            document);
    EXPECT_EQ(document.Name, L"presets");
    EXPECT_EQ(document.Version, L"1.1");
    EXPECT_EQ(document.Encoding, L"utf-8");
    auto root = document.GetRootElement();
    // A value without quotes is no value: a=1 gives two empty attributes, "a" and "1". The
    // reference to 1F600 lies beyond 16 bits and becomes the surrogate pair D83D DE00.
    EXPECT_EQ(root->Attributes, (TDictionary{{L"a", L""}, {L"1", L""}, {L"b", L"2"}, {L"C", L"Ж\xD83D\xDE00<"}}));
    ASSERT_EQ(root->Children().size(), 2u);
    // Plain text and CDATA merge into one node without their line breaks. The unknown entity
    // vanishes, "&amp" without a semicolon stays as it is, and inside CDATA even "&amp;" is not
    // decoded.
    EXPECT_EQ(root->Children()[0]->Text, L" fish & chips & &amp\t<b> &amp;");
    EXPECT_TRUE(root->Children()[1]->IsElement(L"EMPTY"));
}

TEST(Xml, NamesMistakesWithTheirPlace) {
    struct {
        const wchar_t *Text, *Error;
    } cases[] = {
        {L"<a>\r\n<b>\r\n</a>", L"Error Element start b does not match element end a in line 3 col 5"},
        {L"</a>", L"Error Illegal element end in line 1 col 5"},
        {L"<a><b/>", L"Error Unexpected end of document in line 1 col 8"},
        {L"<a 'x'/>", L"Error Illegal attribute value definition in line 1 col 9"},
        {L"<a x='1/>", L"Error Unterminated value string in line 1 col 10"},
        {L"<a/>\n<!-- ", L"Error Unterminated element in line 2 col 1"},
        {L"<!DOCTYPE a [", L"Error Unterminated internal DTD in line 1 col 1"},
        {L"<!ELEMENT a>", L"Error Unexpected entity in line 1 col 1"},
    };
    for (auto& c : cases) {
        TXMLDocument document;
        try {
            TXMLFiler::LoadFromText(c.Text, document);
            ADD_FAILURE() << Utf8(c.Text);
        } catch (const EError& e) {
            EXPECT_EQ(Wide(e.what()), c.Error);
        }
        // A failed load leaves no half-read tree behind.
        EXPECT_TRUE(document.Children().empty());
    }
    // Depth must end in an EError that the caller can catch, not in an exhausted stack.
    std::wstring deep;
    for (int i = 0; i < 100000; i++)
        deep += L"<a>";
    TXMLDocument document;
    EXPECT_THROW(TXMLFiler::LoadFromText(deep, document), EError);
}

TEST(Xml, MovesNodesButNeverIntoThemselves) {
    TXMLDocument document;
    auto& a = document.AddChild(L"a");
    auto& b = a.AddChild(L"b");
    // A node below its own child, or below itself, would be cut off from the document in a cycle.
    EXPECT_THROW(a.MoveTo(b), EError);
    EXPECT_THROW(a.MoveTo(a), EError);
    b.MoveTo(document);
    EXPECT_TRUE(a.Children().empty());
    // The node itself moves, not a copy, so references to it such as b stay valid.
    EXPECT_EQ(document.Children().back().get(), &b);
    EXPECT_EQ(b.Parent(), &document);
}

struct XmlFiles : testing::Test {
    // Bad is made from a copy of File, so File has to be declared first. The += appends without a
    // path separator, which gives "lwq-xml-test.xml.bad".
    fs::path File = fs::temp_directory_path() / "lwq-xml-test.xml", Bad = fs::path(File) += ".bad";
    // Clears what an aborted earlier run may have left; removing a file that does not exist is no
    // error.
    XmlFiles() { TearDown(); }
    void TearDown() override {
        fs::remove(File);
        fs::remove(Bad);
    }

    // Binary mode keeps line ends as given, and the temporary stream is closed at the end of the
    // statement, before anybody reads the file.
    void Write(const std::string& bytes) { std::ofstream(File, std::ios::binary) << bytes; }
    static std::string Read(const fs::path& path) {
        std::ifstream in(path, std::ios::binary);
        return {std::istreambuf_iterator<char>(in), {}};
    }
};

TEST_F(XmlFiles, MeanTheSameInEachCountry) {
    TXMLDocument document(L"presets");
    document.AddChild(L"presets").Attributes.Add(L"name", L"plain");
    TXMLFiler::SaveToFile(File, document);
    // Plain ASCII is written without a byte order mark; the first other character brings one, as
    // the next save shows.
    EXPECT_EQ(Read(File).substr(0, 5), "<?xml");

    document.GetRootElement()->Attributes.SetValue(L"name", L"Größe");
    TXMLFiler::SaveToFile(File, document);
    EXPECT_EQ(Read(File),
              "\xEF\xBB\xBF<?xml version=\"1.0\"?>\r\n<!DOCTYPE presets>\r\n<presets name=\"Gr\xC3\xB6\xC3\x9F"
              "e\"/>\r\n");

    // As they were written until now: in the user's code page, also where another encoding is declared
    Write("<?xml version='1.0' encoding='ISO-8859-1'?><!DOCTYPE presets><presets name='Gr\xF6\xDF"
          "e'/>");
    // The first round reads the bytes F6 and DF in the code page, the second reads the UTF-8 that
    // the first has saved. Both must give the same name.
    for (int i = 0; i < 2; i++) {
        TXMLFiler::LoadFromFile(File, document);
        EXPECT_EQ(document.GetRootElement()->Attributes.Value(L"name"), L"Größe");
        TXMLFiler::SaveToFile(File, document);
        // 42 bytes are the mark of 3, the declaration of 38 and the carriage return.
        EXPECT_EQ(Read(File).substr(0, 42), "\xEF\xBB\xBF<?xml version=\"1.0\" encoding=\"utf-8\"?>\r");
    }
    EXPECT_FALSE(exists(Bad));
}

TEST_F(XmlFiles, SetAsideWhatTheyDoNotKnow) {
    // One text cannot be parsed, the other is well formed but has another document name. The
    // second round also finds the ".bad" file of the first and has to replace it.
    for (std::string bytes : {"<!DOCTYPE presets><presets><broken", "<!DOCTYPE snippets><snippets/>"}) {
        Write(bytes);
        TXMLFiler::SaveToFile(File, TXMLDocument(L"presets"));
        EXPECT_EQ(Read(Bad), bytes);
        EXPECT_EQ(Read(File), "<?xml version=\"1.0\"?>\r\n<!DOCTYPE presets>\r\n");
    }
}
