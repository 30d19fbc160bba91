#pragma once
#include "engine/EditorOptions.h"

// Where else a name changes when a type or a member is renamed.
class TLWQRippleRenameOptions : public TRippleRenameOptions {
public:
    OPTION(TPascalMemberRenameScope, MethodRenameScope, mrsClass);   // which the user is asked to confirm
    OPTION(TPascalMemberRenameScope, PropertyRenameScope, mrsClass);
    OPTION(bool, RenameClassInUnit, true);
    OPTION(bool, RenameFieldInMethods, true);
    OPTION(bool, RenameFieldInPropAccess, true);
};

class TPascalEditorOptions : public TModuleEditorOptions {
public:
    TPascalEditorOptions() : TModuleEditorOptions(lanPascal) {}
    // Units that are added to the interface leave the uses clause of the implementation.
    OPTION(TFeatureConfirmationMode, RemoveModuleFromImplUses, afmConfirm);
    OPTION(bool, PasteClassInsertsType, true);   // "type" stands above pasted types even where others precede them
    TLWQRippleRenameOptions& GetRippleRenameOptions() override { return RippleRename; }

private:
    TLWQRippleRenameOptions RippleRename;
};
void RegisterPascalOptions();   // at start-up
