#pragma once
#include "engine/editor/ModuleEditor.h"

// Entities that travel as text: cut, copy, paste and drop.

TLines CopyToStrings(TModuleEditor&, const TEntityCopy&);
TLines CutToStrings(TModuleEditor&, const TEntityCopy&);
void CopyToClipboard(TModuleEditor&, const TEntityCopy&);
void CutToClipboard(TModuleEditor&, const TEntityCopy&);
void CopyToFile(TModuleEditor&, const TEntityCopy&, const std::wstring& fileName);

void PasteFromClipboard(TModuleEditor&, TCodeItem* target, TCodeItem* container,
                        const TPasteSettings& = DefaultPasteSettings());
void PasteLines(TModuleEditor&, TCodeItem* target, TCodeItem* container, TLines,
                const TPasteSettings& = DefaultPasteSettings());
TCopyKind CheckPasteBuffer(const TModuleEditor&, TLines&);   // removes its header
void DropEntities(TModuleEditor&, TCodeItem& source, TCodeItem& target, const TItemList&, bool move, int dropMode = 0,
                  const TPasteSettings& = DefaultPasteSettings());
