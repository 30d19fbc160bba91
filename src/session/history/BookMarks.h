#pragma once
#include "sourcemodel/model/CodeItems.h"

class TModuleInfo;

// An entity, described so that it is found again in later parses of its module: after edits have moved it, and when it
// was only renamed.
class TLWQCodeItemBookMark {
public:
    TCodeItemKind Kind = ckNone;
    std::wstring Name;
    std::wstring Container;   // the namespaces and types around it: Outer:Inner
    std::wstring Signature;   // tells overloads apart
    std::wstring Params;      // as they are shown
    int Line = -1;
    bool HasImplementation = false;   // a routine's declaration; its implementation is another entity of that name

    // The entity to which an item belongs; null: to none, and nothing is changed.
    TCodeItem* Capture(TCodeItem*);
    TCodeItem* Locate(TCodeItem& root);   // and captures it as it is now; null: not there

    std::wstring GetDisplayText() const;                      // TOuter:TInner::Run(...)
    static std::wstring PathOf(const TCodeItem& container);   // the Container of what stands in it

private:
    TCodeItem* Find(TCodeItem& root) const;
    bool MayBeRenamed(const TCodeItem&) const;
    TCodeItem* FindRenamed(TCodeItem& root) const;
    TCodeItem* Best(const std::vector<TCodeItem*>& candidates) const;

    // What was there, itself included
    std::vector<size_t> Siblings;   // of its kind, a hash of each name: there can be thousands; empty: not known
    int Namesakes = -1;             // how many had its name as well; -1: not known
    int Earlier = -1;               // of these, before it: conditional code may declare the same twice
};

// Whether a module's model shows all that its text declares: what is missing there is gone.
bool IsWhole(const TModuleInfo&);
