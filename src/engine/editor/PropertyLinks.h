#pragma once
#include "sourcemodel/model/CodeItems.h"
#include "sourcemodel/services/ParamLists.h"

// One of the two ways in which a property, or an event, reaches its value.
struct TPropertyAccess {
    // rwField: the state field; rwMethod: a proper accessor; rwCustom: anything else it names
    TRWAccessEx Kind = rwNone;
    TCodeItem* Item = nullptr;       // the member that it names
    TMethodItem* Method = nullptr;   // the same, when Kind is rwMethod
};

// The members that stand behind a property.
class TPropertyLinks : public TPropLinksData {
public:
    using TPropLinksData::TPropLinksData;
    TPropertyAccess Read, Write;
    bool HasStateField = false;
    TFieldItem* StateField = nullptr;

    void Update() override;

protected:
    virtual void Clear();
    virtual void Resolve() = 0;
    virtual void SetAccessOwners();   // they know their property then
    void FindStateField();
    virtual bool IsStateField(const TCodeItem&) const = 0;
};

class TPascalPropertyLinks : public TPropertyLinks {
public:
    using TPropertyLinks::TPropertyLinks;
    TSourceLanguageKind LanguageKind() const override { return lanPascal; }
    bool SetterValueIsConst = false;
    std::wstring SetterValueName;

protected:
    void Resolve() override;
    bool IsStateField(const TCodeItem&) const override;

private:
    TPropertyAccess Find(const std::wstring& spec, const std::wstring& indexerParams, const std::wstring& accessorName,
                         bool (TPascalPropertyLinks::*isAccessor)(const TMethodItem&));
    bool IsGetter(const TMethodItem&);
    bool IsSetter(const TMethodItem&);
    std::optional<TParam> ValueParam(const TMethodItem&) const;
};

enum TPropertyDialogMode : uint8_t { pdEdit, pdExtract };

// What a property dialog edits. The model's own members do not change.
class TPascalPropertyEditLinks : public TPascalPropertyLinks {
public:
    using TPascalPropertyLinks::TPascalPropertyLinks;
    TPropertyDialogMode EditMode = pdEdit;
    TBindingKind ReadBinding = bkStatic, WriteBinding = bkStatic;
    TVisibility ReadVisibility = scDefault, WriteVisibility = scDefault;
    std::wstring GetterSnippet, SetterSnippet;
    void Update() override;

protected:
    void Clear() override;
    void SetAccessOwners() override {}
};

class TCSharpPropertyLinks : public TPropertyLinks {
public:
    using TPropertyLinks::TPropertyLinks;
    TSourceLanguageKind LanguageKind() const override { return lanCSharp; }
    // Of a property with the same name and type; else ends the command
    void AssignMatching(const TCSharpPropertyLinks* other);

protected:
    void Resolve() override;
    bool IsStateField(const TCodeItem&) const override;
};

class TCSharpPropertyEditLinks : public TCSharpPropertyLinks {
public:
    using TCSharpPropertyLinks::TCSharpPropertyLinks;
    TPropertyDialogMode EditMode = pdEdit;
    std::wstring GetterSnippet, SetterSnippet;

protected:
    void Clear() override;
    void SetAccessOwners() override {}
};

void RegisterPropertyLinks();   // at start-up
