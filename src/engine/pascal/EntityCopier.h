#pragma once
#include "engine/editor/CopyBuffer.h"
#include "engine/text/Conditionals.h"

class TSharedConditions;

// Writes entities of a Pascal module as a copy buffer: a small unit of its own, which the parser can read when it is
// pasted. Routines copied alone have no unit around them.
TLines CopyPascalEntities(const TItemList&, TCopyKind, const TLines& source);
bool IsCopiedPascalEntity(const TCodeItem&);   // others are left out

// The lines of an entity with the comments above it. What else stands in its lines is left out when it is an entity, too.
TLines SourceOfEntity(const TCodeItem&, const TLines& source, const TConditionals&);
TLines SourceOfEntity(const TCodeItem&, const TLines& source, const TSharedConditions&);   // with these
bool IsBehindTypeWord(const TCodeItem&, const TLines& source);   // in one line: type TFoo = class
TLines CommentsBehind(const TCodeItem&, const TLines& source);   // that begin in its last line

// "{ TFoo }" above the methods of TFoo, which is no comment of theirs
bool IsHeadlineOf(std::wstring_view className, const std::wstring& line);
int HeadlineAbove(const TCodeItem& method, const TLines& source);   // its line; -1: there's none
void TakeHeadline(TCodeItem& method, const TLines& source);         // from now on it goes where the method goes
