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
        : Lines(lines), IsCSharp(language == lanCSharp), Reader(lines, language, from) {
        Reader.Next();
    }
    void MoveTo(TTextPos);

    // Plain text reads "class" where the name is "@class".
    struct TName {
        TTextPos Start;
        std::wstring_view Text;
    };
    TName NameAt(const TCodeReader& word);

    bool IsCode() const { return !TTokenKinds{tkComment, tkDirective, tkString}.Has(Reader->TokenKind); }
    bool IsText() const { return Reader->TokenKind == tkString; }
    bool IsFixed(TTextPos) const;    // the word there belongs to the language, a sentence or other programs
    bool IsMember(TTextPos) const;   // of what stands before it

    // What a name of code is beside what it stands for
    enum TRole : uint8_t {
        roPlain,
        roArgument,      // Add(count: 1)
        roOfUnnamed,     // new { id = 1 }
        roNamesItself,   // new { id }, new { order.Id }: the object's member is called so, too
        roInitialized,   // new Order { Id = 1 }, in Pascal new Order(Id := 1)
    };
    TRole Role() const;
    std::wstring Called() const { return Brackets.back().Called; }   // whose arguments it stands in
    bool IsThrown() const { return AfterThrow; }                     // throw new ArgumentNullException("name")
    TTextPos StartOfPart() const { return Brackets.back().Part.value_or(Reader.Start()); }   // behind the last comma

private:
    struct TBracket {
        std::wstring Sign, Called;
        bool IsUnnamed = false, IsInitializer = false;
        bool AfterNew = false;          // a type is being named: what follows it in braces initializes it
        std::optional<TTextPos> Part;   // where the first token stands behind the last comma
        bool HasSign = false;           // the part has its "="
    };
    void FollowBrackets();

    const TLines& Lines;
    const bool IsCSharp;
    TCodeReader Reader;
    std::wstring Previous;               // the token of code before
    std::vector<TBracket> Brackets{1};   // around the word, as far as they have been read
    bool AfterThrow = false;             // or "raise", in the same statement
};
