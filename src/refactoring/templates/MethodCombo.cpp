#include "refactoring/templates/MethodCombo.h"

void TMethodCombo::SetChoices(TCreationalWizardData::TChoices choices) {
    Choices = std::move(choices);
    TLines texts;
    for (auto& choice : Choices)
        texts.push_back(choice.Text);
    Items = texts;
    ItemIndex = 0;
    Enabled = texts.size() > 1;
}
