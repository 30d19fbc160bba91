#pragma once
#include "rtl/system/Files.h"
#include "shared/xml/XmlModel.h"

// Reads and writes the XML files of the product: tags, text, CDATA and the five named entities. Comments, instructions
// and the inside of a document type declaration are passed over and not written back.
struct TXMLFiler {
    // Raise EError with the place of a mistake, and the file's name; the document is then empty.
    static void LoadFromText(std::wstring_view text, TXMLDocument&);
    static void LoadFromFile(const TPath&, TXMLDocument&);

    static std::wstring SaveToText(const TXMLDocument&);
    // In UTF-8 with a mark, unless all of it is ASCII. A file there that is no such document is set aside as "name.bad".
    static void SaveToFile(const TPath&, const TXMLDocument&);
};
