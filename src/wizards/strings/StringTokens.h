#pragma once
#include "engine/text/CodeReader.h"
#include "engine/text/EditSynchronizer.h"
#include "wizards/strings/ResStrOptions.h"
#include <map>

// Literals, numbers and expressions that can get a name.

class TModuleEditor;

// What the module's text is now. The options are those of the host's editor afterwards. With emChange, a module that can't be
// changed refuses.
TLines ReadSource(TModuleEditor&, TEditMode = emReadOnly);
// While a dialog is open others may write, and the module may be parsed anew.
bool IsModuleAs(TModuleEditor&, const TLines& source);
std::wstring ChangedMeanwhile(const TModuleEditor&);   // what the user is told then

// Reads a source and tells which of its literals stand for values. Those in uses clauses and assembler code don't.
class TValueReader : public TCodeReader {
public:
    TValueReader(const TLines& source, TSourceLanguageKind language)
        : TCodeReader(source, language, {}, {tkComment, tkDirective}), IsPascal(language != lanCSharp) {}
    TTokenKind Next();
    bool IsValue() const { return !InNames; }
    bool InConstants() const { return InDeclarations; }   // from "const" or "resourcestring" up to the next "begin"

private:
    const bool IsPascal;
    bool InNames = false, InDeclarations = false;
    std::wstring_view NamesEnd;
};

struct TStringToken {
    TTextRange Range;
    TTokenKind Kind = tkEnd;   // tkString, tkNumber; any other: an expression
    std::wstring Text;
};
// What is selected, or the first literal on the caret's line that ends at the caret or behind it; constants can be numbers,
// too. Raises an EError when there is none.
TStringToken StringTokenAtCursor(const TModuleEditor&, const TLines& source, TSectionType);

// A name in the place of a token, with a blank where it would become one word with its neighbour: ='a'then
std::wstring SeparatedName(const std::wstring& line, size_t start, size_t end, const std::wstring& name);

// The identifiers of some sources: a new one must be none of them, unless it is that of a constant with the same value.
class TUsedNames {
public:
    void Add(const TLines& source, TSourceLanguageKind);
    void Add(const std::wstring& name) { Names[name].clear(); }
    void AddConstant(const std::wstring& name, const std::wstring& value);   // unless the name is there already
    bool Has(const std::wstring& name) const { return Names.contains(name); }
    bool IsTaken(const std::wstring& name, const std::wstring& value) const;   // the value as code: a literal, say
    std::wstring Unique(const std::wstring& name, const std::wstring& value) const;   // with a number, when it is taken

private:
    std::map<std::wstring, TLines, TNoCase> Names;   // with the tokens of the value of a constant that can be used
};
