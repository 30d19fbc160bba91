#pragma once
#include "refactoring/MethodExtractor.h"
#include "refactoring/pascal/OrvelEditor.h"
#include "sourcemodel/services/ParamLists.h"

// Selected code of a routine that becomes a member of its own, in the same class or module.
class TPascalMethodExtractorBase : public TMethodExtractorBase {
public:
    explicit TPascalMethodExtractorBase(TOrvelEditor& editor) : TMethodExtractorBase(editor), Pascal(editor) {}

protected:
    void ReadSelection() override;
    TLines BuildBody(const std::wstring& resultType) const;   // from its declarations to its "end;"
    bool IsExpression() const;
    std::wstring ExpressionType() const;
    // Those of the routines around the selection, and the variables that it shares with other code
    TParamList UsedParameters(TParamModifier ofSimpleTypes) const;
    void ForgetParameters(const TParamList&);   // they are no variables of the new member

    TOrvelEditor& Pascal;
    TProcItem *Innermost = nullptr, *Enclosing = nullptr;
    TClassItem* Target = nullptr;   // null: the module

private:
    void CollectLocals();
    TLines AssignedNames() const;
    std::wstring CodeAround() const;
    TDictionary Locals;   // that the selection uses, and their types
};

class TPascalMethodExtractor : public TPascalMethodExtractorBase {
public:
    using TPascalMethodExtractorBase::TPascalMethodExtractorBase;
    void Execute();

private:
    void Describe(TProcItem&) const;
    void ExtractProcedure();
    void ExtractMethod();
};

class TPascalPropertyExtractor : public TPascalMethodExtractorBase {
public:
    using TPascalMethodExtractorBase::TPascalMethodExtractorBase;
    void Execute();
};
