#pragma once
#include "engine/Capabilities.h"
#include "engine/csharp/Statements.h"
#include "engine/editor/ModuleEditor.h"
#include "sourcemodel/parsers/CSharpEditInfo.h"

// Puts the members of a container into another order; false changes nothing.
using TMemberArrangement = std::function<bool(TCodeItem& container, TItemList& members)>;

// What only editors of C# can do.
class ICSharpModuleEditor : public IModuleEditor {
public:
    virtual void ChangeModifiers(const TItemList&) { Missing(); }   // asks for them
    virtual void RearrangeMembers(TCodeItem* /*container*/, const TMemberArrangement&) { Missing(); }
};
ICSharpModuleEditor& CSharpEditorOf(TModuleEditor*);

// The C# part of the module editor, as far as it needs no more than the code model: local variables, block wizards, and
// changes inside the blocks and declarations of items.
class TCustomCSModuleEditor : public TModuleEditor {
public:
    TCustomCSModuleEditor(TModuleItem* module, TEditSynchronizer* synchronizer);

    // Blocks
    bool HasMultiLineBlock(const TCodeItem&) const;
    virtual void ExpandOneLineBlock(TCodeItem&);   // "{ }" gets lines of its own
    void EnsureExpandedBlock(TClassItem&);
    void RenameInItem(TCodeItem&, const TDictionary& names);

    // Declarations
    void RewriteDeclaration(const TCodeItem&);   // its head, from the model; what stands around it stays
    void RewriteNameOrDeclaration(const TCodeItem&);
    virtual void AddMethodFromInfo(TCodeItem& /*container*/, TMemberItem&, const TLines& /*prolog*/) {}
    virtual TRippleRenameOptions& GetRenameOptions() const { return Options.GetRippleRenameOptions(); }

    void ValidateMove(const TCodeItem* item, const TCodeItem* neighbour) const override;
    void ValidateOrder(const TCodeItem& container, const TItemList& members) const override;
    void AddLocalVariable() override;
    void AddExplainingVariable() override;
    void GuessNewParamType(TParamWizardData&) override;
    void RunParenthesesWizard() override { CodeWizards().RunParenthesesWizard(*this); }
    bool RunLanguageBlockWizard(const std::wstring& name, const TDictionary& macros, TSurroundTemplateData&,
                                const TTextRange&) override;

protected:
    void PrepareEdit() override;
    static TTextRange BlockRange(const TCodeItem&);   // from "{" to behind "}"
    std::wstring GuessType(const std::wstring& statement, const std::wstring& name) const;
    TMethodItem& MethodAtCursor();   // one with a body; refuses everything else
    TCSharpEditInfo GetEditInfo(const TCodeItem&) const;

    void ReplaceDeclaration(const TCodeItem&, const TTextRange&);

private:
    bool CanMethodsChange(const TMethodItem&, TTextPos, const std::wstring& name) const;   // a variable there
    void CloseBlockBehind(const TCSharpExpressionPlace&, bool inLine);
    void OpenBlockBehind(TTextPos head);
    void ReplacePart(const TCodeItem&, std::optional<TTextRange> TCSharpEditInfo::*part, const std::wstring& text);
};

std::wstring GuessCSharpValueType(const std::wstring& text);   // of what follows the first "="; empty: can't tell
