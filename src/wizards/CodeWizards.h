#pragma once
#include "refactoring/MemberSorters.h"

// The wizards that the engine calls.
class TCodeWizardTools : public TMemberSorters {
public:
    TCodeWizardTools();
    void RunParenthesesWizard(TModuleEditor&) override;
    void FillTryFinally(TModuleEditor&, const TTextRange&, TSurroundTemplateData&) override;
};
