#pragma once
#include "sourcemodel/model/CodeItem.h"

class TParamList;
class TPropertyItem;

class TMemberItem : public TCodeItem {
public:
    using TCodeItem::TCodeItem;

    TRareText DispID;
    TPropertyItem* PropRef = nullptr;   // the property whose state field or accessor it is

    std::wstring GetDataName() const;   // its type or the type of its result; in C# "void" when there is none
    void SetDataName(std::wstring name) { DataName = std::move(name); }
    int GetDataType() const;
    void SetDataType(int index);

    void AssignData(const TCodeItem& source) override;
    std::vector<TPublished> Published() override;
    void WriteProperties(TDictionary& properties) const override;

protected:
    std::wstring DataName;
};

TMethodKind NormalizeMethodKind(TMethodKind);   // procedures and functions are methods like others
TMethodKind ProcedureMethodKind(TMethodKind);   // functions and methods are procedures like others
bool TextToMethodKind(std::wstring_view text, TMethodKind& kind);

// What a routine's name meets in its new surroundings.
enum TMethodDuplicate : uint8_t {
    mdupNone = 0,
    mdupOverload = 1,
    mdupIdentical = 3,   // an overload with the same parameters
    mdupOtherItem = 4,
    mdupStaticConstructor = 5,
    mdupDestructor = 6
};

class TProcItem;

// Answers a duplicate: asks the user, or raises EZERavuvException. Dialogs may have answers of their own.
class TMethodDuplicateHandler {
public:
    virtual ~TMethodDuplicateHandler() = default;
    virtual void HandleDuplicate(const TProcItem& item, TMethodDuplicate code, const std::wstring& name);
};

class TProcItem : public TMemberItem {
public:
    explicit TProcItem(TCodeItemKind kind) : TMemberItem(kind) {}

    TMethodKind MethodKind = mkProcedure;
    TCallConvention CallConvention = ccDefault;
    TMethodDirectives Directives;
    std::wstring Parameters;   // as written, without the parentheses
    TRareText ExternalSpec;    // what follows "external"
    bool IsPureAsmProc = false;
    bool EndsRun = false;         // no routine follows, but a declaration that those below may use
    bool IsConditional = false;   // a part of it, or all, stands in a branch of a conditional directive

    int BeginLineValue = 0, BeginPos = 0;   // of the body
    int BodyEndLineValue = 0, BodyEndPos = 0;
    int GetBeginLine() const { return std::max(BeginLineValue, GetHeaderEndLine()); }
    int GetBodyEndLine() const { return std::max(BodyEndLineValue, GetBeginLine()); }
    int GetEndLine() const override { return std::max(TCodeItem::GetEndLine(), GetBodyEndLine()); }
    bool HasPositions() const override;

    // Its declaration and its implementation elsewhere in the module
    TProcItem *DeclRef = nullptr, *ImplRef = nullptr;
    TProcItem& DeclOrSelf() { return DeclRef ? *DeclRef : *this; }
    TProcItem& ImplOrSelf() { return ImplRef ? *ImplRef : *this; }
    TProcItem* OtherImpl = nullptr;           // of an implementation: the next one, in another branch of a conditional
    std::vector<TProcItem*> Bodies() const;   // of a declaration: its implementations in all branches

    bool HasDirective(TMethodDirective directive) const { return Directives.Has(directive); }
    void SetDirective(TMethodDirective directive, bool value) { Directives.Set(directive, value); }
    bool IsOverload() const { return HasDirective(pdOverload); }
    void SetOverload(bool value) { SetDirective(pdOverload, value); }
    bool HasResult() const { return MethodKind == mkFunction || MethodKind == mkOperator || MethodKind == mkMethod; }

    TParamList NewParamList() const;               // raises an error when they can't be read
    std::wstring GetParamsText() const;            // as arguments of a call; as written when they can't be read
    std::wstring GetParenthesizedParams() const;   // the same in parentheses; without any, nothing in Pascal
    std::wstring GetParamSignature() const;        // tells overloads apart
    std::wstring GetOverloadKey() const;           // operators differ by their result too

    bool IsBodyParsed() const { return BlockPos.has_value(); }
    int NestingLevel() const;

    TMethodDuplicate DuplicateCode(const TCodeItem* owner, const std::wstring& newName) const;
    void CheckNameClashWith(const std::wstring& oldName, const std::wstring& newName,
                            TMethodDuplicateHandler& handler) const;
    void ValidateRenameWith(const std::wstring& oldName, const std::wstring& newName,
                            TMethodDuplicateHandler& handler) const;
    void CheckNameClash(const std::wstring& oldName, const std::wstring& newName) const override;
    void ValidateRename(const std::wstring& oldName, const std::wstring& newName) const override;
    bool CanMoveTo(const TCodeItem* newOwner) const override;
    std::wstring OverloadSignature() const override { return GetParamSignature(); }

