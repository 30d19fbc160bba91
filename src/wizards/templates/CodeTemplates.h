#pragma once
#include "refactoring/templates/SnippetTemplates.h"

class TEmbraceSnippet;

// The user's templates, for everybody who edits code: chosen in a menu or named, and then with values for their macros.
class TCodeTemplates : public TSnippetTemplates {
public:
    bool SelectTemplate(const TTemplateRequest&, TSurroundTemplateData&) override;
    bool ApplyTemplate(const std::wstring& fullName, const TTemplateRequest&, TSurroundTemplateData&) override;
    std::optional<TSurroundTemplateData> FindTemplate(TTemplateStore, const std::wstring& fullName,
                                                      TSourceLanguageKind) override;
    bool EditTemplateStore(TTemplateStore) override;
    bool EditMultiLineTemplate(TSurroundTemplateData&) override;
    TLines ExpandClassTemplate(const std::wstring& fileName, const TDictionary& macros) override;
};
