#pragma once
#include "ui/Forms.h"

class TDocItem;

// The two edits in which an entity is documented, and their commands.
class TDocEdits {
public:
    explicit TDocEdits(TControl& owner);

    TEdit OneLinerEdit;
    TMemo DocMemo;

    void Show(TDocItem* documentation, TDocItem* oneLiner);   // null: it has none
    bool IsModified() const { return DocMemo.Modified || OneLinerEdit.Modified; }
    void Check();   // refuses what can't stand in a comment, and the focus is there
    void Store();   // what the user has changed

    void UseFont();   // as the user wants it for documentation
    void Update();    // the commands
    TMenu TextMenu();

private:
    TTextControl& Focused();
    bool HasFocus() const { return DocMemo.IsFocused() || OneLinerEdit.IsFocused(); }

    TDocItem *Documentation = nullptr, *OneLiner = nullptr;
    TAction CutAction, CopyAction, PasteAction, SelectAllAction, UndoAction;
};
