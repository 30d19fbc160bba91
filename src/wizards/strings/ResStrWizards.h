#pragma once
#include "engine/editor/EditorTools.h"
#include "wizards/strings/ResStrOptions.h"

// The string, number or expression at the caret becomes a constant.
class TConvertConstWizard : public TModuleEditorWizard {
public:
    using TModuleEditorWizard::TModuleEditorWizard;
    void Execute() override;
};

// The string at the caret becomes a resource string.
class TCurTokenResStrWizard : public TModuleEditorWizard {
public:
    using TModuleEditorWizard::TModuleEditorWizard;
    void Execute() override;
};
