#pragma once
#include "engine/csharp/Jumps.h"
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
    bool EndsStatement() const override;
    TTextPos BodyStart() const;
    void CheckReadOnlyFields() const;
    bool IsExpression() const;
    std::wstring ResultType() const;
    std::wstring ReplacingCode(const std::wstring& call, const std::wstring& type) const;
    TLines BodyLines(bool returnsValue) const;
    std::wstring ParametersInScope() const;
    std::vector<TParam> UsedLocals() const;
    std::wstring UsedParameters(bool byReference) const;
    bool IsStruct(const std::wstring& typeName) const;
    void ShowResult(int topLine) const;

    TCSharpModuleEditor& CSharp;
    TMethodItem* Method = nullptr;   // around the selection
    TClassItem* Type = nullptr;
    TLines Source;        // with those branches of conditionals that belong to the selection
    TCSharpJumps Jumps;   // of the selection
    bool IsPartOfStatement = false;
};
