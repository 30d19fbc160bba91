#pragma once
#include "rtl/text/TextFile.h"
#include "shared/text/TextPlaces.h"
#include <windows.h>
#include <map>
#include <utility>
#include <vector>

std::wstring WindowText(HWND window);

// An open file in its editor window.
class TEditor {
public:
    TEditor(HWND parent, const TPath& file);
    ~TEditor() { DestroyWindow(Window); }
    TEditor(const TEditor&) = delete;

    const TPath File;
    const HWND Window;

    std::wstring Text() const { return WindowText(Window); }
    std::wstring Lines(int first, int last) const;   // each with its end
    void Replace(TTextRange, const std::wstring& text);
    void ReplaceAll(const std::wstring& text);
    void Changed();     // by the user or by the product
    void BeginStep();   // what changes until the next one is undone together
    void Undo();
    void Save();

    bool ReadOnly() const { return GetWindowLongW(Window, GWL_STYLE) & ES_READONLY; }
    void SetReadOnly(bool readOnly) { Send(EM_SETREADONLY, readOnly); }

    TTextRange Selection() const;
    void Select(TTextRange);
    void SelectNameAt(TTextPos);   // without the signs beside it
    void ScrollTo(int topLine) { Send(EM_LINESCROLL, 0, topLine - Send(EM_GETFIRSTVISIBLELINE)); }
    TTextPos End() const { return PosAt(GetWindowTextLengthW(Window)); }
    LRESULT Send(UINT message, WPARAM w = 0, LPARAM l = 0) const { return SendMessageW(Window, message, w, l); }

    // Virtual columns count a tab as the columns up to the next tab stop.
    static constexpr int TabSize = 4;
    TTextPos ToVirtual(TTextPos) const;
    TTextPos FromVirtual(TTextPos) const;

    std::map<int, int> Bookmarks;   // their lines, by number; they move with the text

private:
    int OffsetOf(TTextPos) const;   // a place behind the text is its end
    TTextPos PosAt(int offset) const;
    std::wstring Line(int line) const;
    void MoveBookmarks(const std::wstring& before, const std::wstring& after);

    struct TState {
        std::wstring Text;
        TTextRange Selection;
    };
    TState Last;
    std::vector<TState> Former;
    bool IsNewStep = true;
};
