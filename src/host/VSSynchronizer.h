#pragma once
#include "session/ModuleLink.h"

[[noreturn]] void RefuseSecondCommand();   // it comes while the host serves a call of another one

// Writes into the host's buffer of the front module, and keeps what it was before: for Undo Last, and for a command that
// fails half way.
//
// A session begins only when the code model is that of the buffer's text, and it writes only if that text is still there and
// in front: a dialog may have been open since. Each change goes to the host first: the copy of the lines never has one that
// the host did not take.
class TVSModLinkSynchronizer : public TEditSynchronizer {
public:
    explicit TVSModLinkSynchronizer(TLWQModuleLink& link) : Link(link) {}

    bool EnsureModuleCurrent() override { return Link.EnsureModuleCurrent(); }

    const TLines& BeginUpdate(TEditMode) override;
    void EndUpdate() override;
    void CancelUpdate() override;
    void RevertUpdate() override;
    bool IsUpdating() const override { return Nesting > 0; }
    const TLines& GetLines() const override { return Lines; }

    void DeleteLines(int line, int count) override;
    void InsertLines(int line, const TLines& source) override;
    void InsertText(int line, int column, const std::wstring& text) override;
    void ReplaceCode(const std::wstring& text) override;

    bool CanUndo() const override { return Undo.has_value(); }
    void ClearUndo() override { Undo.reset(); }
    void UndoLast() override;
    void OtherWasChanged(const std::wstring& fileName) {   // by the session: to undo it won't change that file
        if (Before) Before->Others.push_back(fileName);
    }

private:
    void Open(TEditMode);
    class TVSClient ToWrite();   // the host, ready for a change
    void EndSession();
    void Close();
    void SetText(const std::wstring&);
    void InsertAtEnd(const TLines& source);
    TLWQModuleLink& Link;
    std::wstring FileName;   // while a session is open
    TLines Lines;
    int Nesting = 0;
    bool IsOpen = false;         // the host has given the text
    bool HasWritten = false;     // since then
    std::wstring LineEnd;        // of the text, for lines that are added
    bool EndsWithBreak = true;   // the text, when it came from the host
    bool LastIsOpen = false;     // the last line has no break now

    struct TState {
        std::wstring FileName, Text;
        std::optional<TTextRange> Selection;
        std::optional<TTextPos> Caret;
        TLines Others = {};                   // the files that the session has changed as well
        std::optional<uint32_t> LeftBehind;   // the lines that the session made of it; not known when the host fails
    };
    void Restore(std::optional<TState>& from);
    std::optional<TState> Before;   // the session that is open now
    std::optional<TState> Undo;     // before the last one that changed something
};
