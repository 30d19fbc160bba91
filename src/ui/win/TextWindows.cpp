// Edits, memos and combo boxes: whatever holds an edit window of the system.
#include "ui/controls/FieldColors.h"
#include "ui/win/RichText.h"
#include "ui/win/Window.h"
#include <algorithm>
#include <richedit.h>
#include <windowsx.h>

namespace {

// Knows where the caret is, and asks the control before a character is typed.
class TEditWindow {
public:
    TEditWindow(TTextControl& control, HWND edit, bool oneCharLineEnds = false)
        : Control(control), Edit(edit), Short(oneCharLineEnds) {}

    // True: the message is dealt with.
    bool Before(UINT message, WPARAM w) {
        switch (message) {
        case WM_GETDLGCODE: ReadSelection(); return false;
        case WM_CHAR: ReadSelection(); return Control.Char(wchar_t(w));
        case WM_PASTE: {
            auto text = Clipboard().Text();
            if (text && Control.Pasted(*text) == *text) return false;
            if (text) Replace(Control.Pasted(*text));
            return true;
        }
        case WM_CONTEXTMENU:
            if (!Control.Menu.empty() || Control.OnMenu) return false;
            OpenMenu();
            return true;
        default: return false;
        }
    }
    void After(UINT message) {
        if (message >= WM_KEYFIRST && message <= WM_KEYLAST) ReadSelection();
        if (message >= WM_MOUSEFIRST && message <= WM_MOUSELAST && message != WM_MOUSEMOVE) ReadSelection();
        // Another text has lost it. But while the window is made, the control knows better.
        if (message == WM_SETTEXT && Control.Window) ReadSelection();
    }

    // The text alone, which a rich edit would not leave at
    void Paste() {
        if (!Control.Types()) return;
        ReadSelection();
        Control.PasteFromClipboard();
    }

    void ReadSelection() { Control.Selection = SelectionIn(Control.Text); }
    void ReadTyped() {
        auto text = TextOf(Edit);
        if (text == *Control.Text) return;
        const auto selection = SelectionIn(text);
        Control.Type(std::move(text), selection);
    }
    // Only what differs is replaced: then the user can undo it, and nothing scrolls away.
    void ShowTyped() {
        std::wstring shown = TextOf(Edit);
        auto& text = *Control.Text;
        if (shown == text) return;
        size_t shorter = std::min(shown.size(), text.size()), start = 0, rest = 0;
        while (start < shorter && shown[start] == text[start])
            start++;
        while (rest < shorter - start && shown[shown.size() - rest - 1] == text[text.size() - rest - 1])
            rest++;
        SendMessageW(Edit, EM_SETSEL, WPARAM(Theirs(shown, int(start))), Theirs(shown, int(shown.size() - rest)));
        Replace(text.substr(start, text.size() - rest - start));
        ShowSelection();
    }
    void ShowSelection() {
        auto [start, end] = *Control.Selection;
        SendMessageW(Edit, EM_SETSEL, WPARAM(Theirs(Control.Text, start)), Theirs(Control.Text, end));
    }

private:
    TTextControl::TSelection SelectionIn(const std::wstring& text) const {
        DWORD start = 0, end = 0;
        SendMessageW(Edit, EM_GETSEL, WPARAM(&start), LPARAM(&end));
        return {Ours(text, int(start)), Ours(text, int(end))};
    }
    void Replace(const std::wstring& text) { SendMessageW(Edit, EM_REPLACESEL, true, LPARAM(text.c_str())); }

