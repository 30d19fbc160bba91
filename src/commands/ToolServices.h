#pragma once
#include "engine/pascal/PascalEditor.h"
#include "session/history/HistoryManager.h"

// What commands ask of windows and tools of other folders. Each service does nothing until its folder brings its own.

struct TExplorerWindow : TService<TExplorerWindow> {
    virtual ~TExplorerWindow() = default;
    virtual void LocateEditorPos() {}                         // selects the entity at the caret
    virtual void FocusMemberSearch(bool /*wholeModule*/) {}   // or the members of the selected type
    virtual void TakeName() {}                                // that is open for renaming there
};
inline TExplorerWindow& ExplorerWindow() { return TExplorerWindow::Get(); }

struct IIndexerInterface : TService<IIndexerInterface> {
    virtual ~IIndexerInterface() = default;
    virtual bool IsNull() const { return true; }        // there is no indexer
    virtual void Activate(bool /*wordAtCursor*/) {}     // and searches that word
    virtual void Search(const std::wstring&) {}         // a word, in the index
    virtual void SearchInFile(const std::wstring&) {}   // and in the front module alone
    virtual void FindInFile() {}                        // there, the word at the caret
    virtual void NextMatch(bool /*forward*/) {}         // in the editor
};
inline IIndexerInterface& GetIndexerInterface() { return IIndexerInterface::Get(); }

struct TCommandDialogs : TService<TCommandDialogs> {
    virtual ~TCommandDialogs() = default;
    virtual void ShowOptions(const std::wstring& /*page*/ = {}) {}   // by its name
    virtual void OpenUnits() {}
    virtual void ShowEventInfoView() {}
    // The file with the classes of an assembly that the user has chosen; empty: he changed his mind.
    virtual std::wstring ImportAssembly(TSourceLanguageKind) { return {}; }
    virtual TMenu ClassTemplates(TSourceLanguageKind, std::function<void(const std::wstring& name)> /*apply*/) {
        return {};
    }
    virtual bool Rearrange(TCodeItem& /*container*/, TItemList& /*members*/, TItemList& /*implementations*/,
                           TSet<TRearrangePart>&) {
        return false;
    }
};
inline TCommandDialogs& CommandDialogs() { return TCommandDialogs::Get(); }
