#pragma once
// What the tables of both languages are made of: places where a command is tried, commands, and what is expected of them.
#include "Person.h"
#include "sourcemodel/model/CodeItems.h"

// Where a command is tried. In a marked source the first place is the mark.
extern bool IsMarked;
extern TCodeItem* Item;      // the one at the place
extern std::wstring Place;   // to read
template <class T> T& Pick(std::vector<T>& list) {
    if (list.empty()) throw ENoPlace();
    return list[IsMarked ? 0 : size_t(Rand(list.size()))];
}

using TGo = std::function<void()>;
using TFilter = std::function<bool(TCodeItem&)>;
inline const TCodeItems AllMembers{ckField, ckMethod, ckProperty, ckEvent};
bool Any(TCodeItem&);
bool IsType(TCodeItem*);
TCodeItem& PickItem(TCodeItems kinds, const TFilter& fits);
void At(TCodeItem& item);                     // types and members are chosen in the explorer, too
void At(TCodeItem& body, TTextRange range);   // selects the range, or sets the caret
TGo Type(TCodeItems kinds = {ckClass, ckInterface, ckRecord}, TFilter fits = Any);
TGo Member(TCodeItems kinds = AllMembers, TFilter fits = Any);

// Reading code
bool IsWordChar(wchar_t);
int CountWord(const std::wstring& text, const std::wstring& word);
int IndentOf(const std::wstring& line);
inline bool Contains(TTextRange range, TTextRange part) { return range.Start <= part.Start && part.End <= range.End; }

// Commands
void Command(std::wstring_view name);   // of the editor ("LWQ..."), or of the explorer
void Rename();                          // in the explorer
template <TVisibility Visibility> void MakeVisible() { Explorer().ChangeVisibility(Visibility); }
void BreakupProperty();
void ChangeType(const TLines& types);   // to any of these, in the bar that shows what the entity is
void CutAndPaste();
void CutAndPasteElsewhere();   // behind another member of its class
void CopyAndPaste();
void CommentTwice();
extern const TAnswers SelectOtherClass;

struct TDo {   // a command, or several steps
    TDo(const wchar_t* command) : Run([command] { Command(command); }) {}
    template <std::invocable F> TDo(F steps) : Run(steps) {}
    std::function<void()> Run;
};
struct TOperation {
    const char* Name;
    TGo Go;
    TDo Do;
    TAnswers Answers = {};   // none: the usual ones of the language
};

// Errors that the compiler may find after some operations, both by regular expressions.
struct TAllowed {
    const char* Operations;
    const char* Errors;
};

struct TLanguageTable {
    std::vector<TOperation> Operations;
    TAnswers UsualAnswers;
    std::vector<TAllowed> Unfinished;   // left to the user by the command's nature
    std::vector<TAllowed> KnownFaults;
};
extern const std::vector<TAllowed> KnownPascalFaults, KnownCSharpFaults;
const TLanguageTable& PascalTable();
const TLanguageTable& CSharpTable();
void CountFilesWithWords(const std::vector<std::string>& files);   // C# asks who else uses a name
