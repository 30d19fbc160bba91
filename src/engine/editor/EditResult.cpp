#include "engine/editor/EditResult.h"
#include "sourcemodel/model/CodeItems.h"

void TEditResult::SetEntityLine(int line) {
    if (Flags.Has(erEntity)) return;
    EntityLine = line;
    Flags = Flags + erEntity;
}

void TEditResult::SetCursor(int topLine, int cursorLine, int column) {
    if (Flags.Has(erCursor)) return;
    TopLine = topLine;
    Cursor = {cursorLine, column};
    Flags = Flags + erCursor;
}

void TEditResult::AddEntityLine(int line) {
    EntityLines.push_back(line);
    Flags = Flags + erMembers;
}

void TEditResult::Clear() {
    Flags = {};
    EntityLine = TopLine = -1;
    EntityLines.clear();
    Cursor = {-1, -1};
    RestorePoint.reset();
}

// A property that stands on the line of its accessors is meant itself.
static TCodeItem* EntityAt(TModuleItem& module, int line) {
    auto* item = FindChildItemAtLine(module, line);
    const bool isAccessor = item && item->Parent && item->Parent->Kind == ckProperty;
    return isAccessor && item->Parent->LineNr == line ? item->Parent : item;
}

TCodeItem* TEditResult::GetEntity() const {
    return Flags.Has(erEntity) && EntityLine >= 0 ? EntityAt(*GetModule(), EntityLine) : nullptr;
}

TItemList TEditResult::GetEntities() const {
    TItemList entities;
    for (int line : EntityLines)
        if (auto* item = EntityAt(*GetModule(), line)) entities.push_back(item);
    return entities;
}

void TEditResult::LinesInserted(int line, int count) {
    auto move = [=](int& value) {
        if (value >= line) value += count;
    };
    for (int& value : EntityLines)
        move(value);
    for (int* value : {&EntityLine, &TopLine, &Cursor.Line})
        move(*value);
}
