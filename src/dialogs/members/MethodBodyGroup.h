#pragma once
#include "engine/EditData.h"
#include "refactoring/templates/SnippetCombo.h"
#include "ui/Forms.h"

std::wstring MethodTitle(const TMethodInfoItem&);   // of its dialog

// What a method's dialog asks about its body: the code of a new one, where it goes, and what becomes of extracted code.
class TMethodBodyGroup : public TGroupBox {
public:
    TMethodBodyGroup(TForm&, const TMethodInfoItem&, TLines extractModes);
    void StoreToItem(TMethodInfoItem&) const;
    bool NeedsBody = true;   // as the dialog's other choices are now

    TSnippetCombo ImplementationCombo;
    TCheckBox AddTodoItemBox{*this, L"Add ToDo item"};
    TLabel ExtractMethodLbl{*this, L"How should E&xtract Method treat extracted code in original method."};
    TComboBox ExtractMethodCombo;
    TComboBox InsertionModeCombo{*this, L"Insertion position"};

    void Update() override;

private:
    const TMethodDialogMode Mode;
    const bool IsCSharp, HasBody;
    bool NeededBody;
};
