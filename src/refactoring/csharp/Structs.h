#pragma once
#include "engine/csharp/VariableUses.h"
#include "refactoring/csharp/CSharpModuleEditor.h"

// Which types hold their values themselves, so that a copy doesn't see what changes them: those of the framework that code
// changes in place, and those that modules declare.
class TCSharpStructs {
public:
    explicit TCSharpStructs(const TCSharpModuleEditor& editor) : Editor(editor) {}
    // Whether it gives a variable of that type another value, also by its parts or by one of its methods.
    bool Changes(const TCSharpUse&, const std::wstring& typeName) const;

private:
    TClassItem* Find(const std::wstring& name) const;   // in the module
    bool ChangesItself(const std::wstring& name, const std::wstring& method) const;

    const TCSharpModuleEditor& Editor;
};