    // Undo, Cut, Copy, Paste and Select all, as in every edit.
    void OpenMenu() {
        SetFocus(Edit);   // which may select the text
        ReadSelection();
        auto send = [this](UINT message, LPARAM l = 0) { return [=, this] { SendMessageW(Edit, message, 0, l); }; };
        TItem undo(L"&Undo", send(WM_UNDO)), cut(L"Cu&t", send(WM_CUT)), copy(L"&Copy", send(WM_COPY)),
            paste(L"&Paste", send(WM_PASTE));
        TItem all(L"Select &all", send(EM_SETSEL, -1));
        bool selected = Control.Selection->Start != Control.Selection->End, combo = dynamic_cast<TComboBox*>(&Control);
        undo.Action->Enabled = SendMessageW(Edit, EM_CANUNDO, 0, 0);
        copy.Action->Enabled = selected;
        cut.Action->Enabled = selected && Control.Types();
        paste.Action->Enabled = Control.Types() && IsClipboardFormatAvailable(CF_UNICODETEXT);
        TMenu menu = combo ? TMenu{cut, copy, paste, Line, all} : TMenu{undo, Line, cut, copy, paste, Line, all};
        Control.Popup(MouseIn(HandleOf(Control)), menu);
    }

    int Theirs(const std::wstring& text, int ours) const { return Short ? PlaceInRichEdit(text, ours) : ours; }
    int Ours(const std::wstring& text, int theirs) const { return Short ? PlaceInText(text, theirs) : theirs; }

    TTextControl& Control;
    HWND Edit;
    const bool Short;
};

const wchar_t* RichClass() {
    static HMODULE library = LoadLibraryW(L"riched20.dll");
    return library ? RICHEDIT_CLASSW : L"EDIT";
}

bool IsRich(const TEdit& c) {
    auto* memo = dynamic_cast<const TMemo*>(&c);
    return memo && memo->Rich;
}

DWORD StyleOf(const TEdit& c) {
    auto* memo = dynamic_cast<const TMemo*>(&c);
    if (!memo) return ES_AUTOHSCROLL;
    return ES_MULTILINE | ES_WANTRETURN | ES_AUTOVSCROLL | WS_VSCROLL |
           (memo->WordWrap ? 0 : ES_AUTOHSCROLL | WS_HSCROLL) | (memo->Rich ? WS_BORDER : 0);
}

bool IsPasteKey(WPARAM key) {
    const TKey pressed = TKey(key) | Desktop->Held();
    return pressed == (kCtrl | 'V') || pressed == (kShift | kInsert);
}

class TNativeEdit : public TNativeOf<TEdit> {
public:
    TNativeEdit(TEdit& c, HWND parent)
        : TNativeOf(c, IsRich(c) ? RichClass() : L"EDIT", WS_TABSTOP | WS_CLIPCHILDREN | StyleOf(c), parent,
                    IsRich(c) ? 0 : WS_EX_CLIENTEDGE),
          Edit(c, Handle, IsRich(c)) {
        if (IsRich(c)) {
            // It takes no other mode once it has a text
            SetWindowTextW(Handle, L"");
            Send(EM_SETTEXTMODE, TM_PLAINTEXT | TM_MULTILEVELUNDO);
            SetWindowTextW(Handle, c.Text->c_str());
            Send(EM_SETEVENTMASK, 0, ENM_CHANGE);
            Send(EM_EXLIMITTEXT, 0, 0x7FFFFFFE);
            if (auto& memo = dynamic_cast<TMemo&>(c); memo.Mistakes) Mistakes.emplace(memo, Handle);
        } else {
            Send(EM_SETCUEBANNER, false, c.Cue.c_str());
            Send(EM_LIMITTEXT, WPARAM(c.MaxLength));
        }
    }

protected:
    LRESULT Message(UINT message, WPARAM w, LPARAM l) override {
        if (message == WM_NCPAINT && IsRich(Control)) {
            PaintBorder(Handle, w);
            return 0;
        }
        if (IsRich(Control) && (message == WM_PASTE || (message == WM_KEYDOWN && IsPasteKey(w)))) {
            Edit.Paste();
            return 0;
        }
        if (Edit.Before(message, w)) return 0;
        // An edit of several lines that is asked takes the form for a dialog, and then writes no tabs
        if (message == WM_GETDLGCODE) return DLGC_WANTCHARS | DLGC_WANTARROWS | DLGC_HASSETSEL;
        if (message == WM_RBUTTONDOWN && Mistakes) Mistakes->SetCaret({GET_X_LPARAM(l), GET_Y_LPARAM(l)});
        LRESULT result = TNative::Message(message, w, l);
        if (Handle) Edit.After(message);
        if (message == WM_PAINT && Handle && Mistakes) Mistakes->Paint();
        return result;
    }
    void Command(int code) override {
        if (code != EN_CHANGE) return;
        Edit.ReadTyped();
        if (Mistakes) Mistakes->Changed();
    }
    void Show(TAspect aspect) override {
        if (aspect == TAspect::Focus && Control.IsFocused() && GetFocus() != Handle && !dynamic_cast<TMemo*>(&Control))
            Send(EM_SETSEL, 0, -1);
        if (aspect == TAspect::Text && Control.IsTyping()) return Edit.ShowTyped();
        TNative::Show(aspect);
        // What the program does is nothing that the user would want to undo
        if (aspect == TAspect::Text || aspect == TAspect::Font) Send(EM_EMPTYUNDOBUFFER);
        if (aspect == TAspect::Selection) Edit.ShowSelection();
        if (aspect == TAspect::ReadOnly) Send(EM_SETREADONLY, Control.ReadOnly);
        auto* colors = dynamic_cast<const TFieldColors*>(&Control);
        if (aspect == TAspect::Color && colors && IsRich(Control))   // it asks nobody when it paints
            Send(EM_SETBKGNDCOLOR, colors->Back < 0, Rgb(colors->Back));
        if (aspect == TAspect::Bounds || aspect == TAspect::Font)
            if (int right = Control.Inside().Width) Send(EM_SETMARGINS, EC_RIGHTMARGIN, MAKELPARAM(0, right));
    }

