/*
 * Connects the engine's wizard calls to the code for parentheses and try-finally blocks;
 * constructing the object also adds the try-finally snippets to the Pascal ones.
 */
#include "wizards/CodeWizards.h"
#include "refactoring/templates/CodeSnippets.h"
#include "wizards/blocks/Parentheses.h"
#include "wizards/blocks/TryFinally.h"

TCodeWizardTools::TCodeWizardTools() { AddTryFinallySnippets(CodeSnippets(lanPascal)); }

void TCodeWizardTools::RunParenthesesWizard(TModuleEditor& editor) { SelectExpression(editor); }

void TCodeWizardTools::FillTryFinally(TModuleEditor& editor, const TTextRange& range, TSurroundTemplateData& data) {
    ::FillTryFinally(editor, range, data);
}
