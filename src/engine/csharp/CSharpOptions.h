#pragma once
#include "engine/EditorOptions.h"

enum TCSRippleRenameScope : uint8_t {
    rrsDisabled,     // only the declaration is renamed
    rrsClassifier,   // and what is within the type around it
    rrsNameSpace,
    rrsModule
};

// Where else a name changes when an entity of this kind is renamed.
class TCSharpRippleRenameOptions : public TRippleRenameOptions {
public:
    OPTION(TCSRippleRenameScope, RenameClassifier, rrsModule);
    OPTION(TCSRippleRenameScope, RenameDelegate, rrsModule);
    OPTION(TCSRippleRenameScope, RenameEnum, rrsModule);
    OPTION(TCSRippleRenameScope, RenameEnumValue, rrsModule);
    OPTION(TCSRippleRenameScope, RenameEvent, rrsClassifier);
    OPTION(TCSRippleRenameScope, RenameField, rrsClassifier);
    OPTION(TCSRippleRenameScope, RenameMethod, rrsDisabled);
    OPTION(TCSRippleRenameScope, RenameProperty, rrsDisabled);
    OPTION(bool, RenameStateField, true);   // with its property
    OPTION(bool, WarnTypeParamRename, true);
};

class TCSharpEditorOptions : public TModuleEditorOptions {
public:
    TCSharpEditorOptions();
    OPTION(bool, CompactBlocks, true);        // the opening brace stands behind the heading, not below it
    OPTION(bool, CompactProperties, false);   // an accessor with one statement takes one line
    OPTION(bool, EmptyLineBeforeSetter, false);
    TCSharpRippleRenameOptions& GetRippleRenameOptions() override { return RippleRename; }

private:
    TCSharpRippleRenameOptions RippleRename;
};
void RegisterCSharpOptions();   // at start-up
