#include "refactoring/templates/SnippetTemplates.h"
#include "refactoring/templates/CodeSnippets.h"
#include "refactoring/templates/Macros.h"

std::wstring TSnippetTemplates::ExpandMacros(const std::wstring& text, const TDictionary& macros) {
    return ::ExpandMacros(text, macros);
}

std::wstring TSnippetTemplates::GetSnippetCode(TSourceLanguageKind language, const std::wstring& typeName,
                                               const std::wstring& name) {
    return CodeSnippets(language).GetSnippetCode(typeName, name);
}
