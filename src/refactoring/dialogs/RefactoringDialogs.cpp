#include "refactoring/dialogs/RefactoringDialogs.h"
#include "refactoring/dialogs/FieldToPropertyForm.h"
#include "refactoring/dialogs/InterfaceWizardForm.h"
#include "refactoring/dialogs/PastePrototypeForm.h"
#include "refactoring/dialogs/RenameScopeForm.h"
#include "shared/EditorFactory.h"

bool TRefactoringDialogs::FieldToProperty(TFieldToPropertyOptions& options) { return AskFieldToProperty(options); }

void RegisterRefactoringDialogs() {
    EditorFactory().RegisterEditor(ekRenameScope, EditRenameScope);
    EditorFactory().RegisterEditor(ekPastePrototype, EditPastePrototype);
    EditorFactory().RegisterEditor(ekInterfaceWizardOptions, EditInterfaceWizardOptions);
}
