#pragma once
#include "engine/editor/ItemLists.h"
#include "shared/text/TextPlaces.h"

// An entity to which the caret returns after the command, wherever that has moved it.
struct TRestorePoint {
    virtual ~TRestorePoint() = default;
    virtual void Return() {}
};

enum TEditResultFlag : uint8_t {
    erEntity,    // select the entity at EntityLine
    erMembers,   // select the entities at EntityLines in the members list
    erCursor,
    erDeletion,   // entities are gone
    erModule      // select the module itself
};

// What the explorer shows after a command: which entities are selected, where the caret stands. The code items that the
// command worked on are gone by then, so it keeps lines, and these move with all later edits of the command.
class TEditResult {
public:
    explicit TEditResult(std::function<TModuleItem*()> getModule) : GetModule(std::move(getModule)) {}

    // The first call of a command wins.
    void SetEntityLine(int line);
    void SetCursor(int topLine, int cursorLine, int column);   // column -1: the first one that is not blank

    void AddEntityLine(int line);
    void MarkDeletion() { Flags = Flags + TFlags{erDeletion, erMembers}; }
    void SelectModule() { Flags = Flags + TFlags{erModule, erEntity}; }
    void Clear();

    using TFlags = TSet<TEditResultFlag>;
    TFlags Flags;
    int EntityLine = -1;
    std::vector<int> EntityLines;
    int TopLine = -1;
    TTextPos Cursor{-1, -1};
    std::unique_ptr<TRestorePoint> RestorePoint;

    // In the module as it is when they are asked for.
    TCodeItem* GetEntity() const;
    TItemList GetEntities() const;
    int FirstEntityLine() const { return EntityLines.empty() ? -1 : EntityLines.front(); }

    void LinesInserted(int line, int count);

private:
    std::function<TModuleItem*()> GetModule;
};
