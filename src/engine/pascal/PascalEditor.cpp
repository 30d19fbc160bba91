#include "engine/pascal/PascalEditor.h"
#include "rtl/Indents.h"

IPascalModuleEditor& PascalEditorOf(TModuleEditor* editor) {
    static IPascalModuleEditor none;
    auto* pascal = dynamic_cast<TPascalModuleEditor*>(editor);
    return pascal ? *pascal : none;
}

int TPascalModuleEditor::FindRoutineInsertLine(const TCodeItem&) const { return 0; }
int TPascalModuleEditor::FindDeclarationInsertLine(const TCodeItem&, bool) const { return 0; }
int TPascalModuleEditor::FindImplementationInsertLine(const TCodeItem&) const { return 0; }

int TPascalModuleEditor::GetDesignInfoLine() const {
    auto* design = dynamic_cast<TDFMModuleDesignInfo*>(GetModule().DesignInfo());
    return design ? design->Line : -1;
}

int TPascalModuleEditor::InsertItemDeclaration(TCodeItem&, int, const TLines&) { NotImplemented(); }
int TPascalModuleEditor::InsertImplementation(TProcItem&, int, const TLines&, const std::wstring&) { NotImplemented(); }
int TPascalModuleEditor::InsertRoutine(TProcItem&, int, const TLines&, const TLines&) { NotImplemented(); }
void TPascalModuleEditor::RewriteDeclaration(TCodeItem&) { NotImplemented(); }
std::wstring TPascalModuleEditor::DefaultRoutineBody(const TProcItem&) const { return {}; }
void TPascalModuleEditor::CopyDeclarationToImplementation(const TProcItem&, TProcItem&) {}

bool TPascalModuleEditor::BodyHasCode(const TProcItem&) const { return true; }
std::unique_ptr<TProcItem> TPascalModuleEditor::ParseRoutineCopy(const TProcItem&) const { NotImplemented(); }

TItemList TPascalModuleEditor::CollectUnitRoutines(const TCodeItem& container) {
    TItemList routines;
    for (auto& child : container.Children)
        if (child->Kind == ckProcedure && child->LineNr >= 0) routines.push_back(child.get());
    return routines;
}

std::unique_ptr<TBasePrologEditor> TPascalModuleEditor::CreatePrologEditor(TCodeItem& item) {
    return std::make_unique<TBasePrologEditor>(*this, item);
}

std::optional<TTextRange> TPascalModuleEditor::GetMethodBodyRange() { return {}; }

bool TPascalModuleEditor::FindType(const std::wstring& name, TCodeItems kinds, std::wstring& moduleName) {
    return TModuleEditor::FindType(name, kinds, moduleName);
}

void TPascalModuleEditor::SortSelectedMembers(const TItemList&) {
    Prompts().ShowMessage(L"Sorting selected members is only available for C#");
}

void TPascalModuleEditor::ApplyParamChange(TParamWizardData&, TProcItem&) { NotImplemented(); }

bool TPascalModuleEditor::RunLanguageBlockWizard(const std::wstring& name, const TDictionary& macros, TSurroundTemplateData& data,
                                                 const TTextRange& range) {
    return TModuleEditor::RunLanguageBlockWizard(name, macros, data, range);
}
