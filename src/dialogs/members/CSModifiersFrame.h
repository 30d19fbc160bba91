#pragma once
#include "sourcemodel/languages/Classifiers.h"
#include "sourcemodel/languages/CSharpModifiers.h"
#include "sourcemodel/model/Members.h"
#include "ui/Forms.h"

// How a C# member is bound, and its other modifiers but the visibility.
class TLWQCSModifiersFrame : public TPanel {
public:
    explicit TLWQCSModifiersFrame(TControl& owner);
    TModifiers GetModifiers() const;
    void SetModifiers(TModifiers);
    TCSharpBinding GetBinding() const { return TCSharpBinding(BindingGroup.ItemIndex + 1); }
    void SetBinding(TCSharpBinding binding) { BindingGroup.ItemIndex = binding - 1; }
    bool IsAbstractBinding() const { return CSharpBindingToModifiers(GetBinding()).Has(mdAbstract); }
    bool IsOverrideBinding() const { return CSharpBindingToModifiers(GetBinding()).Has(mdOverride); }
    void UpdateBindingOptions(const TClassifierKind&, TMethodKind, bool mayBeStatic = true);

    TRadioGroup BindingGroup{
        *this,
        L"&Binding kind",
        {L"Non Virtual", L"Virtual", L"Override", L"Static", L"Abstract", L"Override Abstract", L"Override Sealed"},
        0,
        2};
    TGroupBox DirectivesGroup{*this, L"Options"};
    TCheckBox NewBox{DirectivesGroup, L"New"}, ExternBox{DirectivesGroup, L"External"},
        UnsafeBox{DirectivesGroup, L"&Unsafe"};
};
