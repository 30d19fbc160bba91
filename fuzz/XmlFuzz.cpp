// A document that could be read is written so that it reads the same.
#include "rtl/text/Text.h"
#include "shared/xml/XmlFiles.h"
#include <cstdlib>

extern "C" int LLVMFuzzerTestOneInput(const char* data, size_t size) {
    TXMLDocument document, again;
    try {
        TXMLFiler::LoadFromText(Wide({data, size}), document);
    } catch (const EError&) {
        return 0;
    }
    auto text = TXMLFiler::SaveToText(document);
    TXMLFiler::LoadFromText(text, again);
    if (TXMLFiler::SaveToText(again) != text) abort();
    return 0;
}
