#pragma once
#include "sourcemodel/model/CodeItem.h"

// Chosen items of one module. The list does not own them.
using TItemList = std::vector<TCodeItem*>;

// Items that only structure a module. No command works on them as entities.
inline constexpr TCodeItems StructuralKinds{ckError, ckCustom,      ckModule,    ckModuleSection,
                                            ckVar,   ckCodeSection, ckVisibility};

void SortByPosition(TItemList&);
void RemoveStructuralItems(TItemList&);
void RemoveRepeatedItems(TItemList&);
void RemoveContainedItems(TItemList&);   // those that lie inside another listed one
bool Contains(const TItemList&, const TCodeItem*);
// Neighbours that share a line with an item: siblings, or the type or routine around it.
TItemList FindOverlappingEntities(const TCodeItem&);
void AddOnce(TItemList&, TCodeItem*);   // not when it is null or listed
void LeaveSource(TCodeItem&);           // its lines are deleted: it and all in it have none
