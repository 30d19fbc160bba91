#include "host/VSSynchronizer.h"
#include "host/VSClient.h"
#include "rtl/text/Format.h"
#include "rtl/text/SameLines.h"
#include "rtl/text/TextFile.h"
#include "shared/MessageServer.h"
#include <algorithm>

// Sessions

void RefuseSecondCommand() { throw EZERavuvException(L"Another command is still at work"); }

const TLines& TVSModLinkSynchronizer::BeginUpdate(TEditMode mode) {
    if (Nesting && !IsOpen) RefuseSecondCommand();
    if (Nesting) {
        Nesting++;
        return Lines;
    }
    VSClient().ForceSynchronization();   // what the user typed a moment ago must not be overwritten
    Nesting = 1;
    try {
        Open(mode);
    } catch (...) {
        if (Link.IsModuleOutOfDate()) ClearUndo();   // it was for a text that others have changed since
        Close();
        Link.EditCancelled();
        throw;
    }
    return Lines;
}

[[noreturn]] static void Refuse() {
    LWQMsgSrv().AddMessage(L"Explorer not in sync with modified source. Editing aborted");
    LWQMsgSrv().ShowMessages();
    throw EAbort();
}

// Some hosts end a line at rare letters as well, which are ordinary ones in a compiler's eyes. Where such a host counts other
// lines than we do, a change would go to the wrong ones.
static void CheckLines(const TVSClient& host, const std::wstring& fileName, const TLines& lines) {
    static constexpr wchar_t rareEnds[] = L"\x85\u2028\u2029";
    const auto found = std::ranges::find_if(lines,
                                            [](auto& line) { return line.find_first_of(rareEnds) != line.npos; });
    if (found == lines.end()) return;
    const int line = int(found - lines.begin());
    if (SplitLines(host.GetCodeLines(line, line)) == TLines{*found}) return;
    throw EZERavuvException(Format(L"Line %d of %s holds a rare letter at which this editor begins a new line. Nothing "
                                   L"was changed, as it could go to the wrong place. Please remove that letter first",
                                   line + 1, fileName));
}

// What the user means is what he sees.
static void CheckIsFront(const TVSClient& host, const std::wstring& fileName) {
    const auto front = host.GetTopModule();
    if (!front.empty() && !SameText(front, fileName)) Refuse();
}

void TVSModLinkSynchronizer::Open(TEditMode mode) {
    auto host = VSClient();
    FileName = Link.GetFileName();
    if (FileName.empty() && mode == emTextOnly) FileName = host.GetTopModule();   // no parser serves it
    if (mode != emTextOnly && !IsSupportedFile(FileName)) throw EAbort();
    if (Link.IsModuleOutOfDate()) Refuse();
    auto text = host.BeginEdit(mode == emReadOnly, FileName);
    if (!text) Refuse();
    if (!Link.IsParsedFrom(*text)) Link.MarkModified();   // the host has forgotten to tell
    SetText(*text);
    if (mode != emReadOnly) CheckLines(host, FileName, Lines);
    if (mode != emReadOnly) Before = {FileName, *text, host.GetSelRect(), host.GetCursorPos()};
    host.ForceSynchronization();   // to check a file out may have brought another text
    if (Link.IsModuleOutOfDate()) Refuse();
    if (mode != emReadOnly) CheckIsFront(host, FileName);
    Link.EditBegun();
    IsOpen = true;
}

void TVSModLinkSynchronizer::Close() {
    Nesting = 0;
    IsOpen = false;
    HasWritten = false;
    FileName.clear();
    Lines.clear();
    Before.reset();
}

void TVSModLinkSynchronizer::EndUpdate() {
    if (Nesting > 1)
        Nesting--;
    else if (Nesting)
        EndSession();
}

// Others can change the text while the host serves one of our calls. Then the next one may have changed other lines than it
// should.
static void TellOfOthers(const std::wstring& fileName) {
    Prompts().ShowError(
        Format(L"Another program has changed %s while this command was writing into it. Please look whether "
               L"all is right there. \"Undo last operation\" brings back the text from before the command",
               fileName));
}

void TVSModLinkSynchronizer::EndSession() {
    std::optional<std::wstring> text;
    try {
        VSClient().ForceSynchronization();   // while the session is open, the host's news are of our own changes
        text = VSClient().GetModuleCode(FileName);
    } catch (const std::exception&) {}   // then the news come later, and with them there is nothing to undo
    const bool othersWrote = text && !HasLines(*text, Lines);
    if (HasWritten && Before && text != Before->Text) {
        Undo = std::move(Before);
        if (text) Undo->LeftBehind = HashOfLines(*text);
    } else if (othersWrote)
        ClearUndo();   // else the last command that changed something can still be undone
    const bool isMixed = othersWrote && HasWritten;
    const auto fileName = FileName;
    Close();
    Link.EditEnded();
    if (isMixed) TellOfOthers(fileName);
}

