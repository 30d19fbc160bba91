#pragma once
#include "shared/EngineDefs.h"

TClassKind ItemKindToClassKind(TCodeItemKind);
TCodeItemKind ClassKindToItemKind(TClassKind);
std::wstring_view ClassKindToText(TClassKind, TSourceLanguageKind);
TClassKind TextToClassKind(std::wstring_view text, TSourceLanguageKind);
std::wstring_view ClassDirectiveToText(TClassDirective);
std::wstring_view ClassAbstractSealedText(TClassDirectives);

// What a type of one kind may hold in one language, and how its members behave there.
// All are constants of the languages: a table row each.
struct TClassifierKind {
    TClassKind ClassKind = clUndefined;
    TCodeItemKind ItemKind = ckNone;
    std::wstring_view KindText;   // its keyword
    TCodeItems ChildKinds;
    TFieldKinds FieldKinds;
    TBindingKinds BindingKinds;
    TMethodKinds MethodKinds;
    TVisibilities Visibilities;          // of its members
    std::wstring_view DefaultAncestor;   // implied when none is written
    std::wstring_view OmittedAncestor;   // may be left out wherever it is written
    bool AllowsNestedTypes = false;
    bool MembersRequireBodies = false;
    bool SupportsInheritance = false;   // takes an ancestor, and can be one
    bool SupportsInterfaces = false;
    bool MultipleAncestors = false;
    bool HasMemberVisibility = false;

    // Pascal only
    bool AllowsStyle = false;   // abstract, sealed, partial or static
    bool AllowsPacking = false;
    bool SupportsClassMethods = false;   // and class properties
    bool SupportsReintroduce = false;

    bool IsDefaultAncestor(std::wstring_view name) const;   // may be left out
    bool IsInterfaceKind() const { return ClassKind == clInterface || ClassKind == clDispInterface; }
    bool IsClassOrInterface() const { return ClassKind == clClass || ClassKind == clInterface; }
    bool SupportsEvents() const { return ChildKinds.Has(ckEvent); }
    bool SupportsImplementation() const { return BindingKinds.Has(bkOverride); }
};

const TClassifierKind& ChromeClassifier(TClassKind);
const TClassifierKind& DelphiClassifier(TClassKind);
const TClassifierKind& CSharpClassifier(TClassKind);
const TClassifierKind& NameSpaceClassifier(TSourceLanguageKind);
const TClassifierKind& EnumClassifier();
