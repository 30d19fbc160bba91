#pragma once
#include "engine/editor/ModuleEditor.h"

// The base of what borrows a module editor for one run: wizards, extractors, movers.
class TModuleEditorTool {
public:
    explicit TModuleEditorTool(TModuleEditor& editor) : Editor(editor) {}
    virtual ~TModuleEditorTool() = default;

protected:
    TModuleEditor& Editor;
};

// A command on a whole module that is run by its name.
class TModuleEditorWizard : public TModuleEditorTool {
public:
    using TModuleEditorTool::TModuleEditorTool;
    virtual void Execute() = 0;
};

struct TWizardClass {
    std::wstring Name;   // such as "TExpandTabsWizard"
    TSet<TSourceLanguageKind> SupportedLanguages;
    std::unique_ptr<TModuleEditorWizard> (*Create)(TModuleEditor&);
};
void RegisterModuleEditorWizard(TWizardClass);   // at start-up; a name that is taken keeps its class
const TWizardClass* FindWizardClass(std::wstring_view name);

TLines PrologLines(const TCodeItem&, const TLines& source);
