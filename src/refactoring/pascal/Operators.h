#pragma once
#include "ui/Forms.h"
#include <span>

enum TOperatorUse : uint8_t { ouConversion, ouUnary, ouComparison, ouBinary };

struct TDelphiOperatorData {
    std::wstring_view Name;
    TOperatorUse Use;
    std::wstring_view Symbol;
};
std::span<const TDelphiOperatorData> DelphiOperators();   // all that a Pascal type can have

// "class operator Add(A, B: TVector): TVector;"
std::wstring OperatorDeclaration(const TDelphiOperatorData&, const std::wstring& typeName);

// Asks which operators a type gets.
class TDelphiOperatorsForm : public TDialog {
public:
    TDelphiOperatorsForm();
    std::vector<const TDelphiOperatorData*> Selection() const;

    TListView Operators{*this, {{L"Operator", 40}}};

    void Accept() override;
};
