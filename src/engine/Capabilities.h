#pragma once
#include "engine/EditData.h"

// What only some module editors can do. An editor offers it by deriving from one of these classes; for every other editor
// a plain object of the class answers, so callers need no test. It refuses what it is asked as not implemented.

class TModuleEditor;

class IModuleEditor {
public:
    virtual ~IModuleEditor() = default;
    virtual bool IsNull() const { return true; }   // stands for an editor that lacks this

protected:
    [[noreturn]] static void Missing();
};

// Adds types and members.
class IClassModuleEditor : public IModuleEditor {
public:
    // Gives the line of the new type, -1 when the user changed his mind.
    virtual int AddType(TCodeItem* /*container*/, TClassKind, const TLines& /*members*/ = {},
                        const std::wstring& /*ancestor*/ = {}) {
        Missing();
    }
    virtual void AddTypeAtCursor(TClassKind) { Missing(); }
    virtual void AddDelegate(TCodeItem* /*container*/) { Missing(); }
    virtual void AddDelegateAtCursor() { Missing(); }
    virtual void DelegateFromMethod(TCodeItem* /*container*/, TProcItem&) { Missing(); }   // with its signature
    virtual void DelegateFromMethodAtCursor() { Missing(); }
    virtual void AddDescendantAtCursor() { Missing(); }
    virtual void AddIndexer(TClassItem&) { Missing(); }
    virtual void ChangeAncestor(TClassItem&, const std::wstring& /*name*/) { Missing(); }
};

class IRefactoringModuleEditor : public IModuleEditor {
public:
    virtual void AddFactoryMethod(TClassItem*) { Missing(); }
    virtual void ConvertMember(TClassItem&, TCodeItem& /*member*/, TCodeItemKind /*target*/) { Missing(); }
    virtual void ConvertMembers(TCodeItem& /*container*/, const TItemList&, TCodeItemKind /*target*/) { Missing(); }
    virtual void ExtractMethod() { Missing(); }
    virtual void ExtractProperty() { Missing(); }
    virtual void InsertComponentName() { Missing(); }   // of the component selected in the designer
    virtual void IntroduceParameterObject(TProcItem*) { Missing(); }
    virtual void RenameParameter(TProcItem*) { Missing(); }   // null: of the routine at the caret
    void RenameParameterAtCursor() { RenameParameter(nullptr); }
    virtual void ReplaceMethodWithMethodObject(TMethodItem&) { Missing(); }
};

// Changes all selected entities at once. The plain one changes none.
class IEntityInsightEditor : public IModuleEditor {
public:
    virtual void ApplyMethodSnippet(const TItemList&, const std::wstring& /*snippet*/) {}
    virtual void SetCallConvention(const TItemList&, TCallConvention) {}
    virtual void SetModifiers(const TItemList&, TModifiers /*values*/, TModifiers /*mask*/) {}
    virtual void SetFieldKind(const TItemList&, TFieldKind) {}
    virtual void SetHintDirectives(const TItemList&, THintDirectives) {}
    virtual void SetMethodDirectives(const TItemList&, TMethodDirectives /*values*/, TMethodDirectives /*mask*/) {}
    virtual void ChangeType(const TItemList&, const std::wstring& /*typeName*/) {}
    virtual void ChangeVisibility(const TItemList&, TVisibility) {}
};

IClassModuleEditor& ClassEditorOf(TModuleEditor*);
IRefactoringModuleEditor& RefactoringEditorOf(TModuleEditor*);
IEntityInsightEditor& EntityInsightEditorOf(TModuleEditor*);
