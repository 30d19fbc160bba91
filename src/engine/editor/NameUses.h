#pragma once
#include "engine/text/CodeReader.h"
#include "sourcemodel/model/CodeItems.h"

// Words that are names in one place and part of the language in another: "read" and "default" of Pascal's properties, the
// "value" that C# hands to a setter, the tags of documentation.
class TNameUses {
public:
    TNameUses(TModuleItem& module, const TLines& lines) : Module(module), Lines(lines) {}
    bool IsName(const TCodeReader&);   // asked for each token in its turn

private:
    bool IsDirective(const TCodeReader&) const;
    bool IsSetterValue(const TCodeReader&) const;
    bool IsMarkup(const TCodeReader&) const;
    std::wstring_view Behind(TTextPos) const;   // the next word, or a sign; empty: nothing follows
    bool IsOperand(std::wstring_view) const;

    TModuleItem& Module;
    const TLines& Lines;
    std::wstring Previous;
    bool AfterDirective = false;   // what follows is its argument
};
