#pragma once
#include "commands/EditorToolsDataModule.h"
#include "explorer/insight/InsightBars.h"
#include "explorer/views/MemberSearchEdit.h"
#include "ui/Forms.h"
#include "ui/toolbars/Panels.h"
#include "ui/toolbars/ToolDock.h"

// The toolbars that the host shows above its editor.
class TEditorToolsPane : public TForm {
public:
    TEditorToolsPane();

    TToolDock DefaultDock{*this};
    TToolBar StandardEditorTools{DefaultDock, {}};
    TSizingPanel SearchBar{StandardEditorTools, 63, 201};
    TMemberSearchEdit MemberSearch{SearchBar};
    TEditorInsightBar EntityInsight{DefaultDock};

    void Enter() override { StandardEditorTools.Enter(); }   // Tab leads on to its fields, Shift+Tab to the search
    bool Key(TKey) override;

private:
    TRect Inside() const override { return {0, 0, Bounds->Width, Bounds->Height}; }
    void ReturnToEditor();
    static void GiveMenu(TControl& over, TToolBar*);

    TSubject<>::TObserver CommandsObserver{EditorToolsDataModule().OnChange, [this] { UpdateAll(); }};
};
