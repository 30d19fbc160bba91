#pragma once
#include "controls/spelling/SpelledMemo.h"
#include "dialogs/documentation/DocTemplates.h"
#include "ui/controls/FieldColors.h"
#include "ui/Forms.h"

class TDocItem;

// The two edits in which an entity is documented, and their commands.
class TDocEdits {
public:
    TDocEdits(TControl& owner, std::function<TDocMacros()> describe);   // the entity, for templates

    // Shift+Backspace may be a shortcut, and deletes a character where it is none.
    template <class TTextEdit> struct TDocEdit : TTextEdit, TFieldColors {
        TDocEdit(TControl& owner, std::wstring label)
            : TTextEdit(owner, std::move(label)), TFieldColors(static_cast<TControl&>(*this)) {}
        bool Keeps(TKey key) const override { return key != (kShift | kBack) && TTextEdit::Keeps(key); }
    };
    TDocEdit<TEdit> OneLinerEdit;
    TDocEdit<TSpelledMemo> DocMemo;

    void Show(TDocItem* documentation, TDocItem* oneLiner);   // null: it has none
    bool IsModified() const { return DocMemo.Modified || OneLinerEdit.Modified; }
    void Check();   // refuses what can't stand in a comment, and the focus is there
    void Store();   // what the user has changed

    void UseFont(const TFont& usual = {});   // unless the user wants another one for documentation
    void Update();                           // the commands
    TAction CutAction, CopyAction, PasteAction, SelectAllAction, UndoAction;
    TAction DefaultTemplateAction, ParamListAction, MenuToolsAction;
    TAction SpellCheckAction, SpellingOptionsAction;
    TAction ToolsAction;                          // opens the same menu as MenuToolsAction,
    const TToolBar* Bar = nullptr;                // below its button here
    TMenu TextMenu(const TMenu& ofWindow = {});   // with what its window adds to the commands of the clipboard

private:
    void CheckSpelling();
    void Insert(const std::wstring& name, std::optional<TScreenPoint> = {});
    TScreenPoint BelowButton() const;
    TTextControl& Focused();
    bool HasFocus() const { return DocMemo.IsFocused() || OneLinerEdit.IsFocused(); }

    TDocItem *Documentation = nullptr, *OneLiner = nullptr;
    const std::function<TDocMacros()> Describe;
};
