#pragma once
#include "rtl/settings/Properties.h"

// The dialogs that edit an object.
enum TEditorKind : uint8_t {
    ekNone,
    // of entities
    ekProcedure,
    ekPascalClass,
    ekField,
    ekMethod,
    ekProperty,
    ekResClause,
    ekModule,
    ekDelegate,
    ekCSharpMethod,
    ekCSharpProperty,
    ekCSharpClass,
    ekCSharpDelegate,
    ekEvent,
    ekCSharpEvent,
    ekIndexerTemplate,
    // of commands
    ekParameterWizard,
    ekRenameScope,
    ekCreationalWizard,
    ekPastePrototype,
    ekInterfaceWizardOptions,
    ekCSharpModifiers,
    // of settings
    ekCodeSnippet,
    ekCodeSnippetType
};

// An object that a dialog can edit. Which one, its editor kind tells.
class TEditable : public TPersistent {
public:
    virtual TEditorKind EditorKind() const { return ekNone; }
    bool Edit();   // in its dialog; true: the user confirmed
};
