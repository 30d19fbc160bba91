#pragma once
#include "shared/EngineDefs.h"
#include "ui/Forms.h"

// Edits a list of favourite type names.
class TLWTypePresetsForm : public TDialog {
public:
    TLWTypePresetsForm(TSourceLanguageKind, const TLines& typeNames);
    TLines TypeNames() const { return SplitLines(*Names.Text); }

    TLabel Language{*this, L""};
    TMemo Names{*this, L""};
    TLabel Count{*this, L""};
    TButton Defaults{*this, L"&Defaults"};

    void Update() override;
    void Accept() override;
};

bool EditTypePresets(TLines& typeNames, TSourceLanguageKind);   // false: the user changed his mind
