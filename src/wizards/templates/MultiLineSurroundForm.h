#pragma once
#include "engine/EngineServices.h"
#include "ui/Forms.h"

// Asks what is to stand before and behind each of the selected lines.
class TLWMultiLineSurroundTemplateForm : public TDialog {
public:
    TLWMultiLineSurroundTemplateForm();

    THistoryCombo Before{*this, L"Text to insert &before each line", L"MultiLinePrefix"};
    THistoryCombo Behind{*this, L"Text to insert &after each line", L"MultiLineSuffix"};
    TCheckBox ToString{*this, L"&Convert existing lines to string", true};
};

bool AskMultiLineSurround(TSurroundTemplateData&);   // false: the user changed his mind
