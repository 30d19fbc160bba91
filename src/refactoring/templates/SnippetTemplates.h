#pragma once
#include "engine/EngineServices.h"

// Macros and code snippets for the engine.
class TSnippetTemplates : public TTemplates {
public:
    std::wstring ExpandMacros(const std::wstring& text, const TDictionary& macros) override;
    std::wstring GetSnippetCode(TSourceLanguageKind, const std::wstring& typeName, const std::wstring& name) override;
};
