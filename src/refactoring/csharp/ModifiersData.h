#pragma once
#include "shared/Editable.h"
#include "sourcemodel/languages/CSharpModifiers.h"

// Asks which modifiers several members get, and which they lose.
class TModifiersData : public TEditable {
public:
    TEditorKind EditorKind() const override { return ekCSharpModifiers; }
    std::vector<TPublished> Published() override { return {}; }

    TCodeItemKind OwnerKind = ckClass;   // of the members
    TModifiers Values, Mask;             // those in the mask change
};
