#pragma once
#include "shared/text/TextCompletion.h"
#include "shared/text/TextPlaces.h"
#include "ui/Actions.h"

// What controls have in common into which text is typed.
class TTextControl : public TControl {
public:
    using TControl::TControl;
    struct TSelection {   // the caret, where both ends are equal
        int Start = 0, End = 0;
        bool operator==(const TSelection&) const = default;
    };
    TProperty<TSelection, TAspect::Selection> Selection{*this};
    TProperty<bool, TAspect::ReadOnly> ReadOnly{*this};
    std::wstring Cue;                      // greyed text while it is empty
    int MaxLength = 0;                     // 0: any
    bool Grows = true;                     // takes the room beside it
    const TLines* Completions = nullptr;   // completes what is typed at the end by one of these
    bool CaseSensitive = false;            // in that

    bool Modified = false;                                           // by the user, since the program gave it its text
    void Type(const std::wstring& text) { Type(text, Selection); }   // the user has made the text read so
    void Type(std::wstring text, TSelection);                        // and this is selected now
    void Insert(const std::wstring& text);   // the user has typed or pasted it in place of the selection
    void CopyToClipboard() const { Clipboard().SetText(SelectedText()); }
    void CutToClipboard();
    void PasteFromClipboard();
    bool CanUndo() const { return Window && Window->CanUndo(); }   // only windows remember what was typed
    void Undo();
    bool IsTyping() const { return Typing; }   // the text changes by the user's hand, who may want to undo that
    bool Char(wchar_t) override;               // completes
    bool Key(TKey) override;                   // Alt+Right takes one more word of a completion, Alt+Left gives one back
    bool Keeps(TKey) const override;
    void SelectAll() { Selection = {0, int(Text->size())}; }
    std::wstring SelectedText() const;
    std::wstring Typed() const;   // the text without what a completion has added, as long as that is selected

    virtual bool Types() const { return !ReadOnly; }   // can be typed into
    // As it is inserted from the clipboard
    virtual std::wstring Pasted(const std::wstring& text) const { return text; }
    bool TabStop() const override { return true; }
    void Changed(TAspect) override;

protected:
    virtual std::optional<TEditText> Complete(const TEditText&, wchar_t typed) const;
    virtual void OnTyped() {}   // the text is new, and nobody has heard of it yet

private:
    bool Typing = false;
    TEditText Completed;   // as the last completion has left it
};

// Controls may stand in its right end: they are its Layout.
class TEdit : public TTextControl {
public:
    TEdit(TControl& owner, std::wstring label) : TTextControl(&owner, {}, std::move(label)) {}
    int Chars = 30;
    TTextPos CaretPos() const;
    void SetCaretPos(TTextPos);
    TRect Inside() const override;
    TNeed Need() const override;
};

// Lines of text, each with CR LF.
class TMemo : public TEdit {
public:
    using TEdit::TEdit;
    int Lines = 5;   // so many can always be seen
    bool WordWrap = true;
    bool WantTabs = false;
    bool Rich = false;   // for long texts: many steps to undo, no limit
    // A rich one underlines these as mistakes: asked for the pieces between two places whenever they are painted. The right
    // button sets the caret there.
    std::function<std::vector<TSelection>(int start, int end)> Mistakes;
    bool Keeps(TKey) const override;
    TRect Inside() const override { return {}; }
    TNeed Need() const override;
};

class TSpinEdit : public TEdit {
public:
    TSpinEdit(TControl& owner, std::wstring label, int min, int max, int value = 0);
    ~TSpinEdit();
    int Min, Max;
    int Increment = 1;   // of an arrow
    int Value() const;   // the nearest allowed one to what was typed
    void SetValue(int);
    void Step(int by);   // so many increments, by the user
    bool Key(TKey) override;

private:
    class TArrows;
    std::unique_ptr<TArrows> Arrows;
};

// Takes the next key as its value, whatever it does elsewhere. Space clears it. So do Backspace and Delete, which are a value
// as well where there is none.
class THotKeyEdit : public TEdit {
public:
    THotKeyEdit(TControl& owner, std::wstring label);
    TKey HotKey() const { return Pressed; }
    void SetHotKey(TKey);
    bool Key(TKey) override;
    bool Keeps(TKey) const override { return false; }

private:
    TKey Pressed = 0;
};
