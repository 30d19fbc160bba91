#pragma once
#include "sourcemodel/languages/Classifiers.h"

// What decides which commands make sense: the entity at the caret, and the type or namespace around it.
struct TCommandContext {
    TCodeItemKind Kind = ckNone;   // of the entity
    TSourceLanguageKind Language = lanPascal;
    const TClassifierKind* Container = &ChromeClassifier(clUndefined);
    bool IsAccessor = false;   // of a C# property or event: only its code is the user's
    bool CanUndo = false;

    bool Takes(TCodeItemKind member) const { return Container->ChildKinds.Has(member); }
};

// The rules by which commands are enabled.
namespace command_rules {
using TContext = const TCommandContext&;
inline constexpr TCodeItems RoutineKinds{ckProcedure, ckMethod, ckMethodImpl};

inline bool Always(TContext) { return true; }
inline bool CanUndo(TContext at) { return at.CanUndo; }

// The entity
inline bool OnEntity(TContext at) { return at.Kind > ckModule; }
inline bool OnNamed(TContext at) { return EntityKinds.Has(at.Kind); }
inline bool OnRoutine(TContext at) { return RoutineKinds.Has(at.Kind) && !at.IsAccessor; }
inline bool OnPascalRoutine(TContext at) { return OnRoutine(at) && at.Language == lanPascal; }
inline bool InRoutineCode(TContext at) {
    return at.Language == lanCSharp ? at.Kind == ckMethod : at.Kind == ckProcedure || at.Kind == ckMethodImpl;
}

// What is around it
inline bool InPascal(TContext at) { return at.Language == lanPascal; }
inline bool InType(TContext at) { return at.Container->ClassKind != clUndefined; }
inline bool InClass(TContext at) { return ClassKinds.Has(at.Container->ItemKind); }
inline bool InCSharpType(TContext at) { return InType(at) && at.Language == lanCSharp; }
inline bool InInheritable(TContext at) { return at.Container->SupportsInheritance; }
inline bool InPascalBodies(TContext at) { return at.Container->MembersRequireBodies && at.Language == lanPascal; }
template <TCodeItemKind Member> bool Takes(TContext at) { return at.Takes(Member); }
inline bool TakesOperators(TContext at) { return at.Takes(ckMethod) && at.Container->MethodKinds.Has(mkOperator); }

// Members that become others
template <TCodeItemKind Target> bool ConvertsTo(TContext at) {
    constexpr TCodeItems from = Target == ckProperty
                                    ? TCodeItems{ckField, ckMethod}
                                    : TCodeItems{ckField, ckMethod, ckProperty, ckEvent} - TCodeItems{Target};
    return from.Has(at.Kind) && at.Takes(Target);
}
}
