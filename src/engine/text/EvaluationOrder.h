#pragma once
#include "engine/text/CodeReader.h"
#include "sourcemodel/model/CodeItem.h"
#include <functional>

// What is known of the names in an expression.
struct TNameKinds {
    std::function<bool(const std::wstring&)> IsVariable;   // whose methods may change it
    std::function<bool(const std::wstring&)> IsRoutine;    // of this module
};

// A member of any type, or a routine; null: there is none
TCodeItem* FindInModule(const TCodeItem& module, const std::wstring& name, TCodeItems kinds);

// Whether an expression may have another value when it is evaluated before what stands to its left in the statement: both
// call a method of the same variable or the same routine, or one changes a variable of the other.
bool DependsOnOrder(const TLines& source, TSourceLanguageKind, TTextPos statement, const TTextRange& expression,
                    const TNameKinds&);
