#pragma once
#include "shared/Editable.h"
#include <functional>
#include <map>

// Knows the dialog for each editor kind. The dialogs register themselves at start-up.
class TEditorFactory {
public:
    using TEditor = std::function<bool(TEditable&)>;   // true: the user confirmed

    void RegisterEditor(TEditorKind, TEditor);   // a kind that has one keeps it
    void UnregisterEditor(TEditorKind kind) { Editors.erase(kind); }
    bool Edit(TEditable&) const;

private:
    std::map<TEditorKind, TEditor> Editors;
};

TEditorFactory& EditorFactory();
