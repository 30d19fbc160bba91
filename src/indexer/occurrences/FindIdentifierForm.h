#pragma once
#include "ui/Forms.h"

// Asks which identifier to search, and in which direction.
class TFindIdentifierForm : public TDialog {
public:
    explicit TFindIdentifierForm(TLines identifiers);
    TEdit Identifier{*this, {}};
    TListView List{*this, {{L"Identifier", 30}}};   // those that contain what was typed
    TRadioGroup Direction{*this, L"Direction", {L"&Forward", L"&Backward"}, 0, 2};

    bool Key(TKey) override;
    void Accept() override;

private:
    void Filter();
    void GoIntoList(TKey);

    const TLines Identifiers;
};
