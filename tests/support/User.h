#pragma once
#include "ui/Forms.h"

// Somebody who uses forms. On real windows all this arrives as messages; without them it calls the control.
class TUser : public TPrompts {
public:
    ~TUser();

    // Shows the form, does the script on it and says how the form was closed.
    int Uses(TForm& form, std::function<void()> script);

    void Click(TControl&);
    void Type(TTextControl&, const std::wstring&);     // all of its text
    void TypeOn(TTextControl&, const std::wstring&);   // at the caret
    void Select(TComboBox&, int index);
    void Key(TForm&, TKey);
    void Drag(TPaintedControl&, TPoint from, TPoint to, TKey held = 0);
    void TypeAhead(TRowView&, const std::wstring&);

    void Click(TPaintedControl& control, TPoint at, TKey held = 0) { Drag(control, at, at, held); }
    void Click(TToolBar&, TAction&);
    void Click(TRowView&, int row, TKey held = 0);
    void Select(TListView& list, int row) { Click(list, row); }
    void Select(TTreeView& tree, TTreeNode& node) { Click(tree, node.Row); }
    void Expand(TTreeView&, TTreeNode&);
    void Chooses(TAction& action) { Desktop->Chosen = &action; }   // in the menu that the next click opens

    void ShowError(const std::wstring& message) override { Errors.push_back(message); }
    std::vector<std::wstring> Errors;   // what was shown to the user
};

TPoint MiddleOf(TRect);
