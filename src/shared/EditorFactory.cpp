#include "shared/EditorFactory.h"
#include "rtl/system/Services.h"

TEditorFactory& EditorFactory() {
    static TEditorFactory factory;
    return factory;
}

void TEditorFactory::RegisterEditor(TEditorKind kind, TEditor editor) { Editors.emplace(kind, std::move(editor)); }

bool TEditorFactory::Edit(TEditable& object) const {
    if (auto at = Editors.find(object.EditorKind()); at != Editors.end()) return at->second(object);
    Prompts().ShowMessage(L"No editor found for this entity. Default properties will be used.");
    return true;
}

bool TEditable::Edit() { return EditorFactory().Edit(*this); }
