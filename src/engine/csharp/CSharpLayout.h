#pragma once
#include "engine/csharp/CSharpOptions.h"

class TCodeItem;
class TModuleItem;

// How new blocks are written: as most of those that the module has. The options decide where it has none.
struct TCSharpLayout {
    bool CompactBlocks, CompactProperties;
};
TCSharpLayout LayoutOf(const TModuleItem&, const TCSharpEditorOptions&);

// class Order : Document. The model has no blank before the colon; in source nearly everybody does.
std::wstring WithBlankBeforeColon(std::wstring code, const TCodeItem& type);