void TVSModLinkSynchronizer::CancelUpdate() {
    if (!Nesting) return;
    Close();
    Link.EditCancelled();
}

// The host changes the module for which it was last asked to begin, and others may have asked since.
static TVSClient Host(const std::wstring& fileName) {
    auto host = VSClient();
    if (!host.IsEditing(fileName) && !host.BeginEdit(false, fileName)) Refuse();
    return host;
}

// What was there before

void TVSModLinkSynchronizer::RevertUpdate() {
    Link.MarkModified();   // its model may be that of the half-changed text, and the host will have nothing to report
    if (!HasWritten || !Before) return;
    const auto text = VSClient().GetModuleCode(FileName);
    const bool othersWrote = text && !HasLines(*text, Lines);   // what they wrote stays, and the user is told
    if (!othersWrote && text != Before->Text) Restore(Before);
}

void TVSModLinkSynchronizer::UndoLast() {
    if (Nesting) throw EAbort();
    VSClient().ForceSynchronization();   // the user may have gone on typing
    if (!Undo || !SameText(VSClient().GetTopModule(), Undo->FileName)) throw EAbort();
    const auto text = VSClient().GetModuleCode(Undo->FileName);
    if (text && Undo->LeftBehind && HashOfLines(*text) != Undo->LeftBehind) {   // the host has forgotten to tell
        ClearUndo();
        Link.MarkModified();
        Refuse();
    }
    const auto others = Undo->Others;
    Restore(Undo);
    Link.EnsureModuleCurrent();   // he sees at once what has come back
    for (auto& fileName : others)
        LWQMsgSrv().AddMessageFmt(L"%s keeps what the command has written there", fileName);
    if (!others.empty()) LWQMsgSrv().ShowMessages();
}

void TVSModLinkSynchronizer::Restore(std::optional<TState>& from) {
    auto state = std::exchange(from, {});   // the host may report the change at once
    try {
        Host(state->FileName).ReplaceCode(state->Text);
    } catch (...) {
        from = std::move(state);   // so that the user can try again
        from->LeftBehind.reset();
        throw;
    }
    if (Nesting) SetText(state->Text);
    if (state->Selection)
        VSClient().SetSelRect(*state->Selection);
    else if (state->Caret)
        VSClient().SetCursorPos(*state->Caret);
}

// Changes

TVSClient TVSModLinkSynchronizer::ToWrite() {
    auto host = Host(FileName);
    if (HasWritten) return host;
    CheckIsFront(host, FileName);
    const auto text = host.GetModuleCode(FileName);
    if (text && !HasLines(*text, Lines))
        throw EZERavuvException(Format(L"%s was changed meanwhile. Nothing was written; please try again", FileName));
    HasWritten = true;
    return host;
}

void TVSModLinkSynchronizer::SetText(const std::wstring& text) {
    Lines = SplitLines(text);
    LineEnd = LineEndOf(text);
    LastIsOpen = !text.empty() && text.back() != '\n' && text.back() != '\r';
    EndsWithBreak = !LastIsOpen;
}

void TVSModLinkSynchronizer::DeleteLines(int line, int count) {
    ToWrite().DeleteLines(line, count);
    if (line + count >= int(Lines.size())) LastIsOpen = false;
    DeleteLinesOf(Lines, line, count);
}

void TVSModLinkSynchronizer::InsertLines(int line, const TLines& source) {
    if (source.empty()) return;
    if (EndsWithBreak || line < int(Lines.size()))
        ToWrite().InsertLines(line, JoinLines(source, LineEnd));
    else
        InsertAtEnd(source);
    InsertLinesInto(Lines, line, source);
}

// A text whose last line has no break stays one.
void TVSModLinkSynchronizer::InsertAtEnd(const TLines& source) {
    auto text = JoinStrings(source, LineEnd);
    int count = int(Lines.size());
    if (LastIsOpen)
        ToWrite().InsertText({count - 1, int(Lines.back().size())}, LineEnd + text);
    else
        ToWrite().InsertText({count, 0}, text);
    LastIsOpen = true;
}

void TVSModLinkSynchronizer::InsertText(int line, int column, const std::wstring& text) {
    ToWrite().InsertText({line, column}, text);
    InsertTextInto(Lines, line, column, text);
}

void TVSModLinkSynchronizer::ReplaceCode(const std::wstring& text) {
    ToWrite().ReplaceCode(text);
    SetText(text);
}
