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
    bool AfterImplements = false;
};

// What the words of a text stand in. They are asked for in their order.
class TWordContext {
public:
    TWordContext(const TLines& lines, TSourceLanguageKind language, TTextPos from)
        : Lines(lines), Reader(lines, language, from) {
        Reader.Next();
    }
    void MoveTo(TTextPos);
    bool IsCode() const { return !TTokenKinds{tkComment, tkDirective, tkString}.Has(Reader->TokenKind); }
    bool IsFixed(TTextPos) const;    // the word there belongs to the language, or to other programs
    bool IsMember(TTextPos) const;   // of what stands before it

private:
    const TLines& Lines;
    TCodeReader Reader;
    std::wstring Previous;   // the token of code before
};