    bool CanUndo() const override { return Send(EM_CANUNDO); }
    void Undo() override { Send(WM_UNDO); }

private:
    TEditWindow Edit;
    std::optional<TMistakeLines> Mistakes;
};

class TNativeComboBox : public TNativeOf<TComboBox> {
public:
    TNativeComboBox(TComboBox& c, HWND parent)
        : TNativeOf(c, L"COMBOBOX",
                    WS_TABSTOP | WS_VSCROLL | (IsEditable(c) ? CBS_DROPDOWN | CBS_AUTOHSCROLL : CBS_DROPDOWNLIST),
                    parent),
          Edit(c, IsEditable(c) ? GetWindow(Handle, GW_CHILD) : Handle) {
        Send(CB_SETEXTENDEDUI, true);
        Send(CB_SETMINVISIBLE, WPARAM(c.DropDownCount));
        if (!IsEditable(c)) return;
        const HWND edit = GetWindow(Handle, GW_CHILD);
        SetWindowSubclass(edit, EditProc, 1, DWORD_PTR(this));
        SendMessageW(edit, EM_SETCUEBANNER, false, LPARAM(c.Cue.c_str()));   // older systems ignore CB_SETCUEBANNER
    }

protected:
    static bool IsEditable(const TComboBox& c) { return dynamic_cast<const TEditCombo*>(&c); }

    static LRESULT CALLBACK EditProc(HWND window, UINT message, WPARAM w, LPARAM l, UINT_PTR, DWORD_PTR data) {
        auto& self = *reinterpret_cast<TNativeComboBox*>(data);
        bool done = false;
        if (message != WM_NCDESTROY) Guard([&] { done = self.Edit.Before(message, w); });
        if (done) return 0;
        if (message == WM_SETFOCUS)
            Guard([&] { self.FocusMoved(true, HWND(w)); });   // before the combo box tells of it
        LRESULT result = DefSubclassProc(window, message, w, l);
        if (message != WM_NCDESTROY && self.Handle) Guard([&] { self.Edit.After(message); });
        if (message == WM_KILLFOCUS && self.Handle) Guard([&] { self.FocusMoved(false, HWND(w)); });
        if (message == WM_GETDLGCODE && self.KeepsIt(w)) result |= DLGC_WANTMESSAGE;
        return result;
    }

