#pragma once
#include "engine/csharp/Jumps.h"
#include "engine/csharp/LocalVariables.h"
#include "refactoring/csharp/Structs.h"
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
    void LeaveOutSemicolon();
    bool EndsStatement() const override;
    TTextPos BodyStart() const;
    void CheckReadOnlyFields() const;
    bool IsOnlyAround(const TCSharpFunction&, TTextPos) const;   // and not around the selection
    bool IsInFunction(TTextPos) const;                           // that is only around the place
    bool IsInKeptFunction(TTextPos) const;                       // which may run later
    bool HasOwnToken(const TLines& tokens) const;                // the selection, beside those of functions in it
    bool IsExpression() const;
    std::wstring TypeOfTarget(const std::wstring& name) const;   // which gets the value of the selection
    std::wstring TypeOfReturn() const;
    std::wstring ResultType() const;
    std::wstring ReplacingCode(const std::wstring& call, const std::wstring& type) const;
    TLines BodyLines(bool returnsValue) const;

    // The variables that the selection shares with the code around it
    struct TShared : TParam {
        bool IsFixed = false;     // nobody can assign to it
        TTextRange Scope;         // from its declaration on
        bool IsChanged = false;   // by the selection, or by a function that it may call
        bool IsCopied = false;    // a function in the selection uses it, and would no longer share it
    };
    void ReadShared();
    std::vector<TShared> UsedParameters();
    bool IsOwn(const TLocalVariable&) const;
    bool RunsAgain(TTextPos declared) const;
    bool IsSharedByRounds(const TLocalVariable& own) const;
    static bool IsOf(const TShared&, const TCSharpUse&);
    bool IsChangedIn(const TShared&, const TTextRange& code) const;
    bool IsChangedLater(const TShared&, TTextPos from) const;
    bool IsCopiedAt(const TShared&, TTextPos) const;
    bool IsForFunctionsAlone(const TShared&) const;
    void AskForCopies() const;
    std::wstring ParametersInScope() const;
    std::wstring Parameters(bool byReference) const;

    // Those that the selection declares, and the code behind it uses
    void ReadDeclared();
    bool IsResultCopied() const;
    void AskForDeclared() const;
    void ChooseResult(const std::wstring& type);

    void AskForOverflow() const;
    void CheckChangesNothing() const;
    void CheckNewIndexer(const TPropertyItem&) const;
    void AskForOtherIndexer(const TPropertyItem&) const;
    void UseNewNamesIn(const TCodeItem& added);
    void ShowResult(int topLine) const;

    TCSharpModuleEditor& CSharp;
    const TCSharpStructs Structs{CSharp};
    TMethodItem* Method = nullptr;   // around the selection
    TClassItem* Type = nullptr;
    TLines Source;                     // with those branches of conditionals that belong to the selection
    TCSharpJumps Jumps;                // of the selection
    std::optional<TCSharpUses> Uses;   // in the body
    std::vector<TShared> Shared;
    std::vector<TLocalVariable> OwnVariables;   // they stand above the selection, but are for it alone
    std::vector<TLocalVariable> Declared;
    std::optional<TLocalVariable> Result;   // the one of these that the new method returns
    bool IsPartOfStatement = false;
};
