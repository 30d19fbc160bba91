#pragma once
#include "engine/pascal/PascalEditorTool.h"

// Moves the caret between places that belong together: a routine's declaration and its body, overloads, a property and its
// accessors, sections, uses clauses.
class TPascalNavigator : public TPascalEditorTool {
public:
    using TPascalEditorTool::TPascalEditorTool;
    void Navigate(bool down);

private:
    void GotoSection(TCodeItem& section, bool down);
    bool GotoRelated(TMethodItem&);
    bool GotoAccessor(TPropertyItem&, TCodeItem& current, bool implementations);
    void GotoOtherHalf(TCodeItem&);
    void GotoItem(const TCodeItem&);
    void GotoName(const TProcItem&);
    void GotoBody(const TProcItem&);
    void Goto(const TCodeItem& item, TTextPos caret) {
        Editor.EditorInterface->SetScrollPos(item.GetFirstLine(), caret);
    }

    TTextPos Caret;
};
