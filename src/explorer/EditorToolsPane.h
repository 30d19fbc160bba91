#pragma once
#include "commands/EditorToolsDataModule.h"
#include "ui/Forms.h"
#include "ui/toolbars/ToolDock.h"

// The toolbars that the host shows above its editor.
class TEditorToolsPane : public TForm {
public:
    TEditorToolsPane();

    TToolDock DefaultDock{*this};
    TToolBar StandardEditorTools;

    void Enter() override { StandardEditorTools.Enter(); }   // there is nothing else that could use the keys
    bool Key(TKey) override;

private:
    TRect Inside() const override { return {0, 0, Bounds->Width, Bounds->Height}; }
    void MakeMenus();

    TSubject<>::TObserver CommandsObserver{EditorToolsDataModule().OnChange, [this] { UpdateAll(); }};
};
