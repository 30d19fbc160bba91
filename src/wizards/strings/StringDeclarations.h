#pragma once
#include "engine/pascal/PascalEditor.h"
#include "wizards/strings/StringTokens.h"

// Constants and resource strings of Pascal, and where they are declared.

struct TStringConstant {
    std::wstring Name, Value;   // as code: a literal or an expression
};
using TStringConstants = std::vector<TStringConstant>;
// SHello = 'Hello'; a long literal continues on further lines.
TLines StringDeclarations(const TStringConstants&, int blockIndention);
std::wstring WrapStringLiteral(std::wstring_view literal, int width, int indent);

// Declarations go behind the uses clause of a part, or into its first section of their kind. They never go into one branch
// of a conditional, nor behind the place where they are needed.
struct TDeclarationPlace {
    TTextPos Behind;           // line -1: the top of the text
    bool NeedsHeader = true;   // the section is a new one
};
enum TModulePart : uint8_t { mpInterface, mpImplementation };   // of a program: all of it
// Raises EZERavuvException when there is no such place.
TDeclarationPlace FindDeclarationPlace(const TLines& source, TSectionType, TModulePart, TTextPos firstUse);
enum TSectionMarks : uint8_t { smNone, smComments };   // whether comments tell where they begin and end
void InsertDeclarations(TPascalModuleEditor&, const TDeclarationPlace&, TSectionType, TLines declarations,
                        TSectionMarks = smNone);

bool IsModuleOf(const TModuleEditor&, const std::wstring& fileName);
// A unit that keeps the declarations of others in its interface.
class TStringUnit {
public:
    TStringUnit(const std::wstring& fileName, TSectionType);
    void AddNamesTo(TUsedNames&) const;   // of which its constants can be used for the same
    void CheckPlace() const;              // raises an EError when there is none for declarations

    // The unit gets what it lacks, in the text that it has by then, and a module the uses clause and the changes that go with
    // it. Both happen or nothing.
    void DeclareFor(TPascalModuleEditor&, const TStringConstants&, TSectionMarks,
                    const std::function<void()>& changeModule) const;

private:
    TStringConstants Missing(const std::wstring& text, const TStringConstants&) const;
    std::wstring With(const std::wstring& text, const TLines& declarations, TSectionMarks) const;

    const std::wstring FileName;
    const TSectionType Type;
};
