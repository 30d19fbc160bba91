#pragma once
#include "sourcemodel/model/CodeItemModel.h"

// Types as code names them: "TList<Integer>", "Forms.TForm". Others may have the same name elsewhere.

std::wstring ScopeOf(const TCodeItem& type);   // the types and namespaces around it; of a Pascal type its unit

// What a module uses, those first whose names hide the others: its own namespaces, from the inner ones outwards.
TLines ScopesUsedBy(const TModuleItem&);

TCodeItem* FindTypeIn(const TModuleItem&, std::wstring_view arityName, const std::wstring& endOfScope,
                      TCodeItems kinds);

// In this module; null: it has none that can be meant.
TCodeItem* FindNamedType(const TModuleItem&, std::wstring_view written, TCodeItems kinds);
TClassItem* AncestorOf(const TClassItem&);
// In which other files it may be, those first that the module uses.
TTypeLocationList FindNamedTypeElsewhere(const TModuleItem&, std::wstring_view written, TCodeItems kinds);
