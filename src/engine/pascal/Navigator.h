#pragma once
#include "engine/pascal/PascalEditor.h"

// Moves the caret between places that belong together: a routine's declaration and its body, overloads, a property and its
// accessors, sections, uses clauses.
class TPascalNavigator : public TModuleEditorTool {
public:
    explicit TPascalNavigator(TPascalModuleEditor& editor) : TModuleEditorTool(editor) {}
    void Navigate(bool down);
};
