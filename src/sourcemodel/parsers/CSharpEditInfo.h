#pragma once
#include "shared/text/TextPlaces.h"
#include "sourcemodel/model/CodeItem.h"

// Where the parts of a C# declaration stand in its source, so that each can be replaced. What it doesn't have is not set.
struct TCSharpEditInfo {
    std::optional<TTextRange> Declaration;   // its head, without the block
    std::optional<TTextRange> Modifiers;
    std::optional<TTextRange> Name;          // with type parameters
    std::optional<TTextRange> Head;          // of a method up to its name, of a delegate up to its parameters
    std::optional<TTextRange> Initializer;   // of a constructor: ": base(x)"
};

// false: the text at the item's place is not the declaration one would expect there, and nothing may be replaced.
// The text is that of the module from this line on, as far as the declaration goes.
bool ExtractCSharpEditInfo(TCSharpEditInfo& info, const TCodeItem& item, const std::wstring& text, int firstLine = 0);
