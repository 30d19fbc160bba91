#pragma once
#include "engine/pascal/PascalEditor.h"
#include "wizards/strings/ResStrOptions.h"

// Constants and resource strings of Pascal, and where they are declared.

// SHello = 'Hello'; a long literal continues on further lines.
TLines StringDeclaration(const std::wstring& name, const std::wstring& value, int blockIndention);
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

// A unit that keeps the declarations of others in its interface. All that can fail happens before anything is written.
class TStringUnit {
public:
    explicit TStringUnit(std::wstring fileName);   // raises an EError when it can't be read
    const TLines& Lines() const { return Source; }
    std::wstring UnitName() const;
    void Declare(TSectionType, TLines declarations, TSectionMarks = smNone);
    // Then the module is changed that needs the declarations. When that fails, the unit is again as it was. The host's
    // changes go to the file that was opened last, so nobody may have begun before.
    void WriteBefore(const std::function<void()>& changeModule) const;

private:
    std::wstring Text() const;   // with the line ends that it had

    const std::wstring FileName, Former;
    TLines Source;
};
