#include "explorer/Explorers.h"
#include "explorer/ExplorerForm.h"

// It outlives the product: forms may go after it has ended.
TExplorers& Explorers() {
    static TExplorers explorers;
    return explorers;
}

void TExplorers::Use(TLWExplorerForm& form) {
    Remove(form);
    Add(form);
}

void TExplorers::LocateEditorPos() {
    if (auto* form = Last()) form->Happened([=] { form->LocateEditorPos(TLWExplorerForm::TLocate::Command); });
}

void TExplorers::FocusMemberSearch(bool wholeModule) {
    if (auto* form = Last()) form->Happened([=] { form->FocusMemberSearch(wholeModule); });
}

void TExplorers::TakeName() {
    if (auto* form = Last()) form->TakeName();
}
