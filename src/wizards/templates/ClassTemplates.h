#pragma once
#include "engine/editor/ModuleEditor.h"
#include "ui/Actions.h"

// Members that the user has saved from a class, to give them to other classes. Each template is a source file. All products
// of the maker know the registered ones, by a name and a page of their menus.

struct TClassTemplate {
    std::wstring Name, FileName;
    std::wstring Page;   // empty: none of its own
};

class TCodeTemplateRegistry {
public:
    static std::optional<TClassTemplate> GetTemplate(const std::wstring& name);
    static std::vector<TClassTemplate> GetTemplates();
    static std::vector<TClassTemplate> GetTemplates(TSourceLanguageKind);
    static TLines GetPages();
    static void RegisterTemplate(TClassTemplate);   // asks before it replaces one of that name
    static void UnregisterTemplate(const std::wstring& name);
};

// Menus of the registered templates. Whoever shows one says what happens with the file of the chosen template.
using TOnTemplateFile = std::function<void(const std::wstring& fileName)>;
TMenu ApplyTemplateMenu(TSourceLanguageKind, const TOnTemplateFile& apply);
TMenu OpenTemplateMenu(TSourceLanguageKind, const TOnTemplateFile& open);
TMenu UnregisterTemplateMenu(TSourceLanguageKind);

void CreateClassTemplate(TModuleEditor&, TClassItem&, const TItemList& members);   // of these, in a file he names
void RegisterTemplateFile(TSourceLanguageKind);                                    // one that he chooses
