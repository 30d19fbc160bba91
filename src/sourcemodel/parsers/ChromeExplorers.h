#pragma once
#include "sourcemodel/parsers/ModuleExplorer.h"

// The parser of all Pascal sources, whether they are written for Chrome or for Delphi.
class TChromeModuleExplorer : public TModuleExplorer {
public:
    // Pieces of a module don't say themselves which of the two they speak
    explicit TChromeModuleExplorer(const TSourceLanguage& ofPieces = Delphi())
        : TModuleExplorer(lanPascal), OfPieces(ofPieces) {}

    // Texts are pieces of an implementation part
    void SetPrivateModuleScope(bool value) { PrivateModuleScope = value; }

    // Gives a routine its local declarations, which a module's model does not have. The text is the module's.
    void ParseProcBody(TProcItem* routine, const std::wstring& text);

protected:
    void DoExplore(const std::wstring& text, bool fragment) override;

private:
    const TSourceLanguage& OfPieces;
    bool PrivateModuleScope = false;
};
