#pragma once
#include "engine/editor/ModuleEditor.h"
#include "explorer/ExplorerSelection.h"
#include "ui/Actions.h"
#include <span>

class TLWExplorerForm;

enum TExplorerPart : uint8_t { epForm, epContents, epMembers, epDocumentation };   // where a command's key works

// A command of the explorer, on what is selected there. Its name is that of its stored shortcut and of its count.
struct TExplorerCommand {
    using TRule = bool (*)(const TExplorerSelection&);
    using TRun = void (*)(TLWExplorerForm&, const TExplorerSelection&);
    const wchar_t *Name, *Caption;
    TKey ShortCut;
    TPicture Picture;
    TRule Enabled;
    TRun Run;   // nullptr: it opens a menu
    TRule Shown = [](const TExplorerSelection&) { return true; };
    const wchar_t* CSharpCaption = nullptr;   // where that language has another word
    const wchar_t* Hint = nullptr;            // nullptr: that of the editor's command of the same name, if there is one
    bool Counted = true;
};
std::span<const TExplorerCommand> ExplorerCommands(TExplorerPart);
std::wstring HintOf(const TExplorerCommand&);   // empty: its caption says it all
int PictureNumberOf(const TExplorerCommand&);   // as far as the editor has the command as well; -1: none
void RegisterExplorerCommands();                // with the usage log and the tips, before these are loaded
int BodyLine(const TProcItem&);                 // the first line inside the body of a routine
int ColumnIn(const TCodeItem&, int line);       // where the code of that line begins, for who goes there and types
void ChooseAttributes(const TItemList&);        // from the user's, and put them above these entities
void FollowEntities();   // the caret goes where the command has put them: what is documented next belongs to them
void PasteHere(TCodeItem* target, TCodeItem* container, const TPasteSettings& = DefaultPasteSettings());

// Used by the commands of every part.
namespace explorer_rules {
using TAt = const TExplorerSelection&;
inline constexpr TCodeItems TypeKinds = ClassKinds + TCodeItems{ckNameSpace, ckEnum};

inline bool Always(TAt) { return true; }
inline bool InPascal(TAt at) { return at.Language == lanPascal; }
inline bool InCSharp(TAt at) { return at.Language == lanCSharp; }
inline bool InContainer(TAt at) { return ContainerKinds.Has(at.NodeKind()); }
inline bool InClass(TAt at) { return ClassKinds.Has(at.NodeKind()); }
inline bool InClassOrSearch(TAt at) { return InClass(at) || at.IsModuleSearch(); }
inline bool OnMembers(TAt at) { return !at.Members.empty(); }
inline bool OnMembersOfClass(TAt at) { return OnMembers(at) && InClassOrSearch(at); }
inline bool Inheritable(TAt at) { return at.Classifier().SupportsInheritance; }
template <TCodeItemKind Kind> bool Takes(TAt at) { return at.Takes(Kind); }

// What belongs to the file, not to a type: C# has nothing to sort or to arrange there.
inline bool Arrangeable(TAt at) { return InContainer(at) && !(InCSharp(at) && at.NodeKind() == ckModule); }
}
