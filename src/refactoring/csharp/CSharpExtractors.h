#pragma once
#include "refactoring/csharp/CSharpModuleEditor.h"
#include "refactoring/MethodExtractor.h"
#include "sourcemodel/services/ParamLists.h"

// Makes a method of the selected code, or a property whose getter it becomes.
class TCSharpExtractor : public TMethodExtractorBase {
public:
    explicit TCSharpExtractor(TCSharpModuleEditor& editor) : TMethodExtractorBase(editor), CSharp(editor) {}
    void ExtractMethod();
    void ExtractProperty();

private:
    void ReadSelection() override;
    bool IsExpression() const;
    std::wstring ResultType() const;
    TLines BodyLines(bool returnsValue) const;
    std::wstring ParametersInScope() const;
    std::vector<TParam> UsedLocals() const;
    std::wstring UsedParameters(bool byReference) const;
    void ShowResult(int topLine) const;

    TCSharpModuleEditor& CSharp;
    TMethodItem* Method = nullptr;   // around the selection
    TClassItem* Type = nullptr;
};
