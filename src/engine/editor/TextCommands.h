#pragma once
#include "engine/editor/ModuleEditor.h"

// Commands on the selected lines, or on that of the caret.

enum TColumns : uint8_t { clPlain, clVirtual };
std::optional<TTextRange> SelectedRange(const TModuleEditor&,
                                        TColumns = clPlain);   // or the caret; none: neither is known
std::optional<TTextRange> GetTokenAt(const TModuleEditor&, TTextPos, bool languageToken);   // or the identifier
// What the user wants above lines that become a comment. It is one itself, also when he has written plain words
std::wstring CommentTitle(const TModuleEditor&, const std::wstring& text);
// With "//" in the indentation of each line, or before it. What a string holds there stays behind it.
TLines CommentedLines(const TModuleEditor&, int first, int end);
std::unique_ptr<TSelectionScopeItem> SelectionScope(const TModuleEditor&);   // none: a word at most is selected

void DuplicateLines(TModuleEditor&);
void MoveSelectionDown(TModuleEditor&);   // the selected lines
void MoveSelectionUp(TModuleEditor&);
void SortText(TModuleEditor&);

bool SelectTokenAtCursor(TModuleEditor&);   // false: there is none
void SelectCopy(TModuleEditor&);
void SelectCut(TModuleEditor&);
void SelectPaste(TModuleEditor&);

void FindIdentOccurrence(TModuleEditor&, TSearchDirection);
void CustomIdentSearch(TModuleEditor&);
void ReverseAssignment(TModuleEditor&);