    // An open list takes these keys.
    bool KeepsIt(WPARAM key) const {
        static constexpr WPARAM keys[] = {VK_RETURN, VK_ESCAPE, VK_UP, VK_DOWN, VK_PRIOR, VK_NEXT};
        return Send(CB_GETDROPPEDSTATE) && std::ranges::find(keys, key) != std::end(keys);
    }

    LRESULT Message(UINT message, WPARAM w, LPARAM l) override {
        if (message == ListClosed) {
            const int shown = int(Send(CB_GETCURSEL));   // Escape may have brought back the former one without a word
            if (!IsEditable(Control) && shown != Control.ItemIndex) Control.Select(shown);
            Control.Closed(w);
            return 0;
        }
        LRESULT result = TNative::Message(message, w, l);
        if (message == WM_GETDLGCODE && KeepsIt(w)) result |= DLGC_WANTMESSAGE;
        return result;
    }

    void Command(int code) override {
        if (code == CBN_SELCHANGE) Control.Select(int(Send(CB_GETCURSEL)));
        if (code == CBN_EDITCHANGE) {
            Edit.ReadTyped();
        }
        if (code == CBN_SELENDOK || code == CBN_SELENDCANCEL) IsChosen = code == CBN_SELENDOK;
        if (code == CBN_CLOSEUP)
            PostMessageW(Handle, ListClosed, IsChosen, 0);   // what a click has chosen comes only now
        if (code == CBN_SETFOCUS) Control.Enter();
        if (code == CBN_DROPDOWN) {
            if (IsEditable(Control)) Edit.ReadSelection();
            Control.Opened();
            FitList();
        }
    }

    // Wide enough for its longest text.
    void FitList() {
        const int border = 6;
        int widest = 0;
        for (auto& item : *Control.Items)
            widest = std::max(widest, Desktop->Measure(item, Control.Font).Width);
        int bar = int(Control.Items->size()) > Control.DropDownCount ? GetSystemMetrics(SM_CXVSCROLL) : 0;
        Send(CB_SETDROPPEDWIDTH, WPARAM(std::max(Control.Bounds->Width, widest + border + bar)));
    }

    void Show(TAspect aspect) override {
        if (aspect == TAspect::Items) {
            Send(WM_SETREDRAW, false);
            Send(CB_RESETCONTENT);
            for (auto& item : *Control.Items)
                Send(CB_ADDSTRING, 0, item.c_str());
            Send(WM_SETREDRAW, true);
        }
        if (aspect == TAspect::Items || aspect == TAspect::Selected) Send(CB_SETCURSEL, WPARAM(*Control.ItemIndex));
        // The rest is border
        if (aspect == TAspect::Bounds) Send(CB_SETITEMHEIGHT, WPARAM(-1), Control.Bounds->Height - 6);
        if (aspect == TAspect::Selection && Control.Types()) Edit.ShowSelection();
        if (aspect == TAspect::ReadOnly && IsEditable(Control))   // its list can still be used
            SendMessageW(GetWindow(Handle, GW_CHILD), EM_SETREADONLY, Control.ReadOnly, 0);
        if (aspect == TAspect::Items || aspect == TAspect::Selected) aspect = TAspect::Text;
        if (aspect != TAspect::Text || IsEditable(Control)) TNative::Show(aspect);
    }

private:
    enum { ListClosed = WM_APP + 1 };
    TEditWindow Edit;
    bool IsChosen = false;   // something, by the list that closes now
};
}

std::unique_ptr<TWindow> MakeText(TTextControl& control, HWND parent) {
    if (auto* combo = dynamic_cast<TComboBox*>(&control)) return std::make_unique<TNativeComboBox>(*combo, parent);
    return std::make_unique<TNativeEdit>(dynamic_cast<TEdit&>(control), parent);
}
