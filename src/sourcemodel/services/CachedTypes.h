#pragma once
#include "sourcemodel/model/Types.h"

// What is known of a type without its module's tree.
struct TCachedTypeItem {
    std::wstring Name;   // in arity form: Map<,>
    TCodeItemKind Kind = ckNone;
    std::wstring Ancestor;
    TLines Interfaces;
    std::wstring Scope;   // the types and namespaces around it, or its unit; empty: not known
};
TCachedTypeItem CachedTypeOf(const TCodeItem& type);

// The types of a module, sorted by name.
class TCachedTypeList {
public:
    explicit TCachedTypeList(bool caseSensitive) : CaseSensitive(caseSensitive) {}
    void Assign(std::vector<TCachedTypeItem>);   // of those with the same name only the first one is kept
    const TCachedTypeItem* FindTypeOfKinds(std::wstring_view name, TCodeItems kinds) const;
    bool HasTypeOfKinds(std::wstring_view name, TCodeItems kinds) const { return FindTypeOfKinds(name, kinds); }
    const std::vector<TCachedTypeItem>& Items() const { return Types; }
    void Clear() { Types.clear(); }

private:
    int Compare(std::wstring_view a, std::wstring_view b) const {
        return CaseSensitive ? a.compare(b) : CompareText(a, b);
    }

    bool CaseSensitive;
    std::vector<TCachedTypeItem> Types;
};

// A type and the file that declares it.
struct TTypeLocationItem : TCachedTypeItem {
    std::wstring FileName;
    bool ModuleNameOnly = false;   // without folder and extension
};

class TTypeLocationList : public std::vector<TTypeLocationItem> {
public:
    int FindModule(std::wstring_view fileName) const;   // -1: not there
    void RemoveModule(std::wstring_view fileName);
    void RemoveDuplicateModules(bool reduceToModuleName);   // leaves each file once
};
