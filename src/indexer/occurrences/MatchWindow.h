#pragma once
#include "engine/text/EditorInterface.h"
#include "indexer/occurrences/MatchSteps.h"
#include "shared/Timers.h"
#include "ui/Forms.h"

// Stands at the caret while the user steps through the occurrences of an identifier, and says which one it is. It never has
// the focus, and goes when he turns to something else.
class TIdentFindMatchForm : public TForm {
public:
    TIdentFindMatchForm();
    ~TIdentFindMatchForm();
    void ShowStep(const TSearchStep&, std::optional<TScreenPoint> caret);
    std::wstring Reading() const;   // of its lines above the matches
    TNeed Need() const override;

    TListView Context{*this, {{L"#", 5}, {L"Line", 6}, {L"Source", 50}}};   // this match and those around it

private:
    class TSummary;
    const std::unique_ptr<TSummary> Summary;
    void FillContext(const TSearchStep&);
    void MakeMenu();
    void FitSize();
    TPoint PlaceFor(std::optional<TScreenPoint> caret) const;

    TAction ShowContext{*this, L"Show context", 0, [this] { Toggle(ShowContext); }};
    TAction ShowHeaders{*this, L"Show context headers", 0, [this] { Toggle(ShowHeaders); }};
    void Toggle(TAction&);
    std::vector<TTextPos> Places;   // of the rows
    int Length = 0;                 // of the identifier
    TOneShotTimer HideTimer{[this] { Hide(); }};
};
