#pragma once
#include "ui/Forms.h"

bool IsIdentifier(const std::wstring&);

class TAddFieldDialog : public TDialog {
public:
    TEdit Name{*this, L"&Name:"};
    TComboBox Type{*this, L"&Type:", {L"bool", L"int", L"double", L"std::string"}, 1};
    TRadioGroup Visibility{*this, L"Visibility", {L"&private", L"pr&otected", L"p&ublic"}};
    TCheckBox Static{*this, L"&Static"};
    TCheckBox Constant{*this, L"&Constant expression"};

    TAddFieldDialog();
    void Update() override;
    void Accept() override;
};
