#pragma once
#include "shared/EngineDefs.h"
#include "ui/Forms.h"

// Keeps hint directives. A click opens a small dialog below the button, in which the user chooses them.
class THintDirsButton : public TButton {
public:
    explicit THintDirsButton(TControl& owner);
    THintDirectives HintDirectives() const { return Chosen; }
    void SetHintDirectives(THintDirectives);
    void Click() override;

private:
    THintDirectives Chosen;
};

class TLWHintDirsForm : public TDialog {
public:
    explicit TLWHintDirsForm(THintDirectives);
    THintDirectives HintDirectives() const;
    TLabel Explained{*this, L"Compiler Hint directives"};
    TCheckBox DeprecatedBox{*this, L"&deprecated"}, PlatformBox{*this, L"&platform"}, LibraryBox{*this, L"&library"},
        ExperimentalBox{*this, L"&experimental"};
};
