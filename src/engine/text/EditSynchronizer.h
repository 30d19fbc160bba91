#pragma once
#include "rtl/text/Strings.h"
#include <functional>

enum TEditMode : uint8_t {
    emChange,
    emReadOnly,   // looks only, and keeps no undo state
    emTextOnly    // changes lines and needs no parsed module
};

// The writing side of one module: sessions, which may be nested, change its lines and tell whoever keeps the text.
class TEditSynchronizer {
public:
    virtual ~TEditSynchronizer() = default;

    // The code model is that of the text, so a place in the text can be looked up in it.
    virtual bool EnsureModuleCurrent() { return true; }

    virtual const TLines& BeginUpdate(TEditMode) = 0;   // may refuse with an EAbort
    virtual void EndUpdate() = 0;                       // the outermost one ends the session
    virtual void CancelUpdate() = 0;                    // ends it, however deep it is
    // The text, the selection and the caret are as when the session began; nothing to undo
    virtual void RevertUpdate() = 0;
    virtual bool IsUpdating() const = 0;
    virtual const TLines& GetLines() const = 0;

    virtual void DeleteLines(int line, int count) = 0;
    virtual void InsertLines(int line, const TLines& source) = 0;
    virtual void InsertText(int line, int column, const std::wstring& text) = 0;   // into a line
    virtual void ReplaceCode(const std::wstring& text) = 0;

    // One level: what the last session changed.
    virtual bool CanUndo() const { return false; }
    virtual void ClearUndo() {}
    virtual void UndoLast();
};

// Edits lines that are kept elsewhere.
class TStringsSynchronizer : public TEditSynchronizer {
public:
    explicit TStringsSynchronizer(TLines& lines) : Lines(lines) {}
    ~TStringsSynchronizer() override;
    std::function<void()> OnChange;   // a session begins or has ended

    const TLines& BeginUpdate(TEditMode) override;
    void EndUpdate() override;
    void CancelUpdate() override;
    void RevertUpdate() override { Lines = Former; }
    bool IsUpdating() const override { return UpdateCount > 0; }
    const TLines& GetLines() const override { return Lines; }

    void DeleteLines(int line, int count) override;
    void InsertLines(int line, const TLines& source) override;
    void InsertText(int line, int column, const std::wstring& text) override;
    void ReplaceCode(const std::wstring& text) override { Lines = SplitLines(text); }

private:
    TLines& Lines;
    TLines Former;   // when the session began
    int UpdateCount = 0;
};

// Changes of plain lines, for all who keep a copy of a module's text.
void DeleteLinesOf(TLines&, int line, int count);   // as many as there are
void InsertLinesInto(TLines&, int line, const TLines& source);
void InsertTextInto(TLines&, int line, int column, const std::wstring& text);
