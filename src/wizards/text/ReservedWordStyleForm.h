#pragma once
#include "ui/Forms.h"
#include "wizards/text/TextTools.h"

class TReservedWordStyleForm : public TDialog {
public:
    explicit TReservedWordStyleForm(const TResWordFmtOptions&);

    TRadioGroup StyleGroup{
        *this, L"Reserved Word Style", {L"&Lower case", L"&Upper case", L"&First letter upper case"}};
    TEdit SampleEdit{*this, L"Sample"};
    TCheckBox DontAskBox{*this, L"&Don't ask me again"};

    void Update() override;
};
bool EditReservedWordStyle(TResWordFmtOptions&);   // false: the user changed his mind
