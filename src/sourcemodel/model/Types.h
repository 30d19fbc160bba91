#pragma once
#include "sourcemodel/languages/Classifiers.h"
#include "sourcemodel/model/Members.h"

// A declaration of a type. Its module lists it for as long as it lives.
class TTypeItem : public TCodeItem {
public:
    explicit TTypeItem(TCodeItemKind kind) : TCodeItem(kind) { Visibility = scPublic; }
    ~TTypeItem() override;

protected:
    void EnterModule(TModuleItem& module) override;

private:
    friend class TModuleItem;
    void LeaveModule();
    TModuleItem* ListedIn = nullptr;
};
bool ContainsTypeDeclarations(const TCodeItem& item);

// What a parser met inside a type that editing has to respect.
enum TClassItemWarning : uint8_t {
    cwRegion,
    cwDirective,
    cwAttribute,
    cwIrregularMetaData,
    cwLayout,   // others know its members by their order
    cwHeading   // it depends on conditionals: nobody can write it anew, but members can come and go
};
using TClassItemWarnings = TSet<TClassItemWarning>;

// A class, and everything else that has members: interfaces, records, helpers.
class TClassItem : public TTypeItem {
public:
    explicit TClassItem(TClassKind kind = clClass) : TTypeItem(ClassKindToItemKind(kind)), Class(kind) {}

    TClassKind ClassKind() const { return Class; }
    void SetClassKind(TClassKind kind) {
        Class = kind;
        Kind = ClassKindToItemKind(kind);
    }
    const TClassifierKind& Classifier() const;
    TClassDirectives Directives;
    std::wstring Ancestor;              // all of these as written
    std::wstring AdditionalAncestors;   // of a C# interface
    std::wstring Interfaces;
    std::wstring TypeText;   // the GUID of an interface, the target of a helper
    bool ForwardDecl = false;
    bool Normalized = false;
    TClassItemWarnings Warnings;
    bool Stub() const { return IsStub; }   // exists only in the model
    void SetStub(bool value);

    bool IsInterface() const { return Kind == ckInterface || Kind == ckDispInterface; }
    bool HasVariantPart() const;
    bool SupportsInterfaces() const { return Classifier().SupportsInterfaces; }
    void SetDirective(TClassDirective directive, bool value) { Directives.Set(directive, value); }
    void SetWarning(TClassItemWarning warning, bool value) { Warnings.Set(warning, value); }
    bool HasRegionOrDirectiveWarning() const { return bool(Warnings * TClassItemWarnings{cwRegion, cwDirective}); }

    void ChangeAncestor(const std::wstring& name);   // which changes places with it when it was one of the others
    bool HasAncestor(std::wstring_view name) const;
    std::wstring AncestorText() const;   // ancestors and interfaces, as the declaration lists them
    TLines GetAdditionalAncestorList() const;
    void SetAdditionalAncestorList(const TLines& names);
    TLines GetInterfaceList() const;
    void SetInterfaceList(const TLines& names);
    bool ImplementsInterface(std::wstring_view name) const;

    std::wstring GetTypePrefix() const;
    std::wstring GetNameWithoutPrefix(bool stripGeneric) const;
    std::wstring GetInstanceName() const;   // for a variable: TCustomer gives Customer, Customer gives ACustomer

    // The method with these parameters. "unique" set: only when there is exactly one, else null.
    // Not set: the best there is, and it is set when the parameters fit exactly one.
    TMethodItem* FindMethodOverload(std::wstring_view name, const std::wstring& parameters, bool& unique) const;
    void CollectMethodImpls(std::vector<TProcItem*>& list) const;   // also of nested types
    void UpdatePropertyLinks();
    void EnsurePropertyLinks();   // only those not resolved yet

    TEditorKind EditorKind() const override { return IsCSharp() ? ekCSharpClass : ekPascalClass; }
    std::wstring GetDeclaration() const override;
    std::wstring GetSignature() const override { return Name; }
    void ValidateRename(const std::wstring& oldName, const std::wstring& newName) const override;
    TModifiers GetModifiers() const override;
    void SetModifiers(TModifiers modifiers) override;
    void FilterModifiers(TModifiers& modifiers) const override;
    void Assign(const TCodeItem& source) override;
    void AssignData(const TCodeItem& source) override;
    std::vector<TPublished> Published() override;

private:
    TClassKind Class;
    bool IsStub = false;
};

// The case part of a Pascal record.
class TRecordVariantSection : public TCodeItem {
public:
    TRecordVariantSection() : TCodeItem(ckVariantSection) {}
};

class TEnumItem : public TTypeItem {
public:
    TEnumItem() : TTypeItem(ckEnum) {}
    std::wstring BaseType;
    TEnumDirectives Directives;
    std::wstring GetDeclaration() const override;
    std::wstring GetSignature() const override { return Name; }
    TModifiers GetModifiers() const override;
    void SetModifiers(TModifiers modifiers) override;
    void FilterModifiers(TModifiers& modifiers) const override;
    void AssignData(const TCodeItem& source) override;
    std::vector<TPublished> Published() override;
};

class TEnumValueItem : public TMemberItem {
public:
    TEnumValueItem() : TMemberItem(ckEnumValue) { Visibility = scPublic; }
    std::wstring Initializer;
    std::wstring GetDeclaration() const override;
    void AssignData(const TCodeItem& source) override;
    std::vector<TPublished> Published() override;
};

// A procedural type.
class TDelegateItem : public TTypeItem {
public:
    TDelegateItem() : TTypeItem(ckDelegate) {}
    TCallConvention CallConvention = ccDefault;
    TDelegateDirectives Directives;
    TMethodKind MethodKind = mkProcedure;
    std::wstring Parameters;
    bool OfObject = true;               // in Delphi a plain procedural type is another one
    std::wstring GetDataName() const;   // the type of its result; in C# "void" when there is none
    void SetDataName(std::wstring name) { DataName = std::move(name); }
    bool HasResult() const { return MethodKind == mkFunction || MethodKind == mkOperator || MethodKind == mkMethod; }
    void SetDelegateKind(TCodeItemKind kind) { Kind = kind; }

    TEditorKind EditorKind() const override { return IsCSharp() ? ekCSharpDelegate : ekDelegate; }
    std::wstring GetDeclaration() const override;
    std::wstring GetSignature() const override;
    void ValidateRename(const std::wstring& oldName, const std::wstring& newName) const override;
    TModifiers GetModifiers() const override;
    void SetModifiers(TModifiers modifiers) override;
    void FilterModifiers(TModifiers& modifiers) const override;
    void AssignData(const TCodeItem& source) override;
    std::vector<TPublished> Published() override;

private:
    std::wstring DataName;
};
