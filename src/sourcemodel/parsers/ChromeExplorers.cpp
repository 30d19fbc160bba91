#include "sourcemodel/parsers/ChromeExplorers.h"
#include "sourcemodel/parsers/PascalImplementations.h"
#include "sourcemodel/parsers/PascalParser.h"

void TChromeModuleExplorer::DoExplore(const std::wstring& text, bool fragment) {
    const auto read = [&](std::optional<TMissingEnd> missingEnd) {
        ModuleItem->SetLanguage(&OfPieces);
        TPascalParser parser(*this, text);
        return parser.ReadModule(fragment, PrivateModuleScope, missingEnd);
    };
    if (!read({}) && !fragment)
        if (const auto missingEnd = FindMissingEnd(*ModuleItem, text)) {
            Begin();
            read(missingEnd);
        }
    LinkImplementations(*ModuleItem, Messages);
}

void TChromeModuleExplorer::ParseProcBody(TProcItem* routine, const std::wstring& text) {
    if (!routine || routine->ImplRef || routine->LineNr < 0) return;
    ModuleItem = std::make_unique<TModuleItem>();
    try {
        TPascalParser(*this, text).ReadLocals(*routine);
    } catch (EParseAborted) {}
}
