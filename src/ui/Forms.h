#pragma once
// All that dialogs and tool windows are made of.
#include "ui/controls/Controls.h"
#include "ui/controls/LinkLabel.h"
#include "ui/controls/Splitter.h"
#include "ui/controls/StatusBar.h"
#include "ui/Form.h"
#include "ui/toolbars/ToolBar.h"
#include "ui/views/List.h"
#include "ui/views/Tree.h"

// A form with OK and Cancel below its layout.
class TDialog : public TForm {
public:
    using TForm::TForm;
    TButton Ok{*this, L"OK", mrOk}, Cancel{*this, L"Cancel", mrCancel};
    TBox Body() const override { return Column(Layout, Row(Space, Ok, Cancel)); }
};

// What is wrong with the way a form shows itself; empty for a good one.
std::vector<std::wstring> Faults(TForm& form);
