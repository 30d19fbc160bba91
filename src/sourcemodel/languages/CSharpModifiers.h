#pragma once
#include "rtl/settings/EnumTables.h"
#include "shared/EngineDefs.h"

// The modifiers of a C# declaration. Their order there is the language's (TCSharpLanguage::ModifiersOrder).
enum TModifier : uint8_t {
    mdAbstract,
    mdExtern,
    mdNew,
    mdOverride,
    mdReadOnly,
    mdSealed,
    mdStatic,
    mdUnsafe,
    mdVirtual,
    mdVolatile,
    mdInternal,
    mdPrivate,
    mdProtected,
    mdPublic,
    mdAsync
};
using TModifiers = TSet<TModifier>;
constexpr int ModifierCount = ValueCount<TModifier>();
inline constexpr TModifiers VisibilityModifiers{mdInternal, mdPrivate, mdProtected, mdPublic};

std::wstring_view ModifierToText(TModifier);

TModifiers VisibilityToModifiers(TVisibility);
TVisibility ModifiersToVisibility(TModifiers);

// What a dialog offers as one choice.
enum TCSharpBinding : uint8_t {
    cbUnchanged,
    cbNonVirtual,
    cbVirtual,
    cbOverride,
    cbStatic,
    cbAbstract,
    cbOverrideAbstract,
    cbOverrideSealed
};
TCSharpBinding ModifiersToCSharpBinding(TModifiers);
TModifiers CSharpBindingToModifiers(TCSharpBinding);

void NormalizeModifiers(TModifiers&);   // leaves one binding, and what goes with it
