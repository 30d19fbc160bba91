#pragma once
#include "engine/editor/ItemLists.h"

// Entities travel through the clipboard, through drag and drop and in class templates as source text. Its first line says
// what they are and in which language.

enum TCopyKind : uint8_t {
    copyClass,       // whole types
    copyMembers,     // members of a type
    copyModule,      // what stands at the level of a module or namespace
    copyProcedure,   // routines of a Pascal module
    copyNamespace,
    copyEnum   // enumeration values
};

struct TCopyBufferHeader {
    TCopyKind CopyKind = copyClass;
    TSourceLanguageKind Language = lanUndefined;
};
std::wstring WriteCopyBufferHeader(TCopyBufferHeader);
std::optional<TCopyBufferHeader> ReadCopyBufferHeader(TLines& lines);   // and removes it; none: "lines" is no such text
bool TextStartsWithUnit(const TLines& lines);

// What a command copies or cuts: items of a container, or without any all that the container holds of that kind.
struct TEntityCopy {
    TCopyKind CopyKind = copyMembers;
    TCodeItem* Container = nullptr;
    TItemList Items;
    bool IsComplete = false;   // with what its properties need: nothing more is to be copied
};
