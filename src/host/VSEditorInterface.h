#pragma once
#include "session/ModuleLink.h"
#undef GetModuleFileName   // Windows' headers may have come since

// The front editor of the host.
class TVSModLinkEditorInterface : public TEditorInterface {
public:
    explicit TVSModLinkEditorInterface(TLWQModuleLink& link) : Link(link) {}

    std::wstring GetModuleFileName() override { return Link.GetFileName(); }
    std::wstring GetModuleCode() override;
    std::wstring GetCodeLines(int first, int last) override;
    bool GetEditorOptions(TSourceLanguageKind, TEditorInterfaceOptions&) override;

    std::optional<TTextPos> GetCursorPos() override;
    std::optional<TTextPos> GetVirtualCursorPos() override;
    std::optional<TScreenPoint> GetCaretScreenPos() override;
    void SetCursorPos(TTextPos) override;
    void SetVirtualCursorPos(TTextPos) override;
    std::optional<TTextRange> GetSelRect() override;
    std::optional<TTextRange> GetVirtualSelRect() override;
    bool SetSelRect(TTextRange) override;
    bool SetVirtualSelRect(TTextRange) override;
    std::wstring GetSelText() override;
    void SelectLines(int first, int last) override;
    void SetScrollPos(int topLine, TTextPos caret) override;
    void SetVirtualScrollPos(int topLine, TTextPos caret) override;

    void CopySelection() override;
    void CutSelection() override;
    void PasteSelection() override;
    void DropBookmark(TTextPos, int id) override;
    void FocusEditor() override;
    void FocusEditorKeepControl() override;
    bool IsEditorFocused() override;
    bool OpenModule(const std::wstring& fileName) override;
    void CloseCurModule() override;

private:
    TLWQModuleLink& Link;
};
