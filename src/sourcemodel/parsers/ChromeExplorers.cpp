#include "sourcemodel/parsers/ChromeExplorers.h"
#include "sourcemodel/parsers/PascalImplementations.h"
#include "sourcemodel/parsers/PascalParser.h"

void TChromeModuleExplorer::DoExplore(const std::wstring& text, bool fragment) {
    TPascalParser parser(*this, text);
    if (IgnoresComments) parser.IgnoreComments();
    parser.ReadModule(fragment, PrivateModuleScope);
    LinkImplementations(*ModuleItem, Messages);
}

void TChromeModuleExplorer::ParseProcBody(TProcItem* routine, const std::wstring& text) {
    if (!routine || routine->ImplRef || routine->LineNr < 0) return;
    ModuleItem = std::make_unique<TModuleItem>();
    try {
        TPascalParser(*this, text).ReadLocals(*routine);
    } catch (EParseAborted) {}
}
