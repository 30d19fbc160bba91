#pragma once
#include "sourcemodel/model/CodeItem.h"

enum TMemberOrder : uint8_t { moCode, moName, moVisibility, moKind, moVisibilityKind, moKindVisibility };

// Orders of items: below 0 when "a" comes first, 0 when they stay as they are.
int CompareItemPositions(const TCodeItem& a, const TCodeItem& b);
int CompareItemNames(const TCodeItem& a, const TCodeItem& b);
int CompareMethodKinds(const TCodeItem& a, const TCodeItem& b);   // constructors, destructors, procedures, operators
int CompareKinds(const TCodeItem& a, const TCodeItem& b);         // and within a kind, methods and fields by theirs
int CompareKindName(const TCodeItem& a, const TCodeItem& b);
int CompareVisibilityKindName(const TCodeItem& a, const TCodeItem& b);
int CompareVisibilityPlainKindName(const TCodeItem& a, const TCodeItem& b);   // methods of all kinds are one
