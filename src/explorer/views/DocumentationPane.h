#pragma once
#include "dialogs/documentation/DocEdits.h"
#include "dialogs/documentation/DocParser.h"
#include "explorer/commands/ExplorerShortcuts.h"
#include "explorer/views/UnsavedDocumentation.h"
#include "session/EntityTracker.h"

class TLWExplorerForm;

// Shows how the entity at the caret is documented. Once the user has changed that, the pane stays with the entity until he
// saves or cancels, wherever he goes meanwhile.
class TDocumentationPane : public TPanel {
public:
    explicit TDocumentationPane(TLWExplorerForm&);
    ~TDocumentationPane();
    void Update() override;
    void Changed(TAspect) override;

private:
    void Follow(const TCurrentEntityInfo&);
    void ShowEntity(TCodeItem*);   // null: none
    void OptionsChanged(TORVELOptions::TChanges);
    void TakeShortcuts();
    void BeginEditing() { Editing = Entity.has_value(); }
    void EndEditing();
    bool IsChanged() const;   // by the user, and not saved
    void KeepUnsaved();
    void Resume(TUnsavedDocumentation);
    void Save();
    void WriteComments(TModuleEditor&, TCodeItem&);
    void Cancel();
    void Unwrap();
    TMenu TextMenu();

    std::optional<TLWQHistoryItem> Entity;
    TDocMacros Macros;
    TLWQDocParser Loaded;   // its comments, as they were read
    bool Editing = false;

    TDocEdits Edits{*this, [this] { return Macros; }};
    TAction EditAction, CommitAction, CancelAction, UnwrapAction, TemplatesAction, PropertiesAction;
    TToolBar Toolbar;
    TLabel EntityLbl{*this, L""};

    TSubject<const TCurrentEntityInfo&>::TObserver EntityObserver{CurrentEntityTracker().OnEntityChanged,
                                                                  [this](auto& info) { Follow(info); }};
    TORVELOptionsObserver OptionsObserver{MainOptions(), [this](auto changes) { OptionsChanged(changes); }};
    TSubject<>::TObserver EndObserver{UnsavedDocumentation().OnSessionEnd, [this] { KeepUnsaved(); }};
    TSubject<>::TObserver KeysObserver{ExplorerShortcuts().OnChange, [this] { TakeShortcuts(); }};
};
