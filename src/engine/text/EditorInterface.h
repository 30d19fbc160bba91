#pragma once
#include "rtl/text/Strings.h"
#include "shared/EngineDefs.h"
#include "shared/text/TextPlaces.h"
#include <optional>
#undef GetModuleFileName   // Windows' headers make another name of it

// The indentation settings of the host's editor.
struct TEditorInterfaceOptions {
    int IndentSize = 0;
    int WrapMargin = 0;
    bool InsertTabs = false;
};

struct TScreenPoint {
    int X = 0, Y = 0;
};

// The view of one editor buffer: its text, caret, selection and scrolling, its clipboard commands.
// Virtual columns count a tab as the columns up to the next tab stop. This one shows nothing and knows nothing.
class TEditorInterface {
public:
    virtual ~TEditorInterface() = default;

    virtual std::wstring GetModuleFileName() { return {}; }
    virtual std::wstring GetModuleCode() { return {}; }
    virtual std::wstring GetCodeLines(int, int) { return {}; }   // from the first to the last, each with a line break
    virtual bool GetEditorOptions(TSourceLanguageKind, TEditorInterfaceOptions&) { return false; }   // false: has none

    virtual std::optional<TTextPos> GetCursorPos() { return {}; }   // none: the caret is not in this buffer
    virtual std::optional<TTextPos> GetVirtualCursorPos() { return GetCursorPos(); }
    virtual void SetCursorPos(TTextPos) {}
    virtual void SetVirtualCursorPos(TTextPos pos) { SetCursorPos(pos); }
    // Just below the caret, where a popup opens
    virtual std::optional<TScreenPoint> GetCaretScreenPos() { return {}; }

    virtual std::optional<TTextRange> GetSelRect() { return {}; }   // none: nothing is selected
    virtual std::optional<TTextRange> GetVirtualSelRect() { return GetSelRect(); }
    virtual bool SetSelRect(TTextRange) { return false; }
    virtual bool SetVirtualSelRect(TTextRange range) { return SetSelRect(range); }
    virtual std::wstring GetSelText() { return {}; }   // without a selection the identifier at the caret
    virtual void SelectLines(int, int) {}              // whole lines, from the first to the last
    // Selects them and shows them from a top line on
    virtual void SelectLinesAt(int first, int last, int) { SelectLines(first, last); }
    bool HasSelection() { return GetSelRect().has_value(); }

    virtual void SetScrollPos(int, TTextPos caret) { SetCursorPos(caret); }   // the first visible line, and the caret
    virtual void SetVirtualScrollPos(int topLine, TTextPos caret) { SetScrollPos(topLine, caret); }
    virtual void ScrollToCursor();

    virtual void CopySelection() {}
    virtual void CutSelection() {}
    virtual void PasteSelection() {}

    virtual void DropBookmark(TTextPos, int) {}   // a numbered one
    virtual void FocusEditor() {}
    virtual void FocusEditorKeepControl() { FocusEditor(); }   // and gives the focus back to the control that had it
    virtual bool IsEditorFocused() { return false; }
    virtual bool OpenModule(const std::wstring&) { return false; }
    virtual void CloseCurModule() {}
};

// Shows lines that are kept elsewhere. They have no caret.
class TStringsEditorInterface : public TEditorInterface {
public:
    explicit TStringsEditorInterface(const TLines& lines) : Lines(lines) {}
    std::wstring GetModuleCode() override { return JoinLines(Lines); }
    std::wstring GetCodeLines(int first, int last) override;

private:
    const TLines& Lines;
};
