#pragma once
#include "engine/pascal/PascalEditor.h"
#include "sourcemodel/services/ParamLists.h"

// Guesses of names and types from the code around the caret. Nothing here reads expressions in full, and nothing changes
// the text.

// The arguments of the call that stands at a place; none when they are more than nine.
TLines CallArguments(const TLines& source, TTextPos);

std::wstring SimpleType(std::wstring_view name);   // as the user spells it

// The type that a command proposes when it knows nothing better.
bool IsWeakTypeGuess(const std::wstring& typeName);

// Tells the types of expressions inside a routine: by its parameters and local declarations, by the class around it, by
// the module, and by prefixes of names.
class TPascalParamDetector {
public:
    TPascalParamDetector(const TPascalModuleEditor&, const TProcItem& routine, const TCodeItem* context);

    bool IsKnownName(std::wstring_view name) const { return Known.IndexOf(name) >= 0; }
    std::wstring GetExpressionType(const std::wstring& text) const;
    std::wstring GetKnownType(const std::wstring& text) const;   // the same without a guess; empty: nobody can tell
    TParamList BuildParams(const TLines& arguments) const;       // a parameter for each, with a name

private:
    void AddKnown(const std::wstring& names, std::wstring typeName, TParamModifier = pmNone);

    TParamList Known{lanPascal};   // parameters and locals, the innermost first
    const TModuleItem& Module;
    const TCodeItem* Context;
};

// The assignment that a statement makes.
class TPascalAssignmentAnalyzer {
public:
    explicit TPascalAssignmentAnalyzer(const TLines& source) : Source(source) {}
    void Analyze(int line);   // in which the statement begins

    TTextRange Statement;
    std::wstring Target, Value;
    TTextPos Assignment;   // of ":="
    bool HasFor = false, HasAssignment = false, HasValue = false;
    bool IsBeforeAssignment(TTextPos pos) const { return pos <= Assignment; }
    bool IsInValue(TTextPos pos) const { return HasValue && pos > Assignment; }

private:
    const TLines& Source;
};
