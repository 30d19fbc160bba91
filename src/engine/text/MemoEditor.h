#pragma once
#include "engine/text/EditorInterface.h"
#include "ui/controls/Texts.h"

// The text of a memo as an editor buffer.
class TMemoEditorInterface : public TEditorInterface {
public:
    explicit TMemoEditorInterface(TMemo& memo) : Memo(memo) {}

    std::wstring GetModuleCode() override { return Memo.Text; }
    std::wstring GetCodeLines(int first, int last) override;
    std::optional<TTextPos> GetCursorPos() override { return PlaceOf(Memo.Selection->Start); }
    void SetCursorPos(TTextPos) override;
    std::optional<TTextRange> GetSelRect() override;
    bool SetSelRect(TTextRange) override;
    std::wstring GetSelText() override;
    void SelectLines(int first, int last) override;
    void CopySelection() override;
    void CutSelection() override;
    void PasteSelection() override;
    void FocusEditor() override;
    bool IsEditorFocused() override;

private:
    TTextPos PlaceOf(int offset) const;
    int OffsetOf(TTextPos) const;   // in a shorter line its end

    TMemo& Memo;
};
