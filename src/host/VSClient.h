#pragma once
#include "com/Com.h"
#include "LWQVSHost.h"
#include "rtl/text/Strings.h"
#include "shared/text/TextPlaces.h"
#include <optional>

// What GetClientData and SetClientData carry, by index.
enum TClientDataSource : int { cdHostVersion, cdCommands, cdCSharpEditor, cdOtherEditor, cdLastEditPosition };
enum TClientDataTarget : int {
    cdEraseCommands,
    cdClearKeyBindings,
    cdIntegrationOptions,
    cdFind,
    cdFindInFiles,
    cdFindReferences,
    cdRename,
    cdExplorerTookFocus
};
enum THostTool : int { htExplorer, htIndexer };

// The host, as the product talks to it: every look into an editor buffer and every change of one goes through here.
// A failing call throws what the host says about it. Without a host all is empty and nothing happens.
class TVSClient {
public:
    TVSClient() = default;
    explicit TVSClient(ILWQVSClient* host) : Host(host) {}
    bool IsNull() const { return !Host; }

    // Modules, by their full file names
    std::wstring GetTopModule() const { return Text(&I::GetTopModule); }   // the one in the front editor
    bool OpenModule(const std::wstring& name) const { return Valid(&I::OpenModule, TBstr(name)); }
    void CloseCurModule() const { Call(&I::CloseCurModule); }
    bool IsBufferedModule(const std::wstring& name) const { return Valid(&I::IsBufferedModule, TBstr(name)); }
    std::optional<std::wstring> GetModuleCode(const std::wstring& name) const;   // none: the host has no buffer of it
    TLines GetProjectFiles() const { return SplitLines(Text(&I::GetProjectFiles)); }
    void ForceSynchronization() const { Call(&I::ForceSynchronization); }   // it has then told us of all changes

    // Changes of the module for which BeginEdit gave the text. Inserted lines end with CR LF, the last one included.
    // none: the host refuses
    std::optional<std::wstring> BeginEdit(bool allowReadOnly, const std::wstring& name) const;
    bool IsEditing(const std::wstring& name) const;   // the last BeginEdit was for this one
    void DeleteLines(int first, int count) const { Call(&I::DeleteLines, first, count); }
    void InsertLines(int before, const std::wstring& code) const { Call(&I::InsertLines, before, TBstr(code)); }
    void InsertText(TTextPos pos, const std::wstring& text) const {
        Call(&I::InsertText, pos.Line, pos.Column, TBstr(text));
    }
    void ReplaceCode(const std::wstring& code) const { Call(&I::ReplaceCode, TBstr(code)); }

    // The front editor. Virtual columns count a tab as the columns up to the next tab stop.
    void FocusEditor() const { Call(&I::FocusEditor); }
    std::wstring GetCodeLines(int first, int last) const { return Text(&I::GetCodeLines, first, last); }
    std::optional<TTextPos> GetCursorPos() const { return Pos(&I::GetCursorPos); }
    std::optional<TTextPos> GetVirtualCursorPos() const { return Pos(&I::GetVirtualCursorPos); }
    void SetCursorPos(TTextPos pos) const { Call(&I::SetCursorPos, pos.Line, pos.Column); }
    void SetVirtualCursorPos(TTextPos pos) const { Call(&I::SetVirtualCursorPos, pos.Line, pos.Column); }
    void SetScrollPos(int topLine, TTextPos caret) const { Call(&I::SetScrollPos, topLine, caret.Line, caret.Column); }
    void SetVirtualScrollPos(int topLine, TTextPos caret) const {
        Call(&I::SetVirtualScrollPos, topLine, caret.Line, caret.Column);
    }
    std::optional<TTextRange> GetSelRect() const { return Range(&I::GetSelRect); }
    std::optional<TTextRange> GetVirtualSelRect() const { return Range(&I::GetVirtualSelRect); }
    bool SetSelRect(TTextRange range) const { return SetRange(&I::SetSelRect, range); }
    bool SetVirtualSelRect(TTextRange range) const { return SetRange(&I::SetVirtualSelRect, range); }
    std::wstring GetSelText() const { return Text(&I::GetSelText); }
    void SelectLines(int first, int last) const { Call(&I::SelectLines, first, last); }
    void CopySelection() const { Call(&I::CopySelection); }
    void CutSelection() const { Call(&I::CutSelection); }
    void PasteSelection() const { Call(&I::PasteSelection); }
    void DropBookMark(int line, int id) const { Call(&I::DropBookMark, line, id); }

    // Windows and messages
    void ShowError(const std::wstring& text) const { Call(&I::ShowError, TBstr(text)); }
    void AddOutputMessage(const std::wstring& text) const { Call(&I::AddOutputMessage, TBstr(text)); }
    void ShowOutputMessages() const { Call(&I::ShowOutputMessages); }
    HWND GetParentWnd() const;   // the host's main window
    void ForceVisible(THostTool tool) const { Call(&I::ForceVisible, tool); }

    std::wstring GetClientData(TClientDataSource index) const {
        return IsNull() ? L"null_client" : Text(&I::GetClientData, index);
    }
    void SetClientData(TClientDataTarget index, const std::wstring& value = {}) const {
        Call(&I::SetClientData, index, TBstr(value));
    }

private:
    using I = ILWQVSClient;

    template <class M, class... A> void Call(M method, const A&... arguments) const {
        if (Host) Check((Host.operator->()->*method)(arguments...));
    }
    template <class M, class... A> std::wstring Text(M method, const A&... arguments) const {
        TBstr text;
        Call(method, arguments..., text.Out());
        return TextOf(text);
    }
    template <class M, class... A> bool Valid(M method, const A&... arguments) const {
        VARIANT_BOOL valid = VARIANT_FALSE;
        Call(method, arguments..., &valid);
        return valid;
    }
    template <class M> std::optional<TTextPos> Pos(M method) const {
        LONG line = 0, column = 0;
        if (!Valid(method, &line, &column)) return {};
        return TTextPos{int(line), int(column)};
    }
    template <class M> std::optional<TTextRange> Range(M method) const {
        LONG line = 0, column = 0, endLine = 0, endColumn = 0;
        if (!Valid(method, &line, &column, &endLine, &endColumn)) return {};
        return TTextRange{{int(line), int(column)}, {int(endLine), int(endColumn)}};
    }
    template <class M> bool SetRange(M method, TTextRange range) const {
        return Valid(method, range.Start.Line, range.Start.Column, range.End.Line, range.End.Column);
    }

    TComPtr<ILWQVSClient> Host;
};

// A host that is connected. With several, the last one to come is the one we talk to.
class TVSConnection {
public:
    explicit TVSConnection(ILWQVSClient* host);
    ~TVSConnection();
    TVSConnection(const TVSConnection&) = delete;

private:
    friend TVSClient VSClient();
    const TVSClient Client;
};

TVSClient VSClient();           // a copy: the host may disconnect during the call
bool IsHostBlocked();           // by a dialog, of ours or of its own
bool IsVSTextEditorFocused();   // the host's own editor has the focus
