#pragma once
#include "engine/pascal/code/ParamDetection.h"
#include "refactoring/pascal/code/VariableUses.h"

// What routines of a module, and of the units that it uses, do to the arguments of their calls, as their declarations tell.
// Of a unit that was never open nobody knows it.
class TCalledRoutines {
public:
    TCalledRoutines(const TPascalModuleEditor& editor, const TProcItem& caller, const TClassItem* type)
        : Module(editor.GetModule()), Type(type), Detector(editor, caller, type) {}
    TVariableUse UseOf(const TVariableUses::TArgument&) const;

private:
    TLines ParametersOf(const std::wstring& callee) const;   // of all routines that it can mean

    const TModuleItem& Module;
    const TClassItem* Type;   // whose method calls them; null: a routine of the module does
    const TPascalParamDetector Detector;
};