    std::wstring GetSignature() const override;
    TLines GetDocLines() const override;   // those of the implementation when it has none
    std::wstring GetAuxText() const override;
    THintDirectives GetHintDirectives() const override;
    void Assign(const TCodeItem& source) override;
    void AssignData(const TCodeItem& source) override;
    std::vector<TPublished> Published() override;
    void WriteProperties(TDictionary& properties) const override;

protected:
    void ShiftOwnLines(int fromLine, int delta) override;
};

// A routine of a module.
class TProcData : public TProcItem {
public:
    TProcData() : TProcItem(ckProcedure) { Visibility = scStrictPrivate; }
    bool ShowPublic = false;
    bool IsNestedProc() const;   // inside another routine
    TEditorKind EditorKind() const override { return ekProcedure; }
    std::wstring GetDeclaration() const override;
    void Assign(const TCodeItem& source) override;
    std::vector<TPublished> Published() override;
};
bool IsInterfaceProc(const TCodeItem* item);
bool IsImplementationOnlyProc(const TCodeItem* item);

class TMethodItem : public TProcItem {
public:
    explicit TMethodItem(TCodeItemKind kind = ckMethod) : TProcItem(kind) {}

    bool Stub() const { return IsStub; }   // exists only in the model
    void SetStub(bool value);
    TBindingKind GetBindingKind() const;
    void SetBindingKind(TBindingKind kind);
    bool IsAbstract() const { return HasDirective(pdAbstract); }
    void SetAbstract(bool value);
    bool IsClassMethod() const { return HasDirective(pdClassMethod); }
    void SetClassMethod(bool value) { SetDirective(pdClassMethod, value); }
    bool RequiresBody() const;

    TEditorKind EditorKind() const override { return IsCSharp() ? ekCSharpMethod : ekMethod; }
    bool CanRename() const override;
    std::wstring GetDeclaration() const override;
    TModifiers GetModifiers() const override;
    void SetModifiers(TModifiers modifiers) override;
    void FilterModifiers(TModifiers& modifiers) const override;
    std::vector<TPublished> Published() override;

private:
    bool IsStub = false;
};

// The body of a method that is declared elsewhere.
class TMethodImplItem : public TMethodItem {
public:
    TMethodImplItem() : TMethodItem(ckMethodImpl) {}
    std::wstring BaseClass;      // the dotted name of its class
    std::wstring RefBaseClass;   // the same in arity form
    std::wstring GetContainerName() const override { return BaseClass; }
    std::wstring GetScopedName() const override { return BaseClass + L"." + Name; }
    void Assign(const TCodeItem& source) override;
    std::vector<TPublished> Published() override;
};

// procedure IFoo.Run = DoRun;
class TResClauseItem : public TMemberItem {
public:
    TResClauseItem() : TMemberItem(ckResClause) {}
    std::wstring ImplMethod;
    TMethodKind MethodKind = mkProcedure;

    std::wstring GetInterfaceName() const;
    std::wstring GetMethodName() const;
    void SetFullName(const std::wstring& interfaceName, const std::wstring& methodName) {
        Name = interfaceName + L"." + methodName;
    }
    void SetInterfaceName(const std::wstring& name) { SetFullName(name, GetMethodName()); }
    void SetMethodName(const std::wstring& name) { SetFullName(GetInterfaceName(), name); }
    TCodeItem* FindInterface(std::wstring_view name) const;   // in its module
    TCodeItem* FindInterfaceMethod(std::wstring_view interfaceName, std::wstring_view methodName) const;

    TEditorKind EditorKind() const override { return ekResClause; }
    std::wstring GetDeclaration() const override;
    std::wstring GetSignature() const override { return Name + L"=" + ImplMethod + L";"; }
    void ValidateRename(const std::wstring& oldName, const std::wstring& newName) const override;
    void AssignData(const TCodeItem& source) override;
    std::vector<TPublished> Published() override;
};

// Begins the members of one visibility in a type. Its name are Delphi's words, where Chrome has none for them.
class TVisibilityItem : public TSectionItem {
public:
    TVisibilityItem() : TSectionItem(ckVisibility) {}
    std::wstring GetDeclaration() const override;
    std::wstring GetSignature() const override;
};
