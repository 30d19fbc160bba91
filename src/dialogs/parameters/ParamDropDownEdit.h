#pragma once
#include "controls/DropDownEdit.h"
#include "sourcemodel/services/ParamLists.h"

// The name of a parameter. Its list offers the parameters that the user has entered before, with all that they were.
class TParamDropDownEdit : public TDropDownEdit {
public:
    TParamDropDownEdit(TControl& owner, std::wstring label);
    void SetLanguage(TSourceLanguageKind);
    TEvent<const TParam&> OnChosen;
    void AcceptText(const std::wstring& declaration) override;

protected:
    const TLines& Names() override;
    const TLines* Labels() override { return &Declarations; }
    std::wstring Suggestion() override { return {}; }

private:
    TSourceLanguageKind Language = lanPascal;
    TLines KnownNames, Declarations;
};

TLines& ParamHistory(TSourceLanguageKind);   // declarations, the latest first
