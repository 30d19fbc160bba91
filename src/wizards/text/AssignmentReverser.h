#pragma once
#include "engine/editor/EditorTools.h"

// Exchanges the sides of all assignments on the selected lines, or on that of the caret. Anything else there is refused.
class TAssignmentReverser : public TModuleEditorWizard {
public:
    using TModuleEditorWizard::TModuleEditorWizard;
    void Execute() override;
};
