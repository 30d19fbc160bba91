#pragma once
#include "sourcemodel/model/Members.h"

// Finds which members read and write a property. The engine brings one kind for each language.
class TPropLinksData {
public:
    explicit TPropLinksData(TPropertyItem& property) : Property(property) {}
    virtual ~TPropLinksData() = default;
    virtual void Update() {}   // finds them anew
    virtual TSourceLanguageKind LanguageKind() const = 0;
    TClassItem* OwnerClass() const;

    TPropertyItem& Property;
    bool Resolved = false;

    using TMake = std::unique_ptr<TPropLinksData> (*)(TPropertyItem&);
    static void Register(TSourceLanguageKind, TMake);   // at start-up
};

// What a property's name meets in its new surroundings.
enum TPropertyDuplicate : uint8_t { pdupNone, pdupIndexer, pdupIdenticalIndexer, pdupOtherItem };

class TPropertyItem : public TMemberItem {
public:
    explicit TPropertyItem(TCodeItemKind kind = ckProperty) : TMemberItem(kind) {}
    ~TPropertyItem() override;

    TPropertyDirectives Directives;
    TDefaultSpecifier DefaultSpec = dsUnspecified;
    std::wstring ArrayStr;              // the parameters between the brackets
    std::wstring ReadSpec, WriteSpec;   // of an event: add and remove, or the delegate field
    bool UsesAddRemove = false;
    std::wstring DefaultStr, IndexStr, StorageStr;
    TRareText ImplementsStr, NotifyStr;

    bool HasDirective(TPropertyDirective directive) const { return Directives.Has(directive); }
    void SetDirective(TPropertyDirective directive, bool value) { Directives.Set(directive, value); }
    bool IsStatic() const { return HasDirective(prStatic); }
    void SetStatic(bool value) { SetDirective(prStatic, value); }
    bool IsIndexer() const;
    virtual bool RequiresAccessorBodies() const;

    std::wstring GetArraySignature() const;    // tells indexers apart
    std::wstring GetArrayParamsText() const;   // as arguments of a call
    static std::wstring MakeReadMethodName(bool usesAddRemove, const std::wstring& name);
    static std::wstring MakeWriteMethodName(bool usesAddRemove, const std::wstring& name);
    std::wstring ReadMethodNameFor(const std::wstring& name) const { return MakeReadMethodName(UsesAddRemove, name); }
    std::wstring WriteMethodNameFor(const std::wstring& name) const { return MakeWriteMethodName(UsesAddRemove, name); }
    std::wstring GetReadMethodName() const { return ReadMethodNameFor(Name); }
    std::wstring GetWriteMethodName() const { return WriteMethodNameFor(Name); }
    std::wstring GetStateFieldName() const;

    TPropLinksData& GetLinks();   // of its language; made when first asked for
    template <class T> T& GetLinksAs() {
        if (!dynamic_cast<T*>(Links.get())) {
            Links = std::make_unique<T>(*this);
            Links->Update();
        }
        return static_cast<T&>(*Links);
    }

    TPropertyDuplicate DuplicateCode(const TCodeItem* owner, const std::wstring& newName) const;
    void CheckNameClash(const std::wstring& oldName, const std::wstring& newName) const override;
    void ValidateRename(const std::wstring& oldName, const std::wstring& newName) const override;
    bool CanRename() const override;
    bool CanMoveTo(const TCodeItem* newOwner) const override;
    std::wstring OverloadSignature() const override { return IsIndexer() ? GetArraySignature() : std::wstring(); }
    TCodeItem* FindItemAtLine(int line) override;

    TEditorKind EditorKind() const override { return IsCSharp() ? ekCSharpProperty : ekProperty; }
    std::wstring GetDeclaration() const override;
    std::wstring GetSignature() const override;
    TModifiers GetModifiers() const override;
    void SetModifiers(TModifiers modifiers) override;
    void FilterModifiers(TModifiers& modifiers) const override;
    void AssignData(const TCodeItem& source) override;
    std::vector<TPublished> Published() override;

private:
    std::unique_ptr<TPropLinksData> Links;
};

class TEventItem : public TPropertyItem {
public:
    TEventItem() : TPropertyItem(ckEvent) {}
    std::wstring Initializer;
    bool RequiresAccessorBodies() const override;
    std::wstring GetDeclaration() const override;
    void AssignData(const TCodeItem& source) override;
    std::vector<TPublished> Published() override;
};

// A field or constant. Names declared together are one item, whose name is their list as written.
class TFieldItem : public TMemberItem {
public:
    TFieldItem() : TMemberItem(ckField) {}
    TFieldKind FieldKind = fkInstance;
    TFieldDirectives Directives;
    std::wstring Initializer;

    TEditorKind EditorKind() const override { return ekField; }
    std::wstring GetDeclaration() const override;
    std::wstring GetSignature() const override;
    void ValidateRename(const std::wstring& oldName, const std::wstring& newName) const override;
    TModifiers GetModifiers() const override;
    void SetModifiers(TModifiers modifiers) override;
    void FilterModifiers(TModifiers& modifiers) const override;
    void AssignData(const TCodeItem& source) override;
    std::vector<TPublished> Published() override;
};

std::wstring_view FieldKindToText(TFieldKind);

// The parameters of a property's accessors.
std::wstring PropertyReaderParams(const TPropertyItem& property);
std::wstring PropertyWriterParams(const TPropertyItem& property, bool isConst, const std::wstring& valueName);

// The statements with which an event of Delphi for .NET takes and drops a handler.
std::wstring MulticastAddCode(const std::wstring& field, const std::wstring& delegateType, const std::wstring& handler);
std::wstring MulticastRemoveCode(const std::wstring& field, const std::wstring& delegateType,
                                 const std::wstring& handler);
