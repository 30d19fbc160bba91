#pragma once
#include "ui/Forms.h"

enum TMsgDlgType { mtWarning, mtError, mtInformation, mtConfirmation };

// A question with a button for each of the results, and a check box: "Don't ask me again" if it has no text of its own.
// Returns the result, and in "checked" what the user made of the box. The first result is the default one.
int CondMessageDlg(const std::wstring& message, TMsgDlgType, const std::vector<int>& results, bool& checked,
                   const std::wstring& checkCaption = {}, const std::wstring& caption = {});
