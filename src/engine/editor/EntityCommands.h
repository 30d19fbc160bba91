#pragma once
#include "engine/editor/ModuleEditor.h"

// Commands on whole entities: adding, editing, deleting and moving them.

void AddMember(TModuleEditor&, TCodeItemKind);   // to the class at the caret
void AddIndexerAtCursor(TModuleEditor&);
void AddOperatorsAtCursor(TModuleEditor&);
void InsertItems(TModuleEditor&, TClassItem&, TCodeItem& container);   // copies of its members
void InsertInterfaceMembers(TModuleEditor&, TClassItem&, const std::wstring& interfaceName);

void EditEntityAtCursor(TModuleEditor&);
void DeleteEntityAtCursor(TModuleEditor&);
void CommentEntityAtCursor(TModuleEditor&);
void DeleteEntity(TModuleEditor&, TCodeItem&);
void DeleteMembers(TModuleEditor&, TItemList);
void DeleteSelectedMembers(TModuleEditor&, const TItemList&);   // asks first
void CommentOutItem(TModuleEditor&, TCodeItem&);
void ConvertMemberAtCursor(TModuleEditor&, TCodeItemKind target);

void MoveItemUp(TModuleEditor&, TCodeItem*);
void MoveItemDown(TModuleEditor&, TCodeItem*);
void MoveEntities(TModuleEditor&, TItemList, TCodeItem* target);
void GotoNextEntity(TModuleEditor&);
void GotoPreviousEntity(TModuleEditor&);

void ToggleFavorites(TModuleEditor&, const TItemList&);
void ToggleFavoriteAtCursor(TModuleEditor&);
void KeepCursorEntity(TModuleEditor&);   // the explorer returns to it after the command
