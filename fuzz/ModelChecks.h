/*
 * Checks the links, nesting and line ranges of a parsed model by recursion through its items and
 * regions. CheckExplorer does so twice for a text, with the fragment flag off and on, using a new
 * explorer each time so that nothing carries over.
 */
#pragma once
#include "sourcemodel/ModuleExplorer.h"
#include "Checks.h"

// What must hold for the model of any text.

inline void CheckItem(const TCodeItem& item, int lines) {
    // For an item without a line, where LineNr is -1, only -1 passes, so it can have no prolog
    // either.
    Check(item.PrologLine >= -1 && item.PrologLine <= std::max(item.LineNr, -1), "a prolog stands before its item");
    Check(item.LineNr >= -1 && item.GetEndLine() < lines, "items lie in the text");
    for (auto& child : item.Children) {
        Check(child->Parent == &item, "children know their parent");
        if (child->LineNr >= 0 && item.LineNr >= 0) {
            // A module is let off: its own LineNr may lie below where a child begins.
            Check(item.Kind == ckModule || child->LineNr >= item.LineNr, "children begin in their parent");
            Check(child->GetEndLine() <= item.GetEndLine(), "children end in their parent");
        }
        CheckItem(*child, lines);
    }
    if (auto* routine = dynamic_cast<const TProcItem*>(&item)) {
        Check(!routine->ImplRef || routine->ImplRef->DeclRef == routine, "links go both ways");
        Check(!routine->DeclRef || routine->DeclRef->ImplRef == routine, "links go both ways");
        Check(routine->BeginLineValue <= std::max(routine->BodyEndLineValue, routine->GetEndLine()), "a body ends behind its begin");
    }
}

inline void CheckRegion(const TSourceRegion& region) {
    for (auto& inner : region.Regions) {
        Check(region.Contains(inner->BeginLine, inner->LastLine()), "regions lie in each other");
        CheckRegion(*inner);
    }
}

inline void CheckExplorer(TSourceLanguageKind language, const std::wstring& text) {
    const int lines = int(SplitLines(text).size()) + 1;
    for (bool fragment : {false, true}) {
        auto explorer = NewExplorer(language);
        Check(explorer->Explore(text, fragment), "nobody has aborted");
        CheckItem(*explorer->ModuleItem, lines);
        CheckRegion(explorer->ModuleItem->RootRegion);
        for (auto& message : explorer->Messages.Messages)
            Check(message.Line > 0 && message.Line <= lines && message.Column >= 0, "messages say where");
    }
}
