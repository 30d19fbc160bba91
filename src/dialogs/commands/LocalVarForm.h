#pragma once
#include "controls/TypeNameEdit.h"
#include "engine/EditData.h"
#include "ui/Forms.h"

// The name and type of a local variable that a command is about to declare, and the statement that gives it a value.
class TLWLocalVarEditorForm : public TDialog {
public:
    explicit TLWLocalVarEditorForm(const TLocalVarData&);
    void Store(TLocalVarData&) const;

    TEditCombo NameEdit{*this, L"&Name"};
    TTypeNameEdit TypeEdit{*this, L"&Type name"};
    TCheckBox InitializerBox{*this, L"&Initialize"};
    TEdit InitializerEdit{*this, {}};

    void Update() override;
    void Accept() override;

private:
    void CheckNames();
    const TSourceLanguageKind Language;
};
bool EditLocalVar(TLocalVarData&);   // false: the user changed his mind
