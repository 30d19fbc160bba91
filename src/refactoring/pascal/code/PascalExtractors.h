#pragma once
#include "engine/pascal/code/InlineVariables.h"
#include "refactoring/MethodExtractor.h"
#include "refactoring/pascal/code/VariableUses.h"
#include "refactoring/pascal/OrvelEditor.h"
#include "sourcemodel/services/ParamLists.h"

// Selected code of a routine that becomes a member of its own, in the same class or module.
class TPascalMethodExtractorBase : public TMethodExtractorBase {
public:
    explicit TPascalMethodExtractorBase(TOrvelEditor& editor) : TMethodExtractorBase(editor), Pascal(editor) {}

protected:
    void ReadSelection() override;
    TLines BuildBody(const std::wstring& resultType) const;   // from its declarations to its "end;"
    std::wstring ExpressionType() const;
    // Those of the routines around the selection, and the variables that it shares with other code
    TParamList UsedParameters(bool canChange) const;   // false: they are only read
    void CheckCallsChangeNone(const TParamList&) const;
    std::wstring WithResult(const std::wstring& call) const;   // which hands over the result of the old function
    // As the user wants them. They are no variables of the new member.
    void TakeParameters(const std::wstring& proposed, const std::wstring& chosen, const TDictionary& renamed = {});

    TOrvelEditor& Pascal;
    TProcItem *Innermost = nullptr, *Enclosing = nullptr;
    TClassItem* Target = nullptr;            // null: the module
    std::vector<TInlineVariable> Declared;   // in the selection, and used behind it
    bool ReturnsDeclared() const { return Declared.size() == 1; }
    void AskForDeclared() const;   // which the code behind will no longer know

private:
    TTextPos BeginOfBody() const;
    bool BeginsStatement() const;   // the selection does, and is no value in one
    void LeaveOutSemicolon();
    void CheckStatementsAround() const;   // which a method of its own can't leave, or doesn't know
    void CollectLocals();
    void ReadDeclared();
    void CheckDeclarations(const TProcItem& routine, const TLines& used) const;
    void CheckParameter(const TParam&, TVariableUse) const;
    void CheckTypeIsKnown(const TParam&) const;   // where the method will be declared
    TLines SharedLocals() const;
    void AskForCounters() const;                        // whose value would be lost
    bool NeedsValue(const std::wstring& local) const;   // that it has before the selection
    bool LacksValue(const std::wstring& name) const;
    bool KeepsValue(const std::wstring& local, const std::wstring& type) const;
    TLines RunningVariables() const;
    bool IsReference(const std::wstring& typeName) const;
    bool MayChangeItself(const std::wstring& name, const std::wstring& typeName, const TVariableUses&) const;
    bool ChangesValue(TVariableUse, const std::wstring& typeName) const;
    TVariableUses ReadUses() const;
    TVariableUse UseOf(const std::wstring& name, const std::wstring& typeName, const TVariableUses&) const;
    const TProcItem& OwnerOfResult() const;
    TParam ResultParameter(const TVariableUses&) const;
    TParamModifier ModifierOf(const std::wstring& typeName, TVariableUse) const;
    std::wstring ResultName() const;
    std::wstring ParameterFor(const std::wstring& variable) const;
    TDictionary Locals;   // that the selection uses, and their types
};

class TPascalMethodExtractor : public TPascalMethodExtractorBase {
public:
    using TPascalMethodExtractorBase::TPascalMethodExtractorBase;
    void Execute();

private:
    void Describe(TProcItem&) const;
    std::wstring ReplacingCode(const TProcItem&) const;
    void DeclareEnclosing();
    void ExtractProcedure();
    void ExtractMethod();
};

class TPascalPropertyExtractor : public TPascalMethodExtractorBase {
public:
    using TPascalMethodExtractorBase::TPascalMethodExtractorBase;
    void Execute();
};
