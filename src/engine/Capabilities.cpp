#include "engine/Capabilities.h"
#include "engine/editor/ModuleEditor.h"

void IModuleEditor::Missing() { throw EZERavuvException(L"This function is not implemented"); }

template <class T> static T& CapabilityOf(TModuleEditor* editor) {
    static T none;
    auto* capable = dynamic_cast<T*>(editor);
    return capable ? *capable : none;
}

IClassModuleEditor& ClassEditorOf(TModuleEditor* editor) { return CapabilityOf<IClassModuleEditor>(editor); }
IRefactoringModuleEditor& RefactoringEditorOf(TModuleEditor* editor) {
    return CapabilityOf<IRefactoringModuleEditor>(editor);
}
IEntityInsightEditor& EntityInsightEditorOf(TModuleEditor* editor) {
    return CapabilityOf<IEntityInsightEditor>(editor);
}
