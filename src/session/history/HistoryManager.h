#pragma once
#include "engine/EngineServices.h"
#include "session/history/BookMarks.h"
#include "ui/Actions.h"

// A place that the user comes back to: in an entity, or a mere line of a file.
class TLWQHistoryItem : public TLWQCodeItemBookMark {
public:
    std::wstring FileName;
    int LineOffset = 0, Column = 0;   // of the caret, from the entity's line on
    int TopLine = -1;                 // the first visible one; -1: none is known

    bool Resolve(TCodeItem& root);   // follows its entity there; false: it is not there
    bool SameEntry(const TLWQHistoryItem&) const;
};
// Of the entity to which an item belongs; nothing: it belongs to none.
std::optional<TLWQHistoryItem> CreateHistoryBookmark(TCodeItem*, std::optional<TTextPos> caret = {});

// The places where the user was, and the one where he has typed last.
class TLWQHistoryManager : public TService<TLWQHistoryManager> {
public:
    // Adding: an entity stands in the history once, where it was visited last. False: there is no entity.
    void AddCodeItem(TCodeItem*);   // the explorer goes there; the user may want such a kind in the history, or not
    bool AddCaptured(TCodeItem*, std::optional<TTextPos> caret = {});
    bool CaptureCurrent();   // the entity at the caret

    // Going there. When a file can't be opened, the user is told, and nothing moves in the one in front.
    void NavigateTo(TLWQHistoryItem);
    void GoBack();   // to the place before this one

    void SetLastEditPosition(const std::wstring& fileName, int topLine, int line);
    bool HasLastEditPosition() const { return !LastEditPosition.FileName.empty() && LastEditPosition.Line >= 0; }
    void GoToLastEditPosition();

    // Each entry goes where it says, also when the history has changed by then.
    TMenu HistoryMenu();                                  // of all places
    TMenu ClassHistoryMenu(const TCodeItem* container);   // of those in a type, namespace or module; null: of none
    void PopupHistory(std::optional<TScreenPoint>);       // none: at the mouse

    const std::vector<TLWQHistoryItem>& Items() const { return Entries; }   // the last one was visited last
    void Validate();                                                        // forgets the entities that are gone
    void Clear() { Entries.clear(); }

private:
    void Add(TLWQHistoryItem);
    using TFilter = std::function<bool(const TLWQHistoryItem&)>;
    TMenu MenuOf(const TFilter&, const wchar_t* clearText);

    std::vector<TLWQHistoryItem> Entries;
    TLWQHistoryItem LastEditPosition;

    struct TEntityRestorePoints : TRestorePoints {
        std::unique_ptr<TRestorePoint> Create(TCodeItem&) override;
    } RestorePoints;
};
inline TLWQHistoryManager& NavigationHistory() { return TLWQHistoryManager::Get(); }
