#pragma once
#include "engine/pascal/PascalEditor.h"

// The base of what borrows a Pascal editor for one run.
class TPascalEditorTool : public TModuleEditorTool {
public:
    explicit TPascalEditorTool(TPascalModuleEditor& editor) : TModuleEditorTool(editor) {}

protected:
    TPascalModuleEditor& Pascal() const { return static_cast<TPascalModuleEditor&>(Editor); }
};
