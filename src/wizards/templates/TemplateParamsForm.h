#pragma once
#include "shared/text/Dictionary.h"
#include "ui/Forms.h"

// Asks what shall stand for the parameters of a template: the user writes it over their names.
class TLWTemplateMacroForm : public TDialog {
public:
    explicit TLWTemplateMacroForm(const TDictionary& params);   // their names, each with a description
    TDictionary GetParameters() const;                          // their names, each with what the user has written

    TListView List{*this, {{L"Parameter", 24}, {L"Description", 30}}};
    TAction EditItem{*this, L"Edit item", kCtrl | 'E', [this] { List.EditLabel(); }};

    bool Key(TKey) override;

private:
    TAction EditByF2{*this, {}, kF2, [this] { List.EditLabel(); }};
    const TDictionary Params;
};

bool AskTemplateParams(TDictionary& params);   // false: the user changed his mind
