#include "refactoring/pascal/Operators.h"
#include "engine/editor/CopyBuffer.h"
#include "refactoring/pascal/OrvelEditor.h"
#include "rtl/text/Format.h"
#include "sourcemodel/services/DataTypes.h"

static constexpr TDelphiOperatorData AllOperators[] = {
    {L"Implicit", ouConversion, L"implicit typecast"},
    {L"Explicit", ouConversion, L"explicit typecast"},
    {L"Negative", ouUnary, L"-"},
    {L"Positive", ouUnary, L"+"},
    {L"Inc", ouUnary, L"Inc"},
    {L"Dec", ouUnary, L"Dec"},
    {L"LogicalNot", ouUnary, L"not"},
    {L"BitwiseNot", ouUnary, L"not"},
    {L"Trunc", ouUnary, L"Trunc"},
    {L"Round", ouUnary, L"Round"},
    {L"Equal", ouComparison, L"="},
    {L"NotEqual", ouComparison, L"<>"},
    {L"GreaterThan", ouComparison, L">"},
    {L"GreaterThanOrEqual", ouComparison, L">="},
    {L"LessThan", ouComparison, L"<"},
    {L"LessThanOrEqual", ouComparison, L"<="},
    {L"Add", ouBinary, L"+"},
    {L"Subtract", ouBinary, L"-"},
    {L"Multiply", ouBinary, L"*"},
    {L"Divide", ouBinary, L"/"},
    {L"IntDivide", ouBinary, L"div"},
    {L"Modulus", ouBinary, L"mod"},
    {L"LeftShift", ouBinary, L"shl"},
    {L"RightShift", ouBinary, L"shr"},
    {L"ShiftLeft", ouBinary, L"shl"},
    {L"ShiftRight", ouBinary, L"shr"},
    {L"LogicalAnd", ouBinary, L"and"},
    {L"LogicalOr", ouBinary, L"or"},
    {L"LogicalXor", ouBinary, L"xor"},
    {L"BitwiseAnd", ouBinary, L"and"},
    {L"BitwiseOr", ouBinary, L"or"},
    {L"BitwiseXor", ouBinary, L"xor"},
};

std::span<const TDelphiOperatorData> DelphiOperators() { return AllOperators; }

std::wstring OperatorDeclaration(const TDelphiOperatorData& data, const std::wstring& typeName) {
    const std::wstring names = data.Use == ouConversion || data.Use == ouUnary ? L"A" : L"A, B";
    const std::wstring result = data.Use == ouComparison
                                    ? DataTypeName(lanPascal, DataTypeOfName(lanPascal, L"Boolean"))
                                    : typeName;
    return Format(L"class operator %s(%s: %s): %s;", data.Name, names, typeName, result);
}

TDelphiOperatorsForm::TDelphiOperatorsForm() : TDialog(L"Create Operators") {
    Name = L"TDelphiOperatorsForm";
    std::vector<TListView::TRow> rows;
    for (auto& data : AllOperators) {
        rows.push_back({Format(L"%s ( %s )", data.Name, data.Symbol)});
        rows.back().Check = TCheck::Off;
    }
    Operators.Rows = std::move(rows);
    Operators.HasHeader = Operators.SortsByClick = false;
    Layout = Column(Operators);
}

std::vector<const TDelphiOperatorData*> TDelphiOperatorsForm::Selection() const {
    std::vector<const TDelphiOperatorData*> selection;
    for (size_t i = 0; i < std::size(AllOperators); i++)
        if (Operators.Rows->at(i).Check == TCheck::On) selection.push_back(&AllOperators[i]);
    return selection;
}

void TDelphiOperatorsForm::Accept() {
    if (Selection().empty()) throw EZERavuvException(L"No operator selected.");
}

// A type has each of them once, but for conversions.
void TOrvelEditor::AddOperators(TClassItem& type) {
    Synchronizer().EnsureModuleCurrent();
    TEditBracket edit(*this);
    TDelphiOperatorsForm form;
    if (form.ShowModal() != mrOk) return;
    auto selection = form.Selection();
    std::erase_if(selection, [&](auto* data) {
        auto* known = dynamic_cast<TMethodItem*>(type.FindChild(data->Name, ckMethod));
        return data->Use != ouConversion && known && known->MethodKind == mkOperator;
    });
    if (selection.empty()) throw EZERavuvException(L"No operators left to insert after removing duplicates");
    TLines lines{WriteCopyBufferHeader({copyMembers, lanPascal}),
                 L"unit CodeTemplate;",
                 L"interface",
                 L"type",
                 L"  TCodeTemplate = record",
                 L"  public"};
    for (auto* data : selection)
        lines.push_back(L"    " + OperatorDeclaration(*data, type.Name));
    lines.insert(lines.end(), {L"  end;", L"implementation", L"end."});
    PasteMembersIntoClass(&type, lines, DefaultPasteSettings());
}
