#pragma once
#include "engine/editor/EditorTools.h"

// The string literals of a Pascal module become constants, or their lines get marks. The user decides about each.
class TModuleResStrWizard : public TModuleEditorWizard {
public:
    using TModuleEditorWizard::TModuleEditorWizard;
    void Execute() override;
};
